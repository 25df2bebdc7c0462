// Offers a newer version of the game to a player whose version still works.
#pragma once

#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/UIBase.h"

class NeedVersionUpPopup : public UIBase {
    COMPONENT(NeedVersionUpPopup)
    ACTIONS(NeedVersionUpPopup, OnClickPlay, OnClickGoStore)

public:
    // Shows it; `action` follows when the player goes on with this version.
    void SetNeedVersionUpPopup(Callback<> action) {
        callback = std::move(action);
        SetActive(true);
    }
    void OnClickPlay() {
        SetActive(false);
        callback();
    }
    void OnClickGoStore() { GlobalFunces::GoStore(); }

private:
    Callback<> callback;
};
