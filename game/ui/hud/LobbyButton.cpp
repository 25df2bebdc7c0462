/*
 * Shows a lobby button only while it is offered, its screen has a template and its content is
 * open.
 */
#include "game/ui/hud/LobbyButton.h"

#include "game/core/app/AppManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/tables/QuestTables.h"
#include "game/userdata/client/UserDataManager.h"

void LobbyButton::SetOffered(bool offered) {
    isOffered = offered;
    Refresh();
}

void LobbyButton::Refresh() {
    // Looked up once, then kept; a button without a screen passes.
    if (!mHasScreen) mHasScreen = screen.empty() || ResourceMgr::I().HasTemplate(ScreenPath());
    SetActive(isOffered && *mHasScreen && tc_unlock::IsOpen(contents, *UserDataManager::I().userInfo));
}

void LobbyButton::OnClickScreen() {
    AppManager::I().OpenUICloseOtherUI(ScreenPath());
}
