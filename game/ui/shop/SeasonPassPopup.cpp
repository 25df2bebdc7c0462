/*
 * Shows the season passes by main category, with the levels, points and purchase button of the
 * chosen pass. Opening the popup first requests the running passes; after that, each change of the
 * user data and each choice of a category or tab goes through SeasonPassPopup::Refresh. It
 * rebuilds the lists from the tables, repairs a choice that no longer exists and hands one pass to
 * SeasonPassSubPopup, which fills a SeasonPassSlot for each level. Progress and purchases are read
 * afresh from the user data on each redraw, so the widgets keep little more than the current
 * choice.
 */
#include "engine/ui/Repeater.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RewardCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/SeasonPassExtension.h"

namespace {

using Level = Shared<const tc_season_pass_reward>;

bool IsBought(int pass_tid) {
    return std::ranges::count(User().billingInfo.active_season_pass_tids, pass_tid) > 0;
}

// A pass without saved progress yields a fresh record that carries just the tid, so callers need
// no null check.
UserSeasonPassInfo ProgressOf(int pass_tid) {
    auto progress = FindHeld<UserSeasonPassInfo>(User(), pass_tid);
    return progress ? *progress : UserSeasonPassInfo{.pass_tid = pass_tid};
}

std::vector<RewardInfo> RewardsOf(const tc_season_pass_reward& level, bool isFree) {
    return isFree ? level.FreeRewards() : level.PaidRewards();
}

// The paid side of a pass that isn't bought is Locked, whatever the points are. Otherwise the
// state follows from the points and from the side's own list of claimed steps, so one level can be
// claimed on the free side and still claimable on the paid side.
StepState StateOf(const tc_season_pass_reward& level, const UserSeasonPassInfo& progress, bool isFree) {
    if (!isFree && !IsBought(level.PASS_TID)) return StepState::Locked;
    auto& claimed = isFree ? progress.rewarded_free_reward_step : progress.rewarded_paid_reward_step;
    return StepStateOf(progress.pass_point >= level.NEED_POINT, std::ranges::count(claimed, level.REWARD_STEP) > 0);
}

// The first level with a reward to claim or, if there is none, the first level that isn't reached yet.
int NextGoal(const std::vector<Level>& levels, const UserSeasonPassInfo& progress) {
    // With needs of 10, 20 and 30 points, 20 points and both reached free rewards claimed, the
    // result is index 2. A locked paid reward doesn't count as waiting. If no level matches, the
    // result is levels.size(), which is not a valid index.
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

// One level, with the points that it needs between its free and its paid reward.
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
    for (bool isFree : {true, false}) {
        auto& slot = isFree ? freeRewardSlot : paidRewardSlot;
        auto rewards = RewardsOf(*level, isFree);
        slot->SetActive(!rewards.empty());
        // Taking front() of an empty list would be undefined, so a side without rewards stops
        // here, already hidden.
        if (rewards.empty()) continue;
        // The action holds its own reference to the row and its own copy of isFree, so it stays
        // valid after this call has returned. Only the first reward of a side is displayed, but
        // the request names the whole step.
        slot->SetStep(Reward::Of(rewards.front()), StateOf(*level, progress, isFree),
                      [level, isFree] { Network::SendSeasonPassReward(level->PASS_TID, level->REWARD_STEP, isFree); });
    }
}

// ---- The page ----

// The page of one pass: its banner, the button to buy it, and its levels with one free and one paid reward each.
class SeasonPassSubPopup : public Component {
    COMPONENT(SeasonPassSubPopup, txt_name, txt_desc, txt_date, txt_point_name, txt_my_point, txt_worth, obj_worth,
              obj_buy, obj_bought, obj_paid_lock, rewardSlot, img_banner, btn_rewardall, scrollView)
    ACTIONS(SeasonPassSubPopup, OnClickSeasonPassRewardAll, OnClickBuySeasonPass)

public:
    using Needs = RectTransform;

