// Opens the downloaded bundles when something in them is asked for, and keeps them open: a screen that is opened again
// loads nothing. A bundle names others in its templates, so these open with it and close with it.
//
// Every asset lies in the bundle of its folder, see Assets::BundleNameOf.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/asset/Assets.h"
#include "engine/object/World.h"
#include "engine/time/Scope.h"

// For each bundle, all its direct and indirect dependencies.
using BundleDependences = std::map<std::string, std::vector<std::string>>;

class AssetBundleService {
public:
    // The bundles lie in this folder, each under its bare name.
    explicit AssetBundleService(std::filesystem::path folder);

    // The asset of this path, or null. Each successful load holds a reference to the bundle until UnLoadAsset.
    template <class T>
    std::shared_ptr<const T> LoadAsset(const std::string& path) {
        LoadedABInfo* info = Open(Assets::BundleNameOf(path));
        // A picture remembers its whole path.
        std::string name = std::is_same_v<T, Sprite> ? path : path.substr(path.rfind('/') + 1);
        auto asset = info ? info->LoadedAB->Load<T>(name) : nullptr;
        if (asset) ++info->RefCount;
        return asset;
    }
    // Loads the scene of this name out of this bundle, at the end of the frame; false when it isn't there.
    bool LoadScene(const std::string& sceneBundleName, const std::string& sceneName, LoadMode loadSceneMode);

    // Releases one reference to the bundle of this path. After the last one the bundle may close; assets still in use
    // stay valid.
    void UnLoadAsset(const std::string& path, bool isUnloadBundle);
    // Closes all bundles and forgets their dependencies.
    void ForceUnLoadAssetAll();

    void SetDependences(BundleDependences dependences) { mDependenceBundle = std::move(dependences); }

private:
    struct LoadedABInfo {
        int RefCount = 0;  // loads that haven't been released yet
        std::shared_ptr<Bundle> LoadedAB;
        std::vector<std::shared_ptr<Bundle>> needed;
    };

    // Null when the bundle can't be opened.
    LoadedABInfo* Open(const std::string& bundleName);

    const std::filesystem::path mFolder;
    std::map<std::string, LoadedABInfo> mDicLoaedAB;
    BundleDependences mDependenceBundle;
    Scope mLife;
};
