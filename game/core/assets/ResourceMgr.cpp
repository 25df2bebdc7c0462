/*
 * Runs a patch from the check to the last download and reports its stages. RunPatch keeps the
 * callback, Patch does the steps with BundlePatch, and SetResultPatch passes on each change. A
 * step fails by throwing, which RunPatch turns into FailInstall. Init has to run first, as Patch
 * hands the new dependencies to the asset service.
 */
#include "game/core/assets/ResourceMgr.h"

#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/BundlePatch.h"
#include "game/core/ui/LocalizeHelper.h"

static std::filesystem::path BundleFolder() {
    return Engine::I().device->DataFolder() / "AssetBundles";
}

void ResourceMgr::Init() {
    mAssetService = std::make_unique<AssetBundleService>(BundleFolder());
}

void ResourceMgr::SetResultPatch(PatchResult result) {
    // The same result twice in a row is reported once, also across runs. RunPatch returns its
    // result in either case.
    if (mPatchResult == result) return;
    mPatchResult = result;
    mActSetResult(result);
}

Task<PatchResult> ResourceMgr::RunPatch(Callback<PatchResult> actSetResult, Ref<PatchProgress> patchUI, bool needPatch,
                                        std::string serverVersion) {
    mActSetResult = std::move(actSetResult);
    PatchResult result = PatchResult::Done;
    if (needPatch) {
        try {
            co_await Patch(patchUI, std::move(serverVersion));
        } catch (const std::exception& error) {
            Log::Error("the patch failed: {}", error.what());
            mIsDiskAtFault = dynamic_cast<const std::filesystem::filesystem_error*>(&error) != nullptr;
            result = PatchResult::FailInstall;
        }
    }
    SetResultPatch(result);
    co_return result;
}

Task<> ResourceMgr::Patch(Ref<PatchProgress> patchUI, std::string serverVersion) {
    BundlePatch patch(cdnRootUrl, BundleFolder());
    SetResultPatch(PatchResult::Start);
    // Both lists are fetched before anything is closed or deleted, so a network failure up to here
    // leaves the open bundles and their dependencies as they were.
    auto bundles = co_await patch.GetBundleInfo(std::move(serverVersion));
    auto dependences = co_await patch.GetDependenceInfo();
    // Closes the bundles before their files are checked and replaced. This also clears the
    // dependencies, so the new ones have to be set afterwards.
    mAssetService->ForceUnLoadAssetAll();
    mAssetService->SetDependences(std::move(dependences));

    SetResultPatch(PatchResult::CheckFile);
    auto missing = co_await patch.CheckFile(std::move(bundles));
    // With nothing to download the player isn't asked, and RunPatch goes straight to Done.
    if (missing.empty()) co_return;
    int64_t size = 0;
    for (auto& bundle : missing) size += bundle.UncompressedSize;
    co_await AskPlayer(size);

    SetResultPatch(PatchResult::StartInstall);
    int count = int(missing.size());
    // Bundles are stored one by one. If the third of five fails, the first two are in place, and
    // CheckFile returns only the other three on the next run.
    for (int i = 0; i < count; ++i) {
        std::string msg = fmt::format("{} ({} / {})", LocalizeHelper::GetText("포탈 생성 중"), i + 1, count);
        // The screen may be destroyed while a download is awaited, so the Ref is tested again for
        // each bundle.
        if (patchUI) patchUI->RefleshUI(i + 1, count, msg);
        co_await patch.Download(missing[size_t(i)]);
    }
    SetResultPatch(PatchResult::FinshInstall);
    if (patchUI) patchUI->SetActive(false);
}

// Returns if the player agrees to the download. Otherwise the game ends.
Task<> ResourceMgr::AskPlayer(int64_t downSize) {
    if (co_await askDownload(downSize)) co_return;
    Engine::I().Quit();
    // A plain return would let Patch go on to the download.
    throw Cancelled();
}

Task<bool> ResourceMgr::AskByMessage(int64_t downSize) {
    std::string size = GlobalFunces::GetFileSize(downSize);
    return AppManager::I().Confirm(LocalizeHelper::Format("{0}의 다운로드가 있습니다.<br>받으시겠습니까?", size), "예",
                                   "아니오");
}
