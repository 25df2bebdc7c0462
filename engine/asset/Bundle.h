// A pack of assets: what lies in one folder of the content, or all that ships with the program. Assets are shared
// pointers, so they stay valid after their bundle is closed.
//
// Every kind of asset says in an AssetForm how it is made from a file; nothing else has to know it:
//
//     template <>
//     struct AssetForm<AudioClip> {
//         static constexpr std::string_view extensions[] = {".ogg", ".wav"};
//         static constexpr bool kept = true;  // the bundle holds it as long as it is open itself
//         static std::shared_ptr<const AudioClip> Read(const AssetFile& file);  // throws when it is damaged
//     };
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Object.h"

class AnimationSet;
class AudioClip;
class SpriteAtlas;
struct Sprite;

// Where the files of a bundle come from.
class BundleFiles {
public:
    virtual ~BundleFiles() = default;
    virtual std::vector<std::string> Names() const = 0;
    virtual bool Has(const std::string& name) const = 0;
    // Throws std::runtime_error when the file is missing or damaged.
    virtual std::string Read(const std::string& name) const = 0;
    // The file's name as it appears in error messages.
    virtual std::string Place(const std::string& name) const = 0;
};

struct AssetFile {
    std::string place;  // the name used in error messages
    std::string name;   // in the bundle, without extension
    std::string bytes;
    std::shared_ptr<const BundleFiles> files;  // the other files of its bundle
};

template <class T>
struct AssetForm;

class Bundle {
public:
    Bundle(std::string name, std::shared_ptr<const BundleFiles> files)
        : name(std::move(name)), mFiles(std::move(files)) {}

    // The bundle's name, derived from its folder: "01_contents_ui_mail_res_bundle".
    const std::string name;

    // The asset of this name, with or without its extension; null, with a line in the log, when it is missing or
    // damaged. If T is a component class, returns that component of the template.
    template <class T>
    std::shared_ptr<const T> Load(const std::string& asset);
    template <class T>
    bool Has(const std::string& asset) const {
        return !FileOf(asset, AssetForm<T>::extensions).empty();
    }
    // The names of the scenes in it, and their files.
    std::vector<std::string> Scenes() const;
    std::vector<std::string> SceneFiles() const;
    // All its pictures; null when it has none.
    std::shared_ptr<const SpriteAtlas> Atlas();

private:
    struct Form {
        std::span<const std::string_view> extensions;
        bool kept;
        std::shared_ptr<const void> (*read)(const AssetFile& file);
    };
    template <class T>
    static constexpr Form formOf{
        AssetForm<T>::extensions, AssetForm<T>::kept,
        [](const AssetFile& file) -> std::shared_ptr<const void> { return AssetForm<T>::Read(file); }};
    struct Loaded {
        std::weak_ptr<const void> asset;
        std::shared_ptr<const void> kept;
        bool reading = false;
    };

    std::string FileOf(const std::string& asset, std::span<const std::string_view> extensions) const;
    std::shared_ptr<const void> Load(const std::string& asset, const Form& form);
    std::shared_ptr<const Sprite> LoadSprite(const std::string& asset);

    std::shared_ptr<const BundleFiles> mFiles;
    std::map<std::pair<const Form*, std::string>, Loaded> mLoaded;
    std::optional<std::string> mAtlas;  // the atlas file, empty if there is none; unset until first looked up
};

template <class T>
std::shared_ptr<const T> Bundle::Load(const std::string& asset) {
    if constexpr (std::is_same_v<T, Sprite>) {
        return LoadSprite(asset);
    } else if constexpr (requires { AssetForm<T>::extensions; }) {
        return std::static_pointer_cast<const T>(Load(asset, formOf<T>));
    } else {
        static_assert(std::is_base_of_v<Component, T>, "it needs an AssetForm");
        auto object = Load<Object>(asset);
        const T* component = object ? object->template Get<T>() : nullptr;
        return component ? std::shared_ptr<const T>(object, component) : nullptr;
    }
}

// ---- The kinds of assets ----

// A table or another text.
struct TextAsset {
    std::string name;
    std::string text;
};
template <>
struct AssetForm<TextAsset> {
    static constexpr std::string_view extensions[] = {".csv", ".txt", ".json"};
    static constexpr bool kept = false;
    static std::shared_ptr<const TextAsset> Read(const AssetFile& file);
};

template <>
struct AssetForm<AudioClip> {
    static constexpr std::string_view extensions[] = {".ogg", ".wav"};
    static constexpr bool kept = true;
    static std::shared_ptr<const AudioClip> Read(const AssetFile& file);
};

template <>
struct AssetForm<AnimationSet> {
    static constexpr std::string_view extensions[] = {".anim"};
    static constexpr bool kept = true;
    static std::shared_ptr<const AnimationSet> Read(const AssetFile& file);
};

// A tree of objects to clone; see TemplateReader.h.
template <>
struct AssetForm<Object> {
    static constexpr std::string_view extensions[] = {".xml", ".scene"};
    static constexpr bool kept = true;
    static std::shared_ptr<const Object> Read(const AssetFile& file);
};
