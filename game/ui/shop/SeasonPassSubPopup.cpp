/*
 * Draws the page of one season pass from the table rows and the player's saved progress.
 * ChangePassInfo stores the pass and then redraws the banner, the purchase part and the level
 * list, whose slots look up the progress again for themselves. Clicks only send requests or start
 * the purchase and change nothing on the page themselves; new progress appears with the next
 * ChangePassInfo. The click handlers read tc without a check, so a pass must have been set before
 * they run.
 */
#include "game/ui/shop/SeasonPassSubPopup.h"

#include "game/core/app/AppManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/RewardCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ShopTables.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/ui/shop/BuyButton.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/SeasonPassExtension.h"

namespace {

using Level = Shared<const tc_season_pass_reward>;

bool IsBought(int pass_tid) {
    return std::ranges::count(UserDataManager::I().userInfo->billingInfo.active_season_pass_tids, pass_tid) > 0;
}

UserSeasonPassInfo ProgressOf(int pass_tid) {
    // FindHeld may find nothing for a pass that the player hasn't begun; the substitute record
    // then has no claimed steps.
    auto progress = FindHeld<UserSeasonPassInfo>(*UserDataManager::I().userInfo, pass_tid);
    return progress ? *progress : UserSeasonPassInfo{.pass_tid = pass_tid};
}

std::vector<RewardInfo> RewardsOf(const tc_season_pass_reward& level, bool isFree) {
    return isFree ? level.FreeRewards() : level.PaidRewards();
}

StepState StateOf(const tc_season_pass_reward& level, const UserSeasonPassInfo& progress, bool isFree) {
    // Tested first, so that a paid reward never becomes claimable through points alone.
    if (!isFree && !IsBought(level.PASS_TID)) return StepState::Locked;
    auto& claimed = isFree ? progress.rewarded_free_reward_step : progress.rewarded_paid_reward_step;
    return StepStateOf(progress.pass_point >= level.NEED_POINT, std::ranges::count(claimed, level.REWARD_STEP) > 0);
}

// The first level with something to claim, or else the first that isn't reached.
int NextGoal(const std::vector<Level>& levels, const UserSeasonPassInfo& progress) {
    // Claimable rewards and missing points are tested together for each level, so the earlier
    // level wins. If level 2 has an unclaimed reward and level 5 isn't reached, the result is
    // index 1. The end position, levels.size(), means that nothing is left to do.
    auto goal = std::ranges::find_if(levels, [&](auto& level) {
        auto waits = [&](bool isFree) {
            return !RewardsOf(*level, isFree).empty() && StateOf(*level, progress, isFree) == StepState::Claimable;
        };
        return waits(true) || waits(false) || progress.pass_point < level->NEED_POINT;
    });
    return int(goal - levels.begin());
}

}  // namespace

// ---- One level ----

// The points that a level needs, on the track between its free and its paid reward.
class SeasonPassSlot : public Component {
    COMPONENT(SeasonPassSlot, txt_need_point, obj_reached, freeRewardSlot, paidRewardSlot)

public:
    using Needs = RectTransform;
    void SetInfo(const Level& level);

private:
    Ref<Text> txt_need_point;
    Ref<Object> obj_reached;
    Ref<StepRewardSlot> freeRewardSlot, paidRewardSlot;
};

LIST_ADAPTER(SeasonPassSlotListAdapter, Level, SeasonPassSlot);

void SeasonPassSlot::SetInfo(const Level& level) {
    Host().name = fmt::format("level_{}", level->REWARD_STEP);
    auto progress = ProgressOf(level->PASS_TID);
    txt_need_point->text = SeasonPassExtension::GetSeasonPassPointString(level->PASS_TID, level->NEED_POINT);
    obj_reached->SetActive(progress.pass_point >= level->NEED_POINT);
    // Both sides follow the same steps and differ in their slot, their rewards and their list of
    // claimed steps.
    for (bool isFree : {true, false}) {
        auto& slot = isFree ? freeRewardSlot : paidRewardSlot;
        auto rewards = RewardsOf(*level, isFree);
        slot->SetActive(!rewards.empty());
        if (rewards.empty()) continue;
        // The lambda captures by value, because the loop variable and the parameter are gone by
        // the time of the click.
        slot->SetStep(Reward::Of(rewards.front()), StateOf(*level, progress, isFree),
                      [level, isFree] { Network::SendSeasonPassReward(level->PASS_TID, level->REWARD_STEP, isFree); });
    }
}

