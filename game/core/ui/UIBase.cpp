#include "game/core/ui/UIBase.h"

#include "game/core/app/AppManager.h"

void UIBase::CloseUI() {
    if (IsActive()) return SetActive(false);
    // A reply may close a screen that the player has left meanwhile, and with it the last one: that is no fault.
    if (AppManager::I().GetActiveUICount() > 0) AppManager::I().PopOpenStack(*this);
}

void UIBase::OnShow() {
    AppManager::I().PushOpenStack(*this);
}

void UIBase::OnHide() {
    std::exchange(mCheckOnDisableAction, nullptr)(ResPath);
    // The root goes first when the game ends.
    if (AppManager::Exists()) AppManager::I().PopOpenStack(*this);
}
