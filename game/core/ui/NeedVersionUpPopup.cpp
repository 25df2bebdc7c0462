/*
 * Going on hides the popup before the callback runs; going to the store leaves it open.
 */
#include "game/core/ui/NeedVersionUpPopup.h"

#include "game/core/app/GlobalFunces.h"

void NeedVersionUpPopup::OnClickPlay() {
    SetActive(false);
    callback();
}

void NeedVersionUpPopup::OnClickGoStore() {
    GlobalFunces::GoStore();
}