// ---- The page ----

void SeasonPassSubPopup::ChangePassInfo(const Shared<const tc_season_pass>& pass,
                                        const Shared<SeasonPassInfo>& running) {
    // After hiding, tc is null, so the first pass shown counts as new.
    bool isNewPass = !tc || tc->PASS_TID != pass->PASS_TID;
    tc = pass;
    RefreshBanner(running);
    RefreshBuyObj();
    RefreshLevels(isNewPass);
}

void SeasonPassSubPopup::RefreshBanner(const Shared<SeasonPassInfo>& running) {
    img_banner->sprite = ResourceMgr::I().Load<Sprite>(
        fmt::format("01_Contents/UI/SeasonPass/RES/Bundle/Textures/seasonpass_banner_{}", tc->CATEGORY));
    txt_name->text = tc->NAME;
    txt_desc->text = tc->DESC;
    txt_date->SetActive(running != nullptr);
    // A permanent pass has no end date to format; its date line was hidden just above.
    if (!running) return;
    txt_date->text = LocalizeHelper::GetText("이벤트 기간") + " : " +
                     LocalizeHelper::Format("~{0} 까지", TextPattern::Format("{0:yyyy-MM-dd}", running->end_date));
}

void SeasonPassSubPopup::RefreshBuyObj() {
    bool isBought = IsBought(tc->PASS_TID);
    auto product = TableMgr::Get<tc_shop_billing>(tc->PRODUCT_ID);
    // The button needs both a product and an open purchase; with no product there would be nothing
    // to sell.
    obj_buy->SetActive(product && !isBought);
    if (product) obj_buy->SetProduct(product);
    obj_bought->SetActive(isBought);
    obj_paid_lock->SetActive(!isBought);
    obj_worth->SetActive(tc->WORTH > 0 && !isBought);
    txt_worth->text = LocalizeHelper::Format("{0}%<br>가치", tc->WORTH);
}

void SeasonPassSubPopup::RefreshLevels(bool isNewPass) {
    auto progress = ProgressOf(tc->PASS_TID);
    txt_point_name->text = tc->VALUE_NAME;
    txt_my_point->text = progress.pass_point > 0 ? SeasonPassExtension::GetSeasonPassPointString(progress) : "0";
    btn_rewardall->SetInteractable(PipmarkRules::CheckSeasonPass(tc->PASS_TID));

    std::vector<Level> levels;
    // The loop ends at the first step without a row. Steps 1, 2 and 3 give indices 0 to 2, so a
    // level's index is its step minus 1.
    for (int step = 1; auto level = TableMgr::Get<tc_season_pass_reward>(tc->PASS_TID, step); ++step)
        levels.push_back(level);
    scrollView->SetItems(levels);
    // Skipped for the same pass, so claiming a reward doesn't move the list under the player's
    // finger. NextGoal can return 0 or levels.size(); subtracting 1 and limiting at 0 handles
    // both.
    if (isNewPass) scrollView->ScrollToItem(std::max(NextGoal(levels, progress) - 1, 0));

    auto best = levels.empty() ? std::vector<RewardInfo>() : levels.back()->PaidRewards();
    rewardSlot->SetActive(!best.empty());
    if (best.empty()) return;
    // Reads the claimed list directly instead of calling StateOf, so this slot shows neither
    // Locked nor Claimable.
    bool isClaimed = std::ranges::count(progress.rewarded_paid_reward_step, levels.back()->REWARD_STEP) > 0;
    rewardSlot->SetStep(Reward::Of(best.front()), isClaimed ? StepState::Claimed : StepState::Ahead);
}

void SeasonPassSubPopup::OnClickSeasonPassRewardAll() {
    Network::SendSeasonPassRewardAll(tc->PASS_TID);
}

void SeasonPassSubPopup::OnClickBuySeasonPass() {
    // Passes can form a chain: if this one names pass 7 as its condition, 7 must be bought first.
    if (tc->NEED_PASS_TID > 0 && !IsBought(tc->NEED_PASS_TID)) {
        AppManager::I().OpenMsgBox("이전 패스를 구입해야만 구매할 수 있습니다.");
    } else {
        obj_buy->Buy();
    }
}
