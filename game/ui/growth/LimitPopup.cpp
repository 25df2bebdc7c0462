/*
 * Shows a hero's limit stats and buys levels for them. Choosing a hero stores playerType and
 * redraws; a change in the user data redraws for the same hero. Refresh fills the hero buttons,
 * the stat lines and the purchase button, all from the user data and the tables. After a purchase,
 * the reply names the stat that rose, and the effect plays on the line whose object name carries
 * that index.
 */
#include "game/battle/stats/AttributeController.h"
#include "game/net/HeroCalls.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/growth/HeroLevelButton.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// One of a hero's limit stats, with its value now and after another level.
class LimitStatSlot : public Component {
    COMPONENT(LimitStatSlot, stat, levels, obj_max)

public:
    void SetInfo(ePlayerType hero, int index);

private:
    Ref<GainLine> stat;
    Ref<ProgressBar> levels;
    Ref<Object> obj_max;
};

// The page for limit stats. Each hero has a currency of his own. The price of a level depends on the sum of his levels,
// and the server chooses at random which of his stats rises.
class LimitPopup : public Component {
    COMPONENT(LimitPopup, heroes, limitStatSlots, btn_limit, resourceSlot)
    ACTIONS(LimitPopup, Refresh, OnClickCategory)

public:
    void Refresh();
    void OnClickCategory(int hero);

private:
    void OnShow() override;
    Network::SentCall LevelUp(ePlayerType hero);

    Ref<Repeater> heroes, limitStatSlots;
    Ref<LevelUpButton> btn_limit;
    Ref<ResourceSlotInfos> resourceSlot;

    // The hero whose lines and price are shown. It can change while a purchase is under way, which
    // LevelUp allows for.
    ePlayerType playerType{};
};

// ---- What the player has ----

static int TotalLevel(ePlayerType hero) {
    int total = 0;
    // Heroes share one list, so lines of the others count as 0.
    for (auto& line : User().limitStatInfos) total += line->type == hero ? line->level : 0;
    return total;
}

// Only covers the next level, since levels are bought one at a time.
static LevelPrice NextPrice(ePlayerType hero) {
    int total = TotalLevel(hero);
    auto cost = tc_limit_stat_levelup::Cost(total);
    // With a total of 12 and a cost in the table, the entry reaches to 13. Without a cost it stays
    // at 12 with price 0, so there is no further level to buy.
    return {tc_limit_stat_levelup::Resource(hero), {{cost ? total + 1 : total, cost.value_or(0), 0}}};
}

static std::vector<int> LinesOf(ePlayerType hero) {
    std::vector<int> lines;
    // A line exists if it has a row for level 0. Indexes must run from 0 without gaps, since the
    // first missing one ends the list.
    for (int index = 0; TableMgr::Get<tc_limit_stat>(hero, index, 0); ++index) lines.push_back(index);
    return lines;
}

// ---- A line ----

void LimitStatSlot::SetInfo(ePlayerType hero, int index) {
    auto at = [&](int level) { return TableMgr::Get<tc_limit_stat>(hero, index, level); };
    // The top level is the last one before the first gap in the rows. LinesOf has already made
    // sure of level 0, so a line without higher rows gets top 0.
    int top = 0;
    while (at(top + 1)) ++top;
    auto held = FindHeld<LimitStatInfo>(User(), hero, index);
    // Clamping keeps the lookups below on existing rows: with top 10, a stored 12 is shown as 10.
    int level = held ? std::clamp(held->level, 0, top) : 0;
    // LevelUp finds the line by this name, so both formats must stay the same.
    Host().name = fmt::format("line_{}", index);
    // At the top both lookups give the same row, and the next value is left out.
    stat->SetInfo(Gain::Of(at(level)->Stat(), at(std::min(level + 1, top))->Stat()));
    levels->SetValue(level, top, int(hero));
    obj_max->SetActive(level == top);
}

// ---- The page ----

void LimitPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    OnClickCategory(int(ePlayerType::zoffle));
}

void LimitPopup::OnClickCategory(int hero) {
    playerType = ePlayerType(hero);
    // The currency depends on the hero alone, so it is set here and not on each Refresh.
    resourceSlot->SetInfo({tc_limit_stat_levelup::Resource(playerType)});
    Refresh();
}

void LimitPopup::Refresh() {
    heroes->Show<HeroLevelButton>(AttributeController::heroes, [this](auto& button, ePlayerType hero) {
        int total = TotalLevel(hero);
        LevelPrice price = NextPrice(hero);
        // Each hero is checked against his own currency, so a button can show its dot while
        // another hero is chosen.
        bool isReady = price.Affordable(total, ResourceInfoExtension::GetAmount(price.Resource())) > 0;
        button.SetInfo(hero, fmt::format("Lv.{}", total), hero == playerType, isReady);
    });
    limitStatSlots->Show<LimitStatSlot>(LinesOf(playerType),
                                        [this](auto& slot, int index) { slot.SetInfo(playerType, index); });
    btn_limit->Offer(
        {.key = int(playerType), .price = NextPrice(playerType), .level = TotalLevel(playerType), .buy = [this](int) {
             return LevelUp(playerType);
         }});
}

Network::SentCall LimitPopup::LevelUp(ePlayerType hero) {
    auto call = Network::SendLimitStatLevelUp(hero);
    auto showLine = [this, call] {
        auto& risen = call->limitStatInfo;
        // If the player has switched heroes since the press, a line with the same index belongs to
        // another hero, and the effect would play on the wrong stat.
        if (!risen || risen->type != playerType) return;
        if (auto* line = limitStatSlots->Host().Find(fmt::format("line_{}", risen->index)))
            PlayEffect(GrowthEffect::FxChangeTitleStat, *line);
    };
    return call.Then({shown, showLine});
}
