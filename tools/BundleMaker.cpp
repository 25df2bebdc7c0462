/*
 * Sorts the added files into drawings, recordings and plain files, renders the first two in jobs,
 * and writes everything into one archive. All files must be added before the jobs are made, and
 * all jobs must have run before packing. The jobs refer to entries of the maps and to the added
 * picture files, so the maker and those files must outlive them. The maps are sorted by name, so
 * the order in which jobs finish doesn't change the order in the archive.
 */
#include "tools/BundleMaker.h"

#include "engine/Common.h"
#include "engine/asset/Archive.h"
#include "engine/asset/PageFile.h"
#include "tools/pictures/Atlas.h"
#include "tools/sounds/Sound.h"

// `folder/pictures.txt` and `icon` give `folder/icon`.
static std::string Beside(const std::string& name, const std::string& other) {
    // Without a slash, rfind gives npos, and adding 1 wraps it to 0: the result is `other` alone.
    return name.substr(0, name.rfind('/') + 1) + other;
}

void BundleMaker::Add(const ContentFile& file, const std::string& name, const SourceText& common) {
    if (file.Name() == "pictures.txt") {
        SourceText text(file.path, file.bytes, &common);
        for (auto& definition : text.Definitions()) {
            // The entry may exist already, because a finished picture of this name can come before
            // or after its definition.
            auto& drawing = mDrawings[Beside(name, definition.name)];
            if (drawing.definition) definition.body.Fail(fmt::format("\"{}\" is defined twice", definition.name));
            drawing.definition = definition;
        }
    } else if (file.Name() == "sounds.txt") {
        SourceText text(file.path, file.bytes, &common);
        for (auto& definition : text.Definitions())
            if (!mRecordings.try_emplace(Beside(name, definition.name), Recording{definition, {}}).second)
                definition.body.Fail(fmt::format("\"{}\" is defined twice", definition.name));
    } else if (file.Extension() == ".png") {
        mDrawings[Beside(name, file.Stem())].finished = &file;
    } else {
        mFiles[name] = file.bytes;
    }
}

std::vector<std::function<void()>> BundleMaker::Jobs() {
    std::vector<std::function<void()>> jobs;
    for (auto& [name, drawing] : mDrawings)
        jobs.push_back([&name, &drawing] {
            auto* definition = drawing.definition ? &*drawing.definition : nullptr;
            // An entry has a definition, a finished file or both, so without a file there is a
            // definition to draw. Each job writes to its own entry only, which is why they need no
            // lock.
            drawing.picture = drawing.finished ? TakePicture(*drawing.finished, definition) : DrawPicture(*definition);
            drawing.picture.name = name;
        });
    for (auto& [name, recording] : mRecordings) {
        // A finished sound takes the definition's place.
        if (mFiles.contains(name + ".ogg") || mFiles.contains(name + ".wav")) continue;
        // A recording that was passed over keeps an empty `ogg`, by which Pack knows to leave it
        // out.
        jobs.push_back([&recording] { recording.ogg = EncodeOgg(PlaySound(recording.definition)); });
    }
    return jobs;
}

std::string BundleMaker::Pack() const {
    ArchiveWriter archive;
    for (auto& [name, bytes] : mFiles) archive.Add(name, bytes);
    for (auto& [name, recording] : mRecordings)
        if (!recording.ogg.empty()) archive.Add(name + ".ogg", recording.ogg);
    if (!mDrawings.empty()) {
        std::vector<const Picture*> pictures;
        for (auto& [name, drawing] : mDrawings) pictures.push_back(&drawing.picture);
        Atlas atlas = PackAtlas(mAtlas, pictures);
        archive.Add(mAtlas + ".atlas", atlas.index);
        // An atlas `ui` with two pages becomes `ui.atlas`, `ui_0.page` and `ui_1.page`.
        for (size_t i = 0; i < atlas.pages.size(); i++)
            archive.Add(fmt::format("{}_{}.page", mAtlas, i), EncodePage(atlas.pages[i]));
    }
    return archive.Finish();
}
