// Everything that the game shows, by its path: from the archive that ships with the program and from the bundles that
// the game has opened. Which bundles there are, and how long each stays open, is the game's business.
//
// What is missing or damaged is one line in the log, once; the asset is null then and the game goes on.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/asset/Bundle.h"
#include "engine/asset/SpriteAtlas.h"
#include "engine/observe/Event.h"

class Renderer;
class Theme;

class Assets {
public:
    // Without a renderer pictures have their sizes but no textures.
    explicit Assets(Renderer* renderer = nullptr);
    ~Assets();
    static Assets& I();

    // ---- Packs ----

    // Opens the archive that ships with the program.
    void OpenBuiltin(const std::filesystem::path& file);
    void OpenBuiltin(std::shared_ptr<const BundleFiles> files);
    Bundle& Builtin() const { return *mBuiltin; }

    // Opens a bundle, or shares the open one of that name; it closes when nobody holds it any more. Null when the file
    // is missing or damaged.
    std::shared_ptr<Bundle> Open(const std::filesystem::path& file);
    std::shared_ptr<Bundle> Open(const std::string& name, std::shared_ptr<const BundleFiles> files);

    // The bundle in which the asset of this path lies: its folder in lower case, "_" for "/".
    static std::string BundleNameOf(const std::string& path);
    // Whether this is a valid bundle name. Bundle names become file names, and may come from the network.
    static bool IsBundleName(std::string_view name);

    // ---- Assets by path ----

    // The asset of this path in the built-in archive or in an open bundle. A name without a folder is also looked up
    // beside the template that is being read. Null if it isn't found.
    template <class T>
    std::shared_ptr<const T> Find(const std::string& path) {
        if constexpr (std::is_same_v<T, Sprite>) {
            return FindSprite(path);
        } else {
            std::string name;
            Bundle* bundle = Holding(
                path, name, [](Bundle& candidate, const std::string& asset) { return candidate.Has<T>(asset); });
            return bundle ? bundle->Load<T>(name) : nullptr;
        }
    }

    // Asks for the pictures of a folder ("01_Contents_Global_Icons") whose bundle isn't open.
    Event<std::shared_ptr<const SpriteAtlas>(const std::string& atlas)> atlasRequested;

    // A new copy of the scene of this name, for World::sceneSource; null when no open pack has it.
    std::unique_ptr<Object> ReadScene(const std::string& name);

    // How the elements of templates look.
    const Theme& GetTheme() const { return *mTheme; }

    // ---- Faults ----

    // Reports a fault in the content. Each message is reported only once.
    void Report(const std::string& line);
    // If set, receives the reports in place of the log.
    std::function<void(const std::string& line)> reporter;

    // Called for every element of a template once it has been read. Used to check content.
    std::function<void(Object& object, const std::string& place)> inspect;

    // Reports that a file refers to an asset that doesn't exist.
    void ReportMissing(std::string_view path);

    // Marks the file that is being read. Meanwhile assets are also looked up beside that file, and a missing asset is
    // reported with the place that names it.
    class Reading {
    public:
        Reading(Bundle* bundle, std::function<std::string()> place)
            : bundle(bundle), place(std::move(place)), before(std::exchange(I().mReading, this)) {}
        ~Reading() { I().mReading = before; }
        Reading(const Reading&) = delete;
        static Bundle* CurrentBundle() { return I().mReading ? I().mReading->bundle : nullptr; }

        Bundle* const bundle;
        const std::function<std::string()> place;

    private:
        Reading* const before;
    };

    Renderer* const renderer;

private:
    using Knows = bool (*)(Bundle& bundle, const std::string& asset);

    Bundle* Holding(const std::string& path, std::string& name, Knows knows);
    SpritePtr FindSprite(const std::string& path);

    std::shared_ptr<Bundle> mBuiltin;
    std::unique_ptr<Theme> mTheme;
    std::map<std::string, std::weak_ptr<Bundle>> mOpen;
    Reading* mReading = nullptr;
    std::set<std::string> mReported;
};

// Templates in templates are written as their paths.
using TemplatePtr = std::shared_ptr<const Object>;
std::string ToText(const TemplatePtr& object);
bool FromText(std::string_view path, TemplatePtr& object);
