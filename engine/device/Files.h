// Crash-safe writing of files, and reading them in one piece.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Returns once the bytes are flushed to disk. The file is readable only by the current user.
void WriteThrough(const std::filesystem::path& file, std::string_view bytes);

// Flushes a folder to disk, so that a rename in it survives a crash.
void SyncFolder(const std::filesystem::path& folder);

// The whole file. Throws when it can't be read to its end.
std::string ReadWhole(const std::filesystem::path& file);
