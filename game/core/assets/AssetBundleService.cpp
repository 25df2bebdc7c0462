/*
 * Keeps a table of open bundles and counts the loads that still use each one. Scenes, assets and
 * requested pictures all go through Open, which opens a file once and then answers from the table.
 * SetDependences has to come before a bundle is first opened, because an entry reads its
 * dependencies only when it is made.
 */
#include "game/core/assets/AssetBundleService.h"

#include "engine/device/Log.h"
#include "engine/reflect/Letters.h"

AssetBundleService::AssetBundleService(std::filesystem::path folder) : mFolder(std::move(folder)) {
    // Texts and tables name pictures too, but their bundles don't list the bundles of those pictures as dependencies.
    // So these bundles are opened when first needed.
    Assets::I().atlasRequested.Add(mLife, [this](std::string atlas) {
        std::ranges::transform(atlas, atlas.begin(), LowerLetter);
        LoadedABInfo* info = Open(atlas);
        // Doesn't raise RefCount, so there is nothing to release for a picture requested this way.
        return info ? info->LoadedAB->Atlas() : nullptr;
    });
}

AssetBundleService::LoadedABInfo* AssetBundleService::Open(const std::string& bundleName) {
    auto known = mDicLoaedAB.find(bundleName);
    if (known != mDicLoaedAB.end()) return &known->second;

    LoadedABInfo info;
    info.LoadedAB = Assets::I().Open(mFolder / bundleName);
    // A failure isn't noted, so a later call tries the file again, for example after a patch has
    // brought it.
    if (!info.LoadedAB) return nullptr;
    if (auto needed = mDependenceBundle.find(bundleName); needed != mDependenceBundle.end()) {
        // Holding these bundles keeps them open as long as the entry. One level is enough, since
        // the list includes indirect dependencies.
        for (auto& other : needed->second) info.needed.push_back(Assets::I().Open(mFolder / other));
    }
    return &mDicLoaedAB.emplace(bundleName, std::move(info)).first->second;
}

bool AssetBundleService::LoadScene(const std::string& sceneBundleName, const std::string& sceneName,
                                   LoadMode loadSceneMode) {
    LoadedABInfo* info = Open(sceneBundleName);
    if (!info || std::ranges::count(info->LoadedAB->Scenes(), sceneName) == 0) {
        Log::Error("there is no scene {} in the bundle {}", sceneName, sceneBundleName);
        return false;
    }
    // The scene counts like an asset: with one asset loaded besides it, releasing that asset goes
    // from 2 to 1 and the bundle stays open.
    ++info->RefCount;
    World::I().LoadScene(sceneName, loadSceneMode);
    return true;
}

void AssetBundleService::UnLoadAsset(const std::string& path, bool isUnloadBundle) {
    auto known = mDicLoaedAB.find(Assets::BundleNameOf(path));
    // A release without a matching load changes nothing, so the count can't fall below 0.
    if (known == mDicLoaedAB.end() || known->second.RefCount == 0) return;
    if (--known->second.RefCount == 0 && isUnloadBundle) mDicLoaedAB.erase(known);
}

void AssetBundleService::ForceUnLoadAssetAll() {
    mDicLoaedAB.clear();
    mDependenceBundle.clear();
}
