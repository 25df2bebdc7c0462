/*
 * Registers the opener for NetLinks::OpenMyClan during static initialisation; the shortcut is
 * passed on only if the screen opened.
 */
#include "game/ui/social/clan/MyClanPopup.h"

#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"

static void OpenMyClan(int shortcut) {
    if (auto* screen = AppManager::I().OpenUI<MyClanPopup>(MyClanPopup::path)) screen->Shortcut(shortcut);
}

[[maybe_unused]] static const bool joined = NetLinks::OpenMyClan.Answer(OpenMyClan);
