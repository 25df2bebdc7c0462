// Loads the design tables for the server's calls from what clients download, so that both always play by the same rules.
#pragma once

#include <filesystem>

void LoadTables(const std::filesystem::path& content);
