/*
 * Compares the points that the player has drawn with the thresholds of an event, and the steps
 * reached with the steps already claimed. The caller opens the popup and then names the event with
 * SetInfo; from then on each change of the user state redraws it. HasReward is static and needs no
 * open popup, so other screens can use it for their own signs.
 */
#include "game/ui/shop/RateUpSummonEventPopup.h"

#include "game/core/app/TimeManager.h"
#include "game/net/SummonCalls.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// One reward, with a gauge for the points between the previous reward and this one.
class LimitSummonRewardSlot : public Component {
    COMPONENT(LimitSummonRewardSlot, slot, img_gauge, txt_point)

public:
    Ref<StepRewardSlot> slot;
    Ref<ProgressBar> img_gauge;
    Ref<Text> txt_point;
};

// Where the player holds no record yet, a new one with just the event's id is returned, so callers
// needn't check for null.
static RateUpSummonEventRewardInfo TrackProgress(int eventTid) {
    auto held = FindHeld<RateUpSummonEventRewardInfo>(User(), eventTid);
    return held ? *held : RateUpSummonEventRewardInfo{eventTid};
}

bool RateUpSummonEventPopup::HasReward(int eventTid) {
    auto isRunning = [&](auto& info) {
        return info->tid == eventTid && TimeManager::I().GetServerTime() <= info->end_date;
    };
    auto event = TableMgr::Get<tc_rate_up_summon>(eventTid);
    auto progress = TrackProgress(eventTid);
    // With one step claimed and three reached, 1 < 3 means there is something to claim; after the
    // claim both are equal and the sign goes out.
    return event && Exists(UserDataManager::I().rateupSummonEventInfos, isRunning) &&
           progress.reward_step < event->StepsReached(progress.reward_point);
}

// Doesn't refresh at once: until SetInfo has named a listed event, RefreshInfo would close the
// popup.
void RateUpSummonEventPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { RefreshInfo(); });
}

void RateUpSummonEventPopup::SetInfo(int eventTid) {
    mTid = eventTid;
    RefreshInfo();
}

void RateUpSummonEventPopup::OnClickReward() {
    Network::SendRewardRateUpSummon(mTid);
}

void RateUpSummonEventPopup::RefreshInfo() {
    auto event = TableMgr::Get<tc_rate_up_summon>(mTid);
    // Asks only whether the event is listed, not whether it has ended, so the popup can outlast
    // the end date with its button disabled by HasReward.
    bool isListed = Exists(UserDataManager::I().rateupSummonEventInfos, [&](auto& info) { return info->tid == mTid; });
    if (!event || !isListed) return CloseUI();
    auto progress = TrackProgress(mTid);
    txt_my_count->text = std::to_string(progress.reward_point);
    obj_pipmark->SetActive(HasReward(mTid));
    btn_reward->SetInteractable(HasReward(mTid));

    // Both carry over from cell to cell, so the cells have to be filled in the order of the
    // rewards.
    int step = 0, before = 0;
    slots->Show<LimitSummonRewardSlot>(RewardsToShow(event->Rewards()), [&](auto& cell, const Reward& reward) {
        int needed = event->REWARD_POINT.at(size_t(step));
        cell.slot->SetStep(reward, StepStateOf(progress.reward_point >= needed, step < progress.reward_step),
                           {this, &RateUpSummonEventPopup::OnClickReward});
        // Each gauge covers just its own stretch. With thresholds 10, 30 and 60 and 18 points, the
        // second shows 8 of 20, and the third 0 of 30 because of the max.
        cell.img_gauge->SetValue(std::max(progress.reward_point - before, 0), needed - before);
        cell.txt_point->text = std::to_string(needed);
        before = needed;
        ++step;
    });
}
