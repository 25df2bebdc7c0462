#include "game/core/app/SceneManagerBase.h"

#include "game/core/app/AppManager.h"

void SceneManagerBase::RunScene() {
    if (mMainCam) mWorldMainCamTF = &mMainCam->Host();
}

void SceneManagerBase::OnDestroyed() {
    if (AppManager::Exists()) AppManager::I().RemoveSceneMgr(*this);
}
