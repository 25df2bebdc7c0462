/*
 * Turns a name into a parsed asset that its users share. Load finds the file with FileOf, lets the
 * kind's Form read it and remembers the result in mLoaded, where later calls look first. Pictures
 * take another way: LoadSprite asks the bundle's atlas, which itself comes through Load. An
 * exception thrown while reading ends as a report to Assets and a null result.
 */
#include "engine/asset/Bundle.h"

#include <filesystem>

#include "engine/animate/AnimationSet.h"
#include "engine/asset/Assets.h"
#include "engine/asset/SpriteAtlas.h"
#include "engine/audio/AudioClip.h"

// Extensions are tried in order, each first as part of the name and then added to it: for a clip,
// "click" finds "click.ogg" before "click.wav". Empty when no file fits.
std::string Bundle::FileOf(const std::string& asset, std::span<const std::string_view> extensions) const {
    for (auto extension : extensions) {
        if (asset.ends_with(extension) && mFiles->Has(asset)) return asset;
        std::string file = asset + std::string(extension);
        if (mFiles->Has(file)) return file;
    }
    return {};
}

std::shared_ptr<const void> Bundle::Load(const std::string& asset, const Form& form) {
    Loaded& loaded = mLoaded[{&form, asset}];
    if (auto alive = loaded.asset.lock()) return alive;

    std::string file = FileOf(asset, form.extensions);
    if (file.empty()) {
        Assets::I().Report(fmt::format("{}: there is no such asset", mFiles->Place(asset)));
        return nullptr;
    }
    // The flag is set only while form.read runs for this same entry, so it means that the asset
    // needs itself; without the check the recursion would not end.
    if (loaded.reading) {
        Assets::I().Report(fmt::format("{}: contains itself", mFiles->Place(file)));
        return nullptr;
    }
    loaded.reading = true;
    Assets::Reading inside(this, [&] { return mFiles->Place(file); });
    std::shared_ptr<const void> made;
    try {
        std::string stem = file.substr(0, file.rfind('.'));
        made = form.read({mFiles->Place(file), stem, mFiles->Read(file), mFiles});
    } catch (const std::exception& error) {
        Assets::I().Report(error.what());
    }
    loaded.reading = false;
    // The weak pointer shares the asset while somebody holds it; a kept kind also stays until the
    // bundle goes. After a failure both are null, so the next call reads the file again.
    loaded.asset = made;
    if (form.kept) loaded.kept = made;
    return made;
}

std::vector<std::string> Bundle::SceneFiles() const {
    auto files = mFiles->Names();
    std::erase_if(files, [](auto& file) { return !file.ends_with(".scene"); });
    return files;
}

std::vector<std::string> Bundle::Scenes() const {
    auto scenes = SceneFiles();
    for (auto& scene : scenes) scene = std::filesystem::path(scene).stem();
    return scenes;
}

std::shared_ptr<const SpriteAtlas> Bundle::Atlas() {
    if (!mAtlas) {
        auto files = mFiles->Names();
        auto atlas = std::ranges::find_if(files, [](auto& file) { return file.ends_with(".atlas"); });
        mAtlas = atlas == files.end() ? "" : *atlas;
    }
    return mAtlas->empty() ? nullptr : Load<SpriteAtlas>(*mAtlas);
}

SpritePtr Bundle::LoadSprite(const std::string& asset) {
    auto atlas = Atlas();
    SpritePtr sprite = atlas ? atlas->Find(asset) : nullptr;
    if (!sprite) Assets::I().Report(fmt::format("{}: there is no such picture", mFiles->Place(asset)));
    return sprite;
}

std::shared_ptr<const TextAsset> AssetForm<TextAsset>::Read(const AssetFile& file) {
    return std::make_shared<TextAsset>(TextAsset{file.name, file.bytes});
}

std::shared_ptr<const AudioClip> AssetForm<AudioClip>::Read(const AssetFile& file) {
    return AudioClip::Decode(file.bytes, file.place);
}

std::shared_ptr<const AnimationSet> AssetForm<AnimationSet>::Read(const AssetFile& file) {
    return ParseAnimation(file.bytes, file.place);
}
