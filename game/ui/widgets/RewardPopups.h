// The popups that explain rewards. They open above all screens, and each is there once: opening it again fills it anew.
#pragma once

#include "game/core/app/AppManager.h"

struct OwnedItem;

// Tells what a thing is and what it gives.
void ShowRewardInfo(const OwnedItem& item);

// One of them by its class, in front of the others and first for the back key; null where there is no interface.
template <class Popup>
Popup* OpenRewardPopup() {
    auto path = "01_Contents/UI/Reward/RES/Bundle/" + std::string(Popup::Describe().name);
    auto* popup = AppManager::I().OpenUI<Popup>(path, false, UIRootLayer::Top);
    if (popup) AppManager::I().PushOpenStack(*popup);
    return popup;
}
