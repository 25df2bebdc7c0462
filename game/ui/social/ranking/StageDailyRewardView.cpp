/*
 * Shows what each range of stages pays per day, marks the player's own range and lets the daily
 * reward be claimed. Refresh rebuilds everything from the user data, and OnShow then scrolls to
 * the player's range in the list that Refresh has filled. A click only sends the request; the
 * button changes when the user data does.
 */
#include "game/net/StageCalls.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/RankInfoExtension.h"

using Bracket = Shared<const tc_stage_daily_rank_reward>;

static const UserStageInfo& Progress() {
    return User().userStageInfo;
}

// Both ends belong to the range. With a range from 11 to 20, a player whose highest stage is 20 is
// in it, and one at 21 is not.
static bool IsOwn(const Bracket& bracket) {
    return bracket->STAGE_TID_MIN <= Progress().clear_stage_id && Progress().clear_stage_id <= bracket->STAGE_TID_MAX;
}

// A range of stages, with the diamonds that it pays each day.
class StageDailyRewardSlot : public Component {
    COMPONENT(StageDailyRewardSlot, img_active, txt_stage, rewardSlot)

public:
    void SetInfo(const Bracket& bracket) {
        auto first = TableMgr::Get<tc_stage>(bracket->STAGE_TID_MIN);
        auto last = TableMgr::Get<tc_stage>(bracket->STAGE_TID_MAX);
        // The text stays empty if either end has no row in the stage table, since both rows are
        // read for it.
        txt_stage->text = !first || !last
                              ? ""
                              : LocalizeHelper::Format(
                                    "<color=yellow>{0}-{1}</color> 스테이지 ~ <color=yellow>{2}-{3}</color> 스테이지",
                                    first->CHAPTER_ID, first->STAGE_ID, last->CHAPTER_ID, last->STAGE_ID);
        rewardSlot->SetInfo(
            Reward{eRewardMainType::resource, int(eSubTypeResource::diamond), bracket->REWARD_DIA_VALUE});
        img_active->SetActive(IsOwn(bracket));
    }

private:
    Ref<Object> img_active;
    Ref<Text> txt_stage;
    Ref<RewardSlot> rewardSlot;
};

LIST_ADAPTER(StageDailyRewardSlotListAdapter, Bracket, StageDailyRewardSlot);

// The daily diamonds for the highest cleared stage. They can be claimed once for free, and again for each
// advertisement.
class StageDailyRewardView : public Component {
    COMPONENT(StageDailyRewardView, listAdapter, playerIcon, txt_name, txt_stage, btn_reward, obj_ads)
    ACTIONS(StageDailyRewardView, OnClickSendBasicStageDailyRankReward)

public:
    using Needs = RectTransform;
    void OnClickSendBasicStageDailyRankReward();

private:
    void OnShow() override;
    void Refresh();

    Ref<StageDailyRewardSlotListAdapter> listAdapter;
    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_name, txt_stage;
    Ref<Button> btn_reward;
    Ref<AdButton> obj_ads;
};

void StageDailyRewardView::OnShow() {
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Must come after Refresh, which fills this list.
    auto& brackets = listAdapter->Data->List();
    auto own = std::ranges::find_if(brackets, IsOwn);
    // A player in no range, for example before the first cleared stage, starts at the top. If the
    // third range is the player's, the index is 2.
    listAdapter->ScrollToItem(own == brackets.end() ? 0 : int(own - brackets.begin()));
}

void StageDailyRewardView::Refresh() {
    auto& user = User();
    playerIcon->SetPlayerIcon(user.uid, user.viewInfo);
    txt_name->text = user.nick;
    txt_stage->text = RankInfoExtension::GetStageName(Progress().clear_stage_id);
    auto brackets = TableMgr::GetAllList<tc_stage_daily_rank_reward>();
    listAdapter->SetItems({brackets.begin(), brackets.end()});

    bool isTaken = Progress().daily_stage_reward_flag;
    // Sets `selected` and does not block the button, so a tap can arrive in either state and the
    // click handler has to answer it.
    btn_reward->selected = !isTaken && Progress().clear_stage_id > 0;
    // The advertisement takes over once the free reward is taken, so the two are not offered
    // together.
    obj_ads->SetActive(isTaken);
    obj_ads->SetInteractable(obj_ads->SetOffer(eAdRewardType::daily_stage));
}

void StageDailyRewardView::OnClickSendBasicStageDailyRankReward() {
    // Tested before the flag, so that a player without a cleared stage is told the real reason.
    if (Progress().clear_stage_id < 1) return Refuse("스테이지를 클리어하여야 보상을 받을 수 있습니다.");
    if (Progress().daily_stage_reward_flag) return Refuse("오늘 보상은 이미 획득했습니다.");
    Network::SendBasicStageDailyRankReward(false, false);
}
