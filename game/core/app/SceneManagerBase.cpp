/*
 * Ties a scene's manager to its camera's object and, while the application root exists, to its
 * registry.
 */
#include "game/core/app/SceneManagerBase.h"

#include "game/core/app/AppManager.h"

void SceneManagerBase::RunScene() {
    if (Camera* camera = MainCam()) mWorldMainCamTF = &camera->Host();
}

void SceneManagerBase::OnDestroyed() {
    if (AppManager::Exists()) AppManager::I().RemoveSceneMgr(*this);
}
