// Gives everything that the game shows and plays by its path: out of the archive that ships with the program, or out of
// the bundles that the patch has downloaded.
//
//     auto icon = ResourceMgr::I().Load<Sprite>("01_Contents/Global/Icons/RES/Bundle/Textures/grade/1");
#pragma once

#include "engine/observe/Callback.h"
#include "game/core/app/MonoSingleton.h"
#include "game/core/assets/AssetBundleService.h"

struct ABBuildInfoNode;

// How far the patch has come, and how it ended.
ENUM(PatchResult, Start, CheckFile, Done, StartInstall, FinshInstall, FailInstall, Max)

// Receives the progress of a patch. The display itself is a screen of the patch scene.
class PatchProgress : public Component {
    COMPONENT(PatchProgress)
public:
    virtual void RefleshUI(int curCnt, int maxCnt, const std::string& msg) = 0;
};

class ResourceMgr : public MonoSingleton<ResourceMgr> {
    COMPONENT(ResourceMgr)

public:
    // The asset of this path, or null. A missing sprite is replaced by a placeholder.
    template <class T>
    std::shared_ptr<const T> Load(const std::string& path, bool isBuiltin = false) {
        auto asset = isBuiltin ? Assets::I().Builtin().Load<T>(path) : mAssetService->LoadAsset<T>(path);
        if constexpr (std::is_same_v<T, Sprite>) {
            if (!asset) return Assets::I().Builtin().Load<Sprite>("no_image");
        }
        return asset;
    }
    // Loads the scene of this name out of this bundle, at the end of the frame; false when it isn't there.
    bool LoadScene(const std::string& sceneBundleName, const std::string& sceneName, LoadMode loadSceneMode) {
        return mAssetService->LoadScene(sceneBundleName, sceneName, loadSceneMode);
    }
    // Releases one load, and lets the bundle close after the last one.
    void UnLoadAsset(const std::string& path, bool isUnloadBundle) { mAssetService->UnLoadAsset(path, isUnloadBundle); }

    // ---- The patch ----

    // Brings the bundles up to date, once the player has agreed to the download. Returns Done on success, or
    // FailInstall with the reason in the log.
    Task<PatchResult> RunPatch(Callback<PatchResult> actSetResult, Ref<PatchProgress> patchUI, bool needPatch = true,
                               std::string serverVersion = "");
    PatchResult ResultPatch() const { return mPatchResult; }
    // Whether the last patch failed because the device couldn't store it.
    bool IsDiskAtFault() const { return mIsDiskAtFault; }

    // Where the content network keeps the bundles of this build.
    std::string cdnRootUrl;
    // Asks the player whether to download this many bytes.
    std::function<Task<bool>(int64_t downSize)> askDownload = AskByMessage;

private:
    void Init() override;
    void SetResultPatch(PatchResult result);
    Task<> Patch(Ref<PatchProgress> patchUI, std::string serverVersion);
    Task<> AskPlayer(int64_t downSize);
    static Task<bool> AskByMessage(int64_t downSize);

    std::unique_ptr<AssetBundleService> mAssetService;
    Callback<PatchResult> mActSetResult;
    PatchResult mPatchResult = PatchResult::Max;
    bool mIsDiskAtFault = false;
};