    // Shows a pass with the player's progress. `running` is its period, or null for a permanent pass. The scroll
    // position is kept unless this is another pass than before.
    void ChangePassInfo(const Shared<const tc_season_pass>& pass, const Shared<SeasonPassInfo>& running);

    void OnClickSeasonPassRewardAll();
    void OnClickBuySeasonPass();

private:
    // Makes the next ChangePassInfo treat even the same pass as new, so the list scrolls to the
    // next goal when the page is shown again.
    void OnHide() override { tc = nullptr; }
    void RefreshBanner(const Shared<SeasonPassInfo>& running);
    void RefreshBuyObj();
    void RefreshLevels(bool isNewPass);

    Ref<Text> txt_name, txt_desc, txt_date, txt_point_name, txt_my_point, txt_worth;
    Ref<Image> img_banner;
    Ref<BuyButton> obj_buy;
    Ref<Object> obj_worth, obj_bought, obj_paid_lock;
    // Shows the paid reward of the last level.
    Ref<StepRewardSlot> rewardSlot;
    Ref<Button> btn_rewardall;
    Ref<SeasonPassSlotListAdapter> scrollView;

    Shared<const tc_season_pass> tc;
};

void SeasonPassSubPopup::ChangePassInfo(const Shared<const tc_season_pass>& pass,
                                        const Shared<SeasonPassInfo>& running) {
    // Compared before tc is replaced. The three refresh methods read tc, so they have to follow
    // the assignment.
    bool isNewPass = !tc || tc->PASS_TID != pass->PASS_TID;
    tc = pass;
    RefreshBanner(running);
    RefreshBuyObj();
    RefreshLevels(isNewPass);
}

void SeasonPassSubPopup::RefreshBanner(const Shared<SeasonPassInfo>& running) {
    // The number in the path is the category, so all passes of one category share a banner.
    img_banner->sprite = LoadPicture("01_Contents/UI/SeasonPass/RES/Bundle/Textures/seasonpass_banner_", tc->CATEGORY);
    txt_name->text = tc->NAME;
    txt_desc->text = tc->DESC;
    txt_date->SetActive(running != nullptr);
    if (!running) return;
    txt_date->text = LocalizeHelper::GetText("이벤트 기간") + " : " +
                     LocalizeHelper::Format("~{0} 까지", TextPattern::Format("{0:yyyy-MM-dd}", running->end_date));
}

void SeasonPassSubPopup::RefreshBuyObj() {
    bool isBought = IsBought(tc->PASS_TID);
    auto product = TableMgr::Get<tc_shop_billing>(tc->PRODUCT_ID);
    // A pass whose product isn't in the table gets no button. The lock on the paid side depends on
    // the purchase alone and is still shown then.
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
    // The same check lights the dot on the tab, so the button and the dot agree.
    btn_rewardall->SetInteractable(PipmarkRules::CheckSeasonPass(tc->PASS_TID));

    std::vector<Level> levels;
    // Steps count from 1 and the first missing one ends the loop, so the table has to number them
    // without gaps.
    for (int step = 1; auto level = TableMgr::Get<tc_season_pass_reward>(tc->PASS_TID, step); ++step)
        levels.push_back(level);
    scrollView->SetItems(levels);
    // Scrolls to the level before the goal, so that the last one passed is in view too: goal index
    // 6 scrolls to 5. The subtraction also turns the levels.size() of a completed pass into the
    // last index, and max covers goal 0 and an empty list.
    if (isNewPass) scrollView->ScrollToItem(std::max(NextGoal(levels, progress) - 1, 0));

    auto best = levels.empty() ? std::vector<RewardInfo>() : levels.back()->PaidRewards();
    rewardSlot->SetActive(!best.empty());
    if (best.empty()) return;
    bool isClaimed = std::ranges::count(progress.rewarded_paid_reward_step, levels.back()->REWARD_STEP) > 0;
    // This slot is a preview. It tells claimed from unclaimed and gets no action, so the reward is
    // claimed at its level in the list.
    rewardSlot->SetStep(Reward::Of(best.front()), isClaimed ? StepState::Claimed : StepState::Ahead);
}

void SeasonPassSubPopup::OnClickSeasonPassRewardAll() {
    Network::SendSeasonPassRewardAll(tc->PASS_TID);
}

void SeasonPassSubPopup::OnClickBuySeasonPass() {
    // A NEED_PASS_TID of 0 means that no other pass is required. Otherwise that pass has to be
    // among the active purchases, or a message replaces the purchase.
    if (tc->NEED_PASS_TID > 0 && !IsBought(tc->NEED_PASS_TID)) {
        AppManager::I().OpenMsgBox("이전 패스를 구입해야만 구매할 수 있습니다.");
    } else {
        obj_buy->Buy();
    }
}

// ---- The screen ----

namespace {

using Pass = Shared<const tc_season_pass>;

// Null has two meanings: the pass isn't of the fixed_date type, or it is but the server's list
// doesn't contain it. PassesOf therefore tests for permanent passes separately.
Shared<SeasonPassInfo> RunningInfo(const Pass& pass) {
    if (pass->PASS_TYPE != eSeasonPassType::fixed_date) return nullptr;
    return Find(UserDataManager::I().seasonPassInfos, [&](auto& info) { return info->pass_tid == pass->PASS_TID; });
}

// Whether all free and paid rewards have been claimed.
bool IsFinished(const Pass& pass) {
    // Compares numbers, not the steps themselves: a pass with 30 levels is finished when both
    // lists of claimed steps have 30 entries. Without saved progress it is never finished.
    auto progress = FindHeld<UserSeasonPassInfo>(User(), pass->PASS_TID);
    auto levels = std::ranges::count_if(TableMgr::GetAllList<tc_season_pass_reward>(),
                                        [&](auto& level) { return level->PASS_TID == pass->PASS_TID; });
    return progress && std::ssize(progress->rewarded_free_reward_step) == levels &&
           std::ssize(progress->rewarded_paid_reward_step) == levels;
}

bool HasReward(const Pass& pass) {
    return PipmarkRules::CheckSeasonPass(pass->PASS_TID);
}

// The permanent and running passes of a main category. If the constant "sp_hide" is set, the list is empty once all of
// them are finished.
std::vector<Pass> PassesOf(int category) {
    std::vector<Pass> passes;
    for (auto& pass : TableMgr::GetAllList<tc_season_pass>()) {
        if (pass->CATEGORY == category && (pass->PASS_TYPE == eSeasonPassType::permanent || RunningInfo(pass)))
            passes.push_back(pass);
    }
    auto hide = TableMgr::Get<tc_const>("sp_hide", 0);
    // One unfinished pass keeps the whole category, including its finished passes.
    if (hide && hide->VALUE >= 1 && std::ranges::all_of(passes, IsFinished)) return {};
    // The stable sort leaves passes with equal SORT_ORDER in table order.
    std::ranges::stable_sort(passes, {}, [](auto& pass) { return pass->SORT_ORDER; });
    return passes;
}

}  // namespace

// The tab of one pass within its main category.
class SeasonPassCategory : public Toggle {
    COMPONENT(SeasonPassCategory, txt_title, objPipmark)

public:
    void SetSeasonPassCategory(const Pass& pass, bool isChosen) {
        Host().name = fmt::format("tab_pass_{}", pass->PASS_TID);
        // The tid travels as text in the toggle's argument; OnClickCategory takes it as a number.
        argument = std::to_string(pass->PASS_TID);
        txt_title->text = pass->NAME;
        objPipmark->SetActive(HasReward(pass));
        SetOn(isChosen, true);
    }

private:
    Ref<Text> txt_title;
    Ref<Object> objPipmark;
};

// The season passes. Main categories are at the top, their passes at the side, and the chosen pass beside them. The
// list of running passes is loaded whenever the popup is shown, which stays empty until then.
class SeasonPassPopup : public UIBase {
    COMPONENT(SeasonPassPopup, popup, mainCategory, obj_pipmark, categories, subPopup, getAllSeasonPassReward)
    ACTIONS(SeasonPassPopup, OnChangeMainCategory, OnClickCategory)

public:
    void OnChangeMainCategory(int category) {
        // The pass chosen before stays in mPassTid. It isn't in the new category, so ShowPasses
        // falls back to the first pass there.
        cur_main_idx = category;
        Refresh();
    }
    void OnClickCategory(int pass_tid) {
        mPassTid = pass_tid;
        Refresh();
    }

private:
    void OnShow() override;
    Task<> Initialize();
    void Refresh();
    void ShowPasses(const std::vector<Pass>& passes);

