#include "game/battle/scene/GameSceneManager.h"

#include "game/core/ui/LoadingUIChecker.h"
#include "game/userdata/client/UserDataManager.h"

void GameSceneManager::RunScene() {
    SceneManagerBase::RunScene();
    if (auto& user = UserDataManager::I().userInfo) txt_name->text = user->nick;
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    // From a new login out of the running game.
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
}
