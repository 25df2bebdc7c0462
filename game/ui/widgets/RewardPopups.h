// The popups that explain rewards. They open above all screens, and each exists only once: opening it again refills it.
#pragma once

#include "game/core/app/AppManager.h"

struct OwnedItem;

// Opens the popup that describes an item and its stats.
void ShowRewardInfo(const OwnedItem& item);

// Opens one of these popups by its class, in front of the others. Null if there is no UI scene.
template <class Popup>
Popup* OpenRewardPopup() {
    auto path = "01_Contents/UI/Reward/RES/Bundle/" + std::string(Popup::Describe().name);
    return AppManager::I().OpenUI<Popup>(path, false, UIRootLayer::Top);
}
