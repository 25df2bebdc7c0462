// Offers an advertisement for a reward, with today's count of them beside its text.
//
//     <AdButton id="btn_ad" text="광고보기"/>        btn_ad->SetActive(btn_ad->SetOffer(eAdRewardType::roulette));
#pragma once

#include "engine/ui/Button.h"
#include "game/util/Enums.h"

class AdButton : public Button {
    COMPONENT(AdButton, txt_views)
    ACTIONS(AdButton, WatchAd)

public:
    // `tid` selects the offer within its type. Returns false if the player has reached today's limit.
    bool SetOffer(eAdRewardType type, int tid = 0);
    void WatchAd();

private:
    Ref<Text> txt_views;
    eAdRewardType mType{};
    int mTid = 0;
};
