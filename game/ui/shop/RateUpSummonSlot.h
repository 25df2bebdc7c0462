// The summon screen's card for the heroes who are featured just now: a tab for each, the hero with his skills, the time
// that is left, the summon level and the buttons that draw. An event that features a butler gets no tab.
#pragma once

#include "game/records/Events.h"
#include "game/ui/shop/SummonSlot.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/ui/widgets/UIPlayerView.h"

struct tc_player;

class RateUpSummonSlot : public Component {
    COMPONENT(RateUpSummonSlot, toggles, txt_name, txt_remain_time, playerSlot, uiPlayer, skills, levelBar, buttons,
              obj_have_reward, obj_reward_pipmark)
    ACTIONS(RateUpSummonSlot, OnClickChangeTab, OnClickReward, OnClickShowSummonInfoPopup, OnClickEventPopup,
            OnClickChangePlayerCard, ShowSkillInfo)

public:
    // The events that have a tab, by their tids: those that run, and the chosen one for as long as the server lists it.
    Records<RateUpSummonEventInfo> Events() const;
    // Redraws. If the chosen event has no tab any more, the first one is chosen.
    void SetInfo();

    void OnClickChangeTab(int tid);
    void OnClickReward();
    void OnClickShowSummonInfoPopup();
    void OnClickEventPopup();
    void OnClickChangePlayerCard();
    void ShowSkillInfo(int skillTid);

private:
    void OnHide() override { mTid = 0; }
    void SetTabInfo(const Records<RateUpSummonEventInfo>& events);
    void SetPlayerInfo(const tc_player& hero);

    Ref<Repeater> toggles, skills;
    Ref<Text> txt_name;
    Ref<Countdown> txt_remain_time;
    Ref<RewardSlot> playerSlot;
    Ref<UIPlayerView> uiPlayer;
    Ref<SummonLevelBar> levelBar;
    Ref<SummonButtons> buttons;
    Ref<Object> obj_have_reward, obj_reward_pipmark;

    int mTid = 0;  // the chosen event
};
