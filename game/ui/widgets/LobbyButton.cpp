/*
 * Shows the button only while it is offered and its content is open to the player; Refresh checks
 * both conditions again.
 */
#include "game/ui/widgets/LobbyButton.h"

#include "game/core/app/AppManager.h"
#include "game/tables/QuestTables.h"
#include "game/userdata/client/UserDataManager.h"

void LobbyButton::SetOffered(bool offered) {
    isOffered = offered;
    Refresh();
}

void LobbyButton::Refresh() {
    SetActive(isOffered && tc_unlock::IsOpen(contents, User()));
}

void LobbyButton::OnClickScreen() {
    AppManager::I().OpenUICloseOtherUI(ScreenPath());
}
