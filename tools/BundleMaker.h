// Builds one bundle from the files of a folder: reads the pictures and sounds that its texts describe, provides the
// jobs that render them in parallel, and packs the results together with the plain files.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/ContentTree.h"
#include "tools/pictures/Picture.h"

class BundleMaker {
public:
    // `atlas` is the name of the bundle's atlas.
    explicit BundleMaker(std::string atlas) : mAtlas(std::move(atlas)) {}

    // Adds a file under the name by which the client loads it. `common` holds the `let` words shared by all texts.
    void Add(const ContentFile& file, const std::string& name, const SourceText& common);
    // The rendering jobs. They can run in any order and on any thread; each throws if its definition is wrong.
    std::vector<std::function<void()>> Jobs();
    // The bytes of the archive, once all jobs are done.
    std::string Pack() const;

private:
    struct Drawing {
        std::optional<Definition> definition;
        const ContentFile* finished = nullptr;  // a ready-made file that replaces the definition
        Picture picture;
    };

    struct Recording {
        Definition definition;
        std::string ogg;
    };

    std::string mAtlas;
    std::map<std::string, Drawing> mDrawings;
    std::map<std::string, Recording> mRecordings;
    std::map<std::string, std::string> mFiles;
};
