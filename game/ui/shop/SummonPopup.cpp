#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/net/SummonCalls.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/RateUpSummonSlot.h"
#include "game/ui/shop/SummonSlot.h"
#include "game/ui/widgets/ContentsLock.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/util/Extensions.h"

// The card of one kind of summon: its best items, its chances, the player's summon level with its reward, and the
// buttons to draw. The first hero and the first butler are free and have a button of their own.
class SummonSlot : public Component {
    COMPONENT(SummonSlot, txt_title, prizes, chances, levelBar, buttons, obj_have_reward, btn_tutorial)
    ACTIONS(SummonSlot, OnClickReward, OnClickTutorialSummon, OnClickShowSummonInfoPopup)

public:
    void SetInfo(eSummonType type);
    void OnClickReward() { Network::SendRewardSummon(summonType); }
    void OnClickTutorialSummon() { Network::SendTutorialBuySummon(summonType); }
    void OnClickShowSummonInfoPopup() { ShowSummonInfo(summonType); }

private:
    void ShowChances(const std::vector<tc_summon::Tier>& tiers);

    Ref<Text> txt_title;
    Ref<RewardRow> prizes;
    Ref<Repeater> chances;
    Ref<SummonLevelBar> levelBar;
    Ref<SummonButtons> buttons;
    Ref<Object> obj_have_reward, btn_tutorial;

    eSummonType summonType{};
};

// A few items of the highest tiers, the best first.
static std::vector<Reward> BestOf(const std::vector<tc_summon::Tier>& tiers) {
    constexpr size_t most = 5;
    std::vector<Reward> best;
    for (auto tier = tiers.rbegin(); tier != tiers.rend(); ++tier) {
        for (auto& row : TableMgr::GetList<tc_randombox>(tier->box)) {
            if (best.size() == most) return best;
            best.push_back({eRewardMainType(row->REWARD_TYPE), row->REWARD_SUB_TYPE});
        }
    }
    return best;
}

// Whether the free draw is still available. The server doesn't tell, so it is offered before the first draw, and after
// that until the player owns its card.
static bool GiftWaits(const SummonInfo& progress) {
    bool isHero = progress.type == eSummonType::player;
    if (!isHero && progress.type != eSummonType::ruzaz) return false;
    if (progress.level == 1 && progress.count == 0) return true;
    auto gift = TableMgr::Get<tc_const>("tutorial_summon", int(progress.type));
    auto& user = User();
    return gift && (isHero ? !FindHeld<PlayerInfo>(user, gift->VALUE) : !FindHeld<RuzazInfo>(user, gift->VALUE));
}

void SummonSlot::SetInfo(eSummonType type) {
    summonType = type;
    SummonInfo progress = SummonProgress(type);
    txt_title->text = SummonKind::Of(type).title;
    levelBar->SetInfo(type);
    obj_have_reward->SetActive(progress.level_reward < progress.level);
    if (auto level = TableMgr::Get<tc_summon>(type, progress.level)) ShowChances(level->Tiers());

    btn_tutorial->SetActive(GiftWaits(progress));
    buttons->SetInfo(type);
}

void SummonSlot::ShowChances(const std::vector<tc_summon::Tier>& tiers) {
    prizes->SetItems(BestOf(tiers));
    chances->Show<Text>(tiers, [](Text& text, const tc_summon::Tier& tier) {
        text.text = TextPattern::Format("{0}<br>{1:0.###}%", RewardInfoExtension::GetTierName(tier.tier), tier.percent);
    });
}

// The summon screen, with a tab for each kind that the player has unlocked and the card of the chosen kind.
class SummonPopup : public UIBase {
    COMPONENT(SummonPopup, toggles, locks, resourceSlot, summonSlot, rateUpSlot, obj_rateup_player)
    ACTIONS(SummonPopup, Shortcut, ChangeCategory)

public:
    // Does nothing if the tab is locked.
    void Shortcut(int index);
    void ChangeCategory(int index);

private:
    struct Tab {
        eSummonType type;
        eLimitContentsType contents;
    };
    static constexpr Tab tabs[] = {
        {eSummonType::player, eLimitContentsType::summon},
        {eSummonType::weapon, eLimitContentsType::summon_weapon},
        {eSummonType::cherish, eLimitContentsType::summon_cherish},
        {eSummonType::zirev, eLimitContentsType::summon_zirev},
        {eSummonType::ruzaz, eLimitContentsType::summon_ruzaz},
        {eSummonType::ruzaz_equipment, eLimitContentsType::summon_ruzaz_equipment},
        {eSummonType::limit_player, eLimitContentsType::summon_limit_player},
    };

    void OnCreate() override;
    void OnShow() override;
    void Refresh();

    Ref<ToggleController> toggles;
    std::vector<Ref<ContentsLock>> locks;
    Ref<ResourceSlotInfos> resourceSlot;
    Ref<SummonSlot> summonSlot;
    Ref<RateUpSummonSlot> rateUpSlot;
    // This tab is only shown while an event features a hero.
    Ref<Object> obj_rateup_player;

    int category = 0;
};

void SummonPopup::OnCreate() {
    for (size_t i = 0; i < std::size(tabs); ++i) locks.at(i)->SetType(tabs[i].contents);
}

void SummonPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void SummonPopup::Refresh() {
    eSummonType type = tabs[category].type;
    bool isRateUp = type == eSummonType::limit_player, hasRateUp = !rateUpSlot->Events().empty();
    obj_rateup_player->SetActive(hasRateUp);
    if (isRateUp && !hasRateUp) return toggles->ToggleChanged(0);

    resourceSlot->SetInfo(SummonCurrencies(type));
    summonSlot->SetActive(!isRateUp);
    rateUpSlot->SetActive(isRateUp);
    isRateUp ? rateUpSlot->SetInfo() : summonSlot->SetInfo(type);
}

void SummonPopup::Shortcut(int index) {
    if (IsValidIndex(tabs, index) && !UILinks::IsContentsLocked(tabs[index].contents)) toggles->ToggleChanged(index);
}

void SummonPopup::ChangeCategory(int index) {
    if (!IsValidIndex(tabs, index)) return;
    category = index;
    Refresh();
}
