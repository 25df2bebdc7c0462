// Offers a newer version of the game, which the player may take from the store or leave for later.
#pragma once

#include "game/core/ui/UIBase.h"

class NeedVersionUpPopup : public UIBase {
    COMPONENT(NeedVersionUpPopup)
    ACTIONS(NeedVersionUpPopup, OnClickPlay, OnClickGoStore)

public:
    // What happens when the player goes on with this version.
    void SetNeedVersionUpPopup(Callback<> action) { callback = std::move(action); }
    void OnClickPlay();
    void OnClickGoStore();

private:
    Callback<> callback;
};
