/*
 * Wraps the system's file calls and turns the failures that matter into exceptions. To replace a
 * file crash-safely, a caller writes a new one with WriteThrough(), renames it over the old one
 * and then calls SyncFolder(). FolderLock stands apart: it keeps its descriptor open for as long
 * as it lives.
 */
#include "engine/device/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>
#include <system_error>

namespace fs = std::filesystem;

// Must come right after the failed call, before another one can overwrite errno.
[[noreturn]] static void ThrowErrno(const char* what) {
    throw std::system_error(errno, std::generic_category(), what);
}

void WriteThrough(const fs::path& file, std::string_view bytes) {
    int output = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (output < 0) ThrowErrno("open");
    try {
        // write() may take only a part: of 10 bytes perhaps 6, and the next round sends the other
        // 4. After EINTR the same bytes are sent again.
        while (!bytes.empty()) {
            auto written = write(output, bytes.data(), bytes.size());
            if (written < 0 && errno != EINTR) ThrowErrno("write");
            if (written > 0) bytes.remove_prefix(written);
        }
        if (fsync(output) != 0) ThrowErrno("fsync");
    } catch (...) {
        close(output);
        throw;
    }
    if (close(output) != 0) ThrowErrno("close");
}

void SyncFolder(const fs::path& folder) {
    int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

std::string ReadWhole(const fs::path& file) {
    std::ifstream input(file, std::ios::binary);
    std::string bytes(fs::file_size(file), '\0');
    if (!input.read(bytes.data(), std::streamsize(bytes.size()))) {
        throw std::runtime_error(file.filename().string() + " can't be read");
    }
    return bytes;
}

FolderLock::FolderLock(const fs::path& folder) {
    fs::create_directories(folder);
    mFile = open((folder / "lock").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    // Some network drives know no locks, and the game should run there too.
    if (mFile < 0 || flock(mFile, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(mFile);
    throw std::runtime_error(folder.string() + ": another game uses it");
}

FolderLock::~FolderLock() {
    // Closing gives up the lock. The file itself stays, as its mere existence locks nothing.
    if (mFile >= 0) close(mFile);
}
