// One bundle on its way from the files of a folder to an archive: reads what its texts describe, lets that be drawn and
// played by as many threads as there are, and packs the results with the files that stay as they are.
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

    // Takes in a file, under the name by which the client asks for it. `common` explains words for all texts.
    void Add(const ContentFile& file, const std::string& name, const SourceText& common);
    // What there is to make. The jobs can run in any order and on any thread; each throws when its text is wrong.
    std::vector<std::function<void()>> Jobs();
    // The bytes of the archive, once all jobs are done.
    std::string Pack() const;

private:
    struct Drawing {
        std::optional<Definition> definition;
        const ContentFile* finished = nullptr;  // takes the definition's place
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
