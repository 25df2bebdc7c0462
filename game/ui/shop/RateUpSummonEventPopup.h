// The rewards that the draws of a rate-up event earn, one point a draw. One claim takes all that are reached.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"

class RateUpSummonEventPopup : public UIBase {
    COMPONENT(RateUpSummonEventPopup, slots, txt_my_count, btn_reward, obj_pipmark)
    ACTIONS(RateUpSummonEventPopup, OnClickReward)

public:
    // Whether the event has a reward that can be claimed.
    static bool HasReward(int eventTid);
    void SetInfo(int eventTid);
    void OnClickReward();

private:
    void OnShow() override;
    void RefreshInfo();

    Ref<Repeater> slots;
    Ref<Text> txt_my_count;
    Ref<Button> btn_reward;
    Ref<Object> obj_pipmark;
    int mTid = 0;
};
