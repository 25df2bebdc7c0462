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

    // Whether it ships with the program; everything else is downloaded, a bundle for each folder.
    bool IsBuiltin() const;
    // The bundle that it goes into, and its name there: files of a bundle go by their file name, built-in ones by their
    // path.
    std::string Bundle() const;
    std::string PackedName() const;
};

struct ContentTree {
    // Sorted by path.
    std::vector<ContentFile> files;

    // Reads everything but hidden files and those that lie in no folder.
    static ContentTree Read(const std::filesystem::path& root);
    const ContentFile* Find(const std::string& path) const;
};
