// Turns the text files below content/ into what the client downloads: a bundle for each folder, with the pictures and
// sounds that its texts describe, the list of all bundles and that of their dependences. What ships with the program
// itself, the folder builtin/ and the theme of the interface, goes into one archive, builtin.bundle.
//
// A bundle is packed again only when its sources or this program's packing changed: the file .stamps in the output
// folder remembers what each one was made from.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/ContentTree.h"

class ContentBuilder {
public:
    ContentBuilder(std::filesystem::path content, std::filesystem::path output)
        : mContent(std::move(content)), mOutput(std::move(output)) {}

    // Brings the output up to date and returns how many bundles were packed. With `only`, just the bundles of that
    // folder and those below it. When the content has errors, nothing is written.
    int Build(const std::string& only = "");

    // What the authors of the content have to put right, a line each.
    const std::vector<std::string>& Errors() const { return mErrors; }

private:
    struct Bundle {
        std::string name, atlas;
        std::vector<const ContentFile*> files;
        std::string stamp;
    };
    // What a packed bundle was made from and what came out.
    struct Stamp {
        std::string source;
        uint32_t crc = 0;
        uint64_t size = 0;
    };

    void FindBundles();
    std::vector<const Bundle*> FindStale(const std::string& only) const;
    std::map<std::string, std::string> Make(const std::vector<const Bundle*>& bundles);
    void ReadStamps();
    void RemoveStrays();
    void WriteLists() const;
    std::map<std::string, std::vector<std::string>> Dependences() const;

    std::filesystem::path mContent, mOutput;
    ContentTree mTree;
    std::map<std::string, Bundle> mBundles;
    std::map<std::string, Stamp> mStamps;
    std::vector<std::string> mErrors;
};
