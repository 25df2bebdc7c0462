/*
 * Sets its object active or inactive once, at creation, by the kind of server.
 */
#include "game/ui/widgets/GlobalSceneObjectController.h"

#include "game/userdata/client/UserDataManager.h"

void GlobalSceneObjectController::OnCreate() {
    SetActive(UserDataManager::I().IsGlobalServer == activeInGlobalServer);
}
