// All files below the content folder, in memory.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

struct ContentFile {
    std::string path;  // below the content folder, with / and extension: the place that errors name
    std::string bytes;

    // The part before the last /.
    std::string Folder() const;
    // The last part, with and without its extension.
    std::string Name() const;
    std::string Stem() const;
    std::string Extension() const;
};

struct ContentTree {
    // Sorted by path.
    std::vector<ContentFile> files;

    // Reads everything but hidden files and those that lie in no folder.
    static ContentTree Read(const std::filesystem::path& root);
    const ContentFile* Find(const std::string& path) const;
};
