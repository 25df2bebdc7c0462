#include "game/core/ui/UIBase.h"

#include "game/core/app/AppManager.h"

void UIBase::CloseUI() {
    if (IsActive()) return SetActive(false);
    // A reply may close a screen that the player has already closed. That is no error.
    if (AppManager::I().GetActiveUICount() > 0) AppManager::I().PopOpenStack(*this);
}

void UIBase::Leave() {
    CloseUI();
    SetActive(false);
}

void UIBase::OnShow() {
    AppManager::I().PushOpenStack(*this);
}

void UIBase::OnHide() {
    std::exchange(mCheckOnDisableAction, nullptr)(ResPath);
    // When the game ends, AppManager may be destroyed first.
    if (AppManager::Exists()) AppManager::I().PopOpenStack(*this);
}
