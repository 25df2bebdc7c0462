// The zip files that carry the game's assets: bundles from the content network and the archive that ships with the
// program. Any archive tool opens them. The reader trusts nothing: a file that was cut off, altered or made up ends in
// an exception that names it.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct zip;

// Packs files. Equal files give equal bytes, whenever and wherever they are packed, so that nobody downloads what
// didn't change.
class ArchiveWriter {
public:
    // Adds a file; a second one of the same name is an error.
    void Add(const std::string& name, std::string bytes);
    void Add(const std::string& name, const std::vector<uint8_t>& bytes);
    // The bytes of the whole archive.
    std::string Finish() const;

private:
    std::map<std::string, std::string> mFiles;
};

// Reads single files out of an archive on disk.
class Archive {
public:
    // Opens the archive; throws std::runtime_error when it is missing or damaged.
    explicit Archive(const std::string& path);
    ~Archive();
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    bool Has(const std::string& name) const { return mFiles.contains(name); }
    // All file names, sorted.
    std::vector<std::string> Names() const;
    // The content of a file; throws std::runtime_error when there is none of this name or its bytes are damaged.
    std::string ReadText(const std::string& name) const;
    std::vector<uint8_t> Read(const std::string& name) const;

private:
    template <class Bytes>
    Bytes ReadAs(const std::string& name) const;

    std::string mPath;
    std::unique_ptr<zip, void (*)(zip*)> mZip;

    struct Entry {
        uint64_t index, size;
    };
    std::map<std::string, Entry> mFiles;
};
