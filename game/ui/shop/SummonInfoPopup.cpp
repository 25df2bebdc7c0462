/*
 * Shows the draw chances of one summon level at a time, together with that level's reward.
 * ShowSummonInfo opens the popup and calls SetInfo, which stores the kind and picks a level;
 * SetProbInfo then lists the tiers, each of which fills its own items, and ends with ShowReward.
 * Turning the page goes through SetProbInfo again, while a change of the player's state redraws
 * only the reward.
 */
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/SummonCalls.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/SummonSlot.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/RewardInfoExtension.h"

// An item that can be drawn, with its chance within its tier.
class SummonProbInfoSlot : public Component {
    COMPONENT(SummonProbInfoSlot, rewardSlot, txt_tier_prob)

public:
    void SetInfo(const tc_randombox& row, int64_t totalProb) {
        OwnedItem item{{eRewardMainType(row.REWARD_TYPE), row.REWARD_SUB_TYPE}};
        ItemLook look = item.Look();
        // The box row decides the mark of a new item, whatever Look() has set.
        look.isNew = row.NEW > 0;
        rewardSlot->SetInfo(item, look);
        // PROB is a weight, not a percentage: 25 of a total of 2000 gives 100 * 25 / 2000, shown
        // as 1.25%. A total of 0 shows 0% instead of dividing by zero.
        txt_tier_prob->text = TextPattern::Format("{0:0.##}%", totalProb ? 100. * row.PROB / double(totalProb) : 0.);
    }

private:
    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_tier_prob;
};

// A tier with its chance and all its items.
class SummonProbSlot : public Component {
    COMPONENT(SummonProbSlot, txt_total_prob, things, obj_ruzaz_stone, txt_ruzaz_stone)

public:
    void SetInfo(const tc_summon::Tier& tier);
    // Shows the stones that come with each butler of this tier, or hides them for null.
    void ShowBonus(const tc_const* stones);

private:
    Ref<Text> txt_total_prob, txt_ruzaz_stone;
    Ref<Repeater> things;
    Ref<Object> obj_ruzaz_stone;
};

LIST_ADAPTER(SummonProbListAdapter, tc_summon::Tier, SummonProbSlot);

void SummonProbSlot::SetInfo(const tc_summon::Tier& tier) {
    txt_total_prob->text =
        LocalizeHelper::Format("{0} 등급 등장 확률 {1}%", RewardInfoExtension::GetTierName(tier.tier),
                               TextPattern::Format("{0:0.###}", tier.percent));
    auto rows = TableMgr::GetList<tc_randombox>(tier.box);
    // The weights have to be summed before any item is filled, as each item's chance is its share
    // of this total.
    int64_t totalProb = 0;
    for (auto& row : rows) totalProb += row->PROB;
    things->Show<SummonProbInfoSlot>(rows, [&](auto& slot, auto& row) { slot.SetInfo(*row, totalProb); });
}

void SummonProbSlot::ShowBonus(const tc_const* stones) {
    obj_ruzaz_stone->SetActive(stones != nullptr);
    if (stones) txt_ruzaz_stone->text = UICommonMethod::GetResourceUnit(BigInteger(stones->VALUE));
}

// The chances at each level of a kind of summon, and the rewards for reaching the levels, which are claimed in order.
class SummonInfoPopup : public UIBase {
    COMPONENT(SummonInfoPopup, txt_title, txt_lv, txt_item_name, mRewardScroller, rewardSlot, obj_bonus_info_text,
              obj_zirev_info, obj_reward, obj_receive, obj_pipmark, obj_current, btn_claim)
    ACTIONS(SummonInfoPopup, OnClickPrev, OnClickNext, OnClickReward)

public:
    // Begins with the first level whose reward can be claimed or, if there is none, with the player's level.
    void SetInfo(eSummonType type, int rateUpTid);
    void OnClickPrev() { TurnTo(lv - 1); }
    void OnClickNext() { TurnTo(lv + 1); }
    void OnClickReward();

private:
    void OnCreate() override;
    void OnShow() override;
    void TurnTo(int level);
    void SetProbInfo();
    void ShowReward();

    Ref<Text> txt_title, txt_lv, txt_item_name;
    Ref<SummonProbListAdapter> mRewardScroller;
    Ref<RewardSlot> rewardSlot;
    Ref<Object> obj_bonus_info_text, obj_zirev_info, obj_reward, obj_receive, obj_pipmark, obj_current;
    Ref<Button> btn_claim;

    eSummonType summonType{};
    // Stays 0 for every kind but limit_player.
    int mRateUpTid = 0;
    // The level on display, which can lie below or above the player's own.
    int lv = 1;
};

void ShowSummonInfo(eSummonType type, int rateUpTid) {
    auto* popup = AppManager::I().OpenUI<SummonInfoPopup>("01_Contents/UI/Summon/RES/Bundle/SummonInfoPopup");
    if (popup) popup->SetInfo(type, rateUpTid);
}

