// Crash-safe writing of files, reading them in one piece, and keeping a folder to oneself.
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

// Keeps a folder to one game. The lock ends with the process, however that ends.
class FolderLock {
public:
    // Creates the folder if there is none. Throws if it is locked already.
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int mFile;
};
