#include "game/core/ui/UIBase.h"

#include "game/core/app/AppManager.h"

void UIBase::CloseUI() {
    if (IsActive()) {
        SetActive(false);
    } else {
        AppManager::I().PopOpenStack(*this);
    }
}

void UIBase::OnShow() {
    AppManager::I().PushOpenStack(*this);
}

void UIBase::OnHide() {
    std::exchange(mCheckOnDisableAction, nullptr)(ResPath);
    // The root goes first when the game ends.
    if (AppManager::Exists()) AppManager::I().PopOpenStack(*this);
}