// Looks from the level after the last claimed one up to the one below the player's, skipping
// levels without a reward. With level_reward 2 and level 5 it tries 3 and 4, then falls back to 5.
// The loop can leave out the player's level because the fallback returns it anyway.
static int FirstUnclaimedLevel(eSummonType type) {
    SummonInfo progress = SummonProgress(type);
    for (int level = progress.level_reward + 1; level < progress.level; ++level) {
        auto row = TableMgr::Get<tc_summon>(type, level);
        if (row && !row->Rewards().empty()) return level;
    }
    return progress.level;
}

void SummonInfoPopup::OnCreate() {
    // Reads summonType when a slot is filled, so SetInfo must store the kind before it sets the
    // items. ShowBonus uses the pointer only during the call and doesn't keep it.
    mRewardScroller->onFill = [this](SummonProbSlot& slot, const tc_summon::Tier& tier, int) {
        bool hasBonus = summonType == eSummonType::ruzaz;
        slot.ShowBonus(hasBonus ? TableMgr::Get<tc_const>("ruzaz_summon_bonus", tier.tier).get() : nullptr);
    };
}

void SummonInfoPopup::OnShow() {
    UIBase::OnShow();
    // The tiers aren't rebuilt here, because SetProbInfo would scroll the list back to the top at
    // each change of state.
    UserState::Changed.Add(shown, [this] { ShowReward(); });
}

void SummonInfoPopup::SetInfo(eSummonType type, int rateUpTid) {
    summonType = type;
    mRateUpTid = type == eSummonType::limit_player ? rateUpTid : 0;
    lv = FirstUnclaimedLevel(type);
    txt_title->text = LocalizeHelper::Format("{0} 뽑기 확률", LocalizeHelper::GetText(SummonKind::Of(type).noun));
    obj_bonus_info_text->SetActive(type == eSummonType::ruzaz);
    obj_zirev_info->SetActive(type == eSummonType::zirev);
    SetProbInfo();
}

void SummonInfoPopup::TurnTo(int level) {
    // The table sets the upper end, so players can look at levels they haven't reached. A refused
    // turn leaves lv and the page as they were.
    if (level < 1 || !TableMgr::Get<tc_summon>(summonType, level)) return Refuse("마지막 뽑기 레벨입니다.");
    lv = level;
    SetProbInfo();
}

void SummonInfoPopup::SetProbInfo() {
    auto level = TableMgr::Get<tc_summon>(summonType, lv);
    if (!level) return;
    // If mRateUpTid is set but has no row, a limit_player summon loses tiers 6 and 7. If it is 0,
    // only tier 7 goes and tier 6 stays.
    auto event = TableMgr::Get<tc_rate_up_summon>(mRateUpTid);
    auto tiers = level->Tiers(event.get());
    // In a rate-up summon, the event decides the items of the highest tiers. Without an event these tiers are left out.
    if (summonType == eSummonType::limit_player && !event)
        std::erase_if(tiers, [this](auto& tier) { return tier.tier == 7 || (tier.tier == 6 && mRateUpTid != 0); });
    txt_lv->text = fmt::format("Lv.{}", lv);
    mRewardScroller->SetItems(std::move(tiers));
    mRewardScroller->ScrollToItem(0);
    ShowReward();
}

void SummonInfoPopup::ShowReward() {
    auto level = TableMgr::Get<tc_summon>(summonType, lv);
    if (!level) return;
    auto rewards = RewardsToShow(level->Rewards());
    obj_reward->SetActive(!rewards.empty());
    txt_item_name->text = rewards.empty() ? LocalizeHelper::GetText("없음") : rewards[0].Name();
    if (!rewards.empty()) rewardSlot->SetInfo(rewards[0]);

    SummonInfo progress = SummonProgress(summonType);
    // With level_reward 3 and level 5, level 3 is claimed, 4 and 5 wait, and 6 is neither. Level 5
    // is marked as waiting although 4 has to be claimed first; OnClickReward checks that order.
    bool isClaimed = progress.level_reward >= lv, waits = !isClaimed && progress.level >= lv;
    obj_current->SetActive(lv == progress.level);
    obj_receive->SetActive(isClaimed);
    obj_pipmark->SetActive(waits);
    btn_claim->selected = waits;
}

// The request names only the kind of summon, not a level, so it is sent only if the level on
// display is the next to claim. With level_reward 3 and level 5, level 4 passes, while 6 is not
// reached, 3 is already claimed and 5 has to wait for 4.
void SummonInfoPopup::OnClickReward() {
    SummonInfo progress = SummonProgress(summonType);
    int next = progress.level_reward + 1;
    if (progress.level < lv) return Refuse("뽑기 레벨이 부족합니다.");
    if (lv < next) return Refuse("이미 받은 보상입니다.");
    if (lv > next) return Refuse("이전 보상을 먼저 받아주세요.");
    Network::SendRewardSummon(progress.type);
}