    Ref<Object> popup, getAllSeasonPassReward;
    // Indexed by the CATEGORY of passes.
    std::vector<Ref<Toggle>> mainCategory;
    // Runs parallel to mainCategory and needs at least as many entries, since Refresh reads it
    // with at(), which throws past the end.
    std::vector<Ref<Object>> obj_pipmark;
    Ref<Repeater> categories;
    Ref<SeasonPassSubPopup> subPopup;

    // Both are wishes rather than facts: Refresh and ShowPasses replace them if the category is
    // empty or the pass is gone.
    int cur_main_idx = 1, mPassTid = 0;
};

void SeasonPassPopup::OnShow() {
    UIBase::OnShow();
    cur_main_idx = 1;
    mPassTid = 0;
    // Both views stay hidden until the answer arrives, because an empty list would otherwise look
    // as if there were no passes.
    popup->SetActive(false);
    getAllSeasonPassReward->SetActive(false);
    shown.Run(Initialize());
}

Task<> SeasonPassPopup::Initialize() {
    LoadingCover cover(LoadingUIChecker::ActiveLoadingBlurUIEvent);
    auto call = co_await Network::SendGetSeasonPassInfo();
    cover.Remove();
    // Without the list there is nothing reliable to draw, so a failed call closes the popup.
    if (!call) co_return CloseUI();
    Refresh();
    // Added only after the first Refresh. Earlier, a change of the user data during the call would
    // draw the page before the list is there.
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Passes end at midnight, and the daily refresh doesn't tell which new ones begin.
    GlobalEvent::MidnightRefreshCallback.Add(shown, [] { Network::SendGetSeasonPassInfo(); });
}

void SeasonPassPopup::Refresh() {
    // Holds only categories that have passes, so an empty map means that there is nothing to show.
    std::map<int, std::vector<Pass>> spInfos;
    for (size_t i = 0; i < mainCategory.size(); ++i) {
        auto passes = PassesOf(int(i));
        mainCategory[i]->SetActive(!passes.empty());
        obj_pipmark.at(i)->SetActive(std::ranges::any_of(passes, HasReward));
        // The move empties passes, so it has to come after the two lines that read them.
        if (!passes.empty()) spInfos[int(i)] = std::move(passes);
    }
    popup->SetActive(!spInfos.empty());
    getAllSeasonPassReward->SetActive(spInfos.empty());
    if (spInfos.empty()) return;

    // The map is ordered, so the fallback is the lowest category with passes: with 0 and 2 filled,
    // a choice of 1 becomes 0.
    if (!spInfos.contains(cur_main_idx)) cur_main_idx = spInfos.begin()->first;
    mainCategory[size_t(cur_main_idx)]->SetOn(true, true);
    ShowPasses(spInfos[cur_main_idx]);
}

void SeasonPassPopup::ShowPasses(const std::vector<Pass>& passes) {
    auto found = std::ranges::find(passes, mPassTid, [](auto& pass) { return pass->PASS_TID; });
    // The list must not be empty, because front() is the fallback. Refresh ensures this by leaving
    // empty categories out of its map.
    const Pass& chosen = found != passes.end() ? *found : passes.front();
    // Stores the fallback too, so later redraws stay on this pass even if another one moves to the
    // front.
    mPassTid = chosen->PASS_TID;
    categories->Show<SeasonPassCategory>(
        passes, [&](SeasonPassCategory& tab, const Pass& pass) { tab.SetSeasonPassCategory(pass, pass == chosen); });
    subPopup->ChangePassInfo(chosen, RunningInfo(chosen));
}
