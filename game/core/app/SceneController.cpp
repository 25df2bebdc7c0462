/*
 * Each request notes the target's name and whether it lies in a bundle, then loads either the
 * target at once or the scene Clear. When Clear has loaded, OnSceneLoaded calls LoadTarget with
 * the same mode, and LoadTarget reads the two noted fields. Init has to subscribe to sceneLoaded
 * before the first request, otherwise a change would stop at Clear.
 */
#include "game/core/app/SceneController.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LoadingUIChecker.h"

const std::map<std::string, std::string>& SceneDefine::BUNDLE_NAME() {
    static const std::map<std::string, std::string> names = {
        {NAME_GAME, "00_buildscenes_res_bundle_game"},
        {NAME_UI, "00_buildscenes_res_bundle_uiscene"},
        {NAME_LOGIN, "00_buildscenes_res_bundle_login"},
    };
    return names;
}

void SceneController::Init() {
    World::I().sceneLoaded.Add(this, &SceneController::OnSceneLoaded);
}

void SceneController::LoadSceneForBuiltin(const std::string& loadSceneName, LoadMode loadMode, bool isClear) {
    mIsBundle = false;
    mLoadTargetScene = loadSceneName;
    if (loadMode == LoadMode::Additive) {
        // Additive loading leaves the old scene in place, so it is unloaded here. isClear has no
        // effect on this path.
        World::I().UnloadScene(GetActiveScene().name);
        return LoadTarget(loadMode);
    }
    AppManager::I().DeleteAllSceneManager();
    if (isClear) return World::I().LoadScene(SceneDefine::NAME_CLEAR, loadMode);
    LoadTarget(loadMode);
}

void SceneController::LoadSceneForBundle(const std::string& loadSceneName, LoadMode loadMode, bool isClear) {
    // Called only for its exception: an unknown name throws before the fields change, so the
    // request noted earlier stays whole.
    SceneDefine::BUNDLE_NAME().at(loadSceneName);
    mIsBundle = true;
    mLoadTargetScene = loadSceneName;
    if (loadMode == LoadMode::Single) AppManager::I().DeleteAllSceneManager();
    if (!isClear) return LoadTarget(loadMode);
    AppManager::I().ResetUICanvas();
    World::I().LoadScene(SceneDefine::NAME_CLEAR, loadMode);
}

void SceneController::LoadTarget(LoadMode mode) {
    if (!mIsBundle) return World::I().LoadScene(mLoadTargetScene, mode);
    // True means that the load is requested; the scene itself arrives later through OnSceneLoaded.
    if (ResourceMgr::I().LoadScene(SceneDefine::BUNDLE_NAME().at(mLoadTargetScene), mLoadTargetScene, mode)) return;
    // Patching again may download the missing bundle.
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    AppManager::I().OfferWayOn("게임 데이터를 불러오지 못했습니다.<br>다시 시도해 주세요.", "재연결",
                               [] { GlobalFunces::I().GoPatchScene(); });
}

void SceneController::OnSceneLoaded(Scene& scene, LoadMode mode) {
    // Clear is only the halfway point and isn't made active. For the target Game this runs twice:
    // first with Clear, then with Game.
    if (scene.name == SceneDefine::NAME_CLEAR) return LoadTarget(mode);
    SetActiveScene(scene.name);
}
