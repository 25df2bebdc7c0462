// Files that stay whole, whatever happens while they are written.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Returns once the bytes are on the disk itself. Nobody but the user may read the file.
void WriteThrough(const std::filesystem::path& file, std::string_view bytes);

// Makes a rename last: it is the folder that remembers names.
void SyncFolder(const std::filesystem::path& folder);

// The whole file. Throws when it can't be read to its end.
std::string ReadWhole(const std::filesystem::path& file);
