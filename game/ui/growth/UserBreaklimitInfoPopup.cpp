/*
 * Runs the fitness page and the popup that sums its stats. Both read the account's step and the
 * heroes' levels from the user data through the small functions in the middle, and hold no copy of
 * them; the page itself remembers only which hero is chosen. One table serves two purposes: rows
 * with a hero describe that hero's levelling on a step, and rows with the type none describe the
 * step itself. Clicks send requests, a change of state redraws, and the replies add only effects
 * and, after an advance, clear the choice.
 */
#include "engine/ui/ListAdapter.h"
#include "game/battle/stats/AttributeController.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/HeroCalls.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/growth/HeroLevelButton.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The fitness page. On each step of the account, every hero can be levelled to a maximum, and each attempt may fail.
// When all four heroes have reached it, the account can advance to the next step.
class UserBreaklimitInfoPopup : public Component {
    COMPONENT(UserBreaklimitInfoPopup, heroes, obj_empty, obj_hero, img_hero, txt_sel_player_level, gains,
              txt_levelup_prob, btn_fitness, obj_pipmark_levelup, txt_breaklimit_cur, stats_cur, obj_next,
              txt_breaklimit_next, stats_next, img_need_level, txt_need, btn_transcend, obj_pipmark_breaklimit,
              obj_breaklimit_max)
    ACTIONS(UserBreaklimitInfoPopup, Refresh, OnClickPlayer, OnClickBreakLimit, OnClickStatInfo)

public:
    void Refresh();
    void OnClickPlayer(int hero);
    void OnClickBreakLimit();
    void OnClickStatInfo() { AppManager::I().OpenUI("01_Contents/UI/Growth/RES/Bundle/UserBreakLimitStatPopup"); }

private:
    void OnShow() override;
    void SetPlayerInfos();
    void SetPlayerInfo(const tc_user_break_limit& row);
    void SetBreakLimitInfo();
    Network::SentCall TryLevel(ePlayerType hero);

    Ref<Repeater> heroes;
    // Either the chosen hero, or the request to choose one.
    Ref<Object> obj_empty, obj_hero, obj_pipmark_levelup;
    Ref<Image> img_hero;
    Ref<Text> txt_sel_player_level, txt_levelup_prob;
    Ref<GainList> gains;
    Ref<LevelUpButton> btn_fitness;
    // The current step and the next.
    Ref<Text> txt_breaklimit_cur, txt_breaklimit_next, txt_need;
    Ref<AbilityList> stats_cur, stats_next;
    Ref<ProgressBar> img_need_level;
    Ref<PriceButton> btn_transcend;
    Ref<Object> obj_next, obj_pipmark_breaklimit, obj_breaklimit_max;

    // With none, HeroRow gives null and the page shows the request to choose a hero.
    ePlayerType selPlayerType{};
};

LIST_ADAPTER(UserBreakLimitStatListAdapter, Ability, AbilitySlot);

// Lists the sum of all stats from fitness.
class UserBreakLimitStatPopup : public UIBase {
    COMPONENT(UserBreakLimitStatPopup, scrollView)

private:
    void OnShow() override;
    void Refresh();

    Ref<UserBreakLimitStatListAdapter> scrollView;
};

// ---- What the player has ----

static UserBreakLimitInfo Fitness() {
    // Returns a copy, so that missing data can be answered with a default record and callers need
    // no test for null.
    const Shared<UserBreakLimitInfo>& fitness = User().userBreakLimitInfo;
    return fitness ? *fitness : UserBreakLimitInfo{};
}

// No value if no attempt was ever made for this hero.
static std::optional<int> LevelOf(ePlayerType hero) {
    // The copy is named in the loop's head to keep it alive. Looping directly over a member of the
    // returned temporary would leave the loop with a destroyed list.
    for (auto fitness = Fitness(); auto& info : fitness.player_infos) {
        if (info->type == hero) return info->lv;
    }
    return std::nullopt;
}

static Shared<const tc_user_break_limit> HeroRow(ePlayerType hero) {
    // The type none is a real key in this table, that of the step rows. Without this test, having
    // no hero chosen would find a step and draw it as a hero.
    if (hero == ePlayerType::none) return nullptr;
    return TableMgr::Get<tc_user_break_limit>(Fitness().user_break_limit, hero);
}

// Pass 0 for the current step and 1 for the next. Null for 1 is how the page knows that the
// account is on the last step.
static Shared<const tc_user_break_limit> StepRow(int stepsAhead) {
    return TableMgr::Get<tc_user_break_limit>(Fitness().user_break_limit + stepsAhead, ePlayerType::none);
}

// False on the last step, and also if any hero lacks a row for the current step. A hero without an
// attempt counts as level 0.
static bool IsPossibleBreakLimit() {
    return StepRow(1) && std::ranges::all_of(AttributeController::heroes, [](ePlayerType hero) {
               auto row = HeroRow(hero);
               return row && LevelOf(hero).value_or(0) >= row->MAX_LV;
           });
}

// Gives one line with a text in place of an empty list.
static std::vector<Ability> LinesOrNone(const StatGains& gains) {
    return gains.empty() ? std::vector{Ability(LocalizeHelper::GetText("없음"))} : AbilitiesOf(gains);
}

// ---- Drawing ----

void UserBreaklimitInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Each showing starts without a chosen hero, so this must come before Refresh.
    selPlayerType = ePlayerType::none;
    Refresh();
}

void UserBreaklimitInfoPopup::Refresh() {
    SetPlayerInfos();
    auto chosen = HeroRow(selPlayerType);
    obj_empty->SetActive(!chosen);
    obj_hero->SetActive(chosen != nullptr);
    if (chosen) SetPlayerInfo(*chosen);
    SetBreakLimitInfo();
}

void UserBreaklimitInfoPopup::SetPlayerInfos() {
    // Summed up while the buttons are drawn, for the bar below. With levels 10, 5, 0 and 10 and a
    // maximum of 10 for each hero, it shows 25 of 40. Heroes without a row are hidden and add to
    // neither sum.
    int levels = 0, tops = 0;
    heroes->Show<HeroLevelButton>(AttributeController::heroes, [&](auto& button, ePlayerType hero) {
        auto row = HeroRow(hero);
        button.SetActive(row != nullptr);
        if (!row) return;
        int level = LevelOf(hero).value_or(0);
        bool isReady = row->Price().Affordable(level, ResourceInfoExtension::GetAmount(row->COST_TYPE)) > 0;
        button.SetInfo(hero, level >= row->MAX_LV ? "Lv.MAX" : fmt::format("Lv.{}", level), hero == selPlayerType,
                       isReady);
        levels += level;
        tops += row->MAX_LV;
    });
    img_need_level->SetValue(levels, tops);
}

void UserBreaklimitInfoPopup::SetPlayerInfo(const tc_user_break_limit& row) {
    ePlayerType hero = row.PLAYER_TYPE;
    int level = LevelOf(hero).value_or(0);
    bool isMax = level >= row.MAX_LV;
    // The button's function holds this hero and not the current choice, so a later choice cannot
    // change who is levelled by it.
    btn_fitness->Offer(
        {.key = int(hero), .price = row.Price(), .level = level, .buy = [this, hero](int) { return TryLevel(hero); }});
    obj_pipmark_levelup->SetActive(btn_fitness->IsAffordable());

    auto name = UserInfoExtension::GetPlayerName(hero);
    img_hero->sprite = LoadIcon("icon_player_", int(hero) * 1000);
    txt_sel_player_level->text = isMax ? LocalizeHelper::Format("{0} 헬스 Lv.MAX", name)
                                       : LocalizeHelper::Format("{0} 헬스 Lv.{1} / {2}", name, level, row.MAX_LV);
    // The chance is stored in hundredths of a percent: 7550 becomes 75.5, and the pattern drops
    // zeros at the end, so 10000 reads as 100.
    auto chance = TextPattern::Format("{0:0.##}", row.Chance(level) / 100.0);
    txt_levelup_prob->text = isMax ? "최대 레벨입니다." : LocalizeHelper::Format("레벨업 성공 확률 {0}%", chance);

    // At the maximum, next is taken at the same level, so both sides of each line are equal. The
    // loop below pairs the two lists by position, so Stats must give the same stats in the same
    // order for both levels.
    StatGains now = row.Stats(row.BREAK_LIMIT, level), next = row.Stats(row.BREAK_LIMIT, isMax ? level : level + 1);
    std::vector<Gain> lines;
    for (size_t i = 0; i < now.size(); ++i) lines.push_back(Gain::Of(now[i], next[i]));
    gains->SetItems(lines);
}

void UserBreaklimitInfoPopup::SetBreakLimitInfo() {
    auto show = [](const tc_user_break_limit& step, Text& title, AbilityList& stats) {
        title.text = step.DESC;
        // Level 0, because a step row has no hero whose level could count.
        stats.SetItems(LinesOrNone(step.Stats(step.BREAK_LIMIT, 0)));
    };
    auto next = StepRow(1);
    if (auto current = StepRow(0)) show(*current, *txt_breaklimit_cur, *stats_cur);
    obj_next->SetActive(next != nullptr);
    obj_breaklimit_max->SetActive(!next);
    // Exactly one of three is shown: the button when all heroes are ready, the text of what is
    // needed when they are not, or the sign for the last step.
    btn_transcend->SetActive(IsPossibleBreakLimit());
    txt_need->SetActive(next && !IsPossibleBreakLimit());
    // From here on next is read. On the last step the button is already hidden, so its price may
    // stay as it was.
    if (!next) return;
    show(*next, *txt_breaklimit_next, *stats_next);
    btn_transcend->SetCost(next->COST_TYPE, next->INIT_COST);
    obj_pipmark_breaklimit->SetActive(btn_transcend->IsAffordable());
}

// ---- What the player does ----

void UserBreaklimitInfoPopup::OnClickPlayer(int hero) {
    selPlayerType = ePlayerType(hero);
    Refresh();
}

Network::SentCall UserBreaklimitInfoPopup::TryLevel(ePlayerType hero) {
    // The call is made first so that the callback can hold it and read from it whether the attempt
    // succeeded. Success and failure each have their own effect and sound.
    auto call = Network::SendUserBreakLimitLevelUp(hero);
    auto showLuck = [this, call, hero] {
        // The effect plays on the picture of the chosen hero, so it is left out if the player has
        // moved to another one.
        if (hero != selPlayerType) return;
        PlayEffect(call->success ? GrowthEffect::FxEnchantSuccess : GrowthEffect::FxEnchantFailed, img_hero->Host(),
                   call->success ? SOUND::level_up : SOUND::enchant_failed, 1.5f);
    };
    return call.Then({shown, showLuck});
}

void UserBreaklimitInfoPopup::OnClickBreakLimit() {
    if (!IsPossibleBreakLimit()) return Refuse("쿠뮬라 레벨이 부족합니다.");
    // Read without a test for null, because IsPossibleBreakLimit is true only if this row exists.
    auto next = StepRow(1);
    if (ResourceInfoExtension::IsNotEnoughResource(next->COST_TYPE, next->INIT_COST)) return;
    auto celebrate = [this, asked = selPlayerType] {
        // If the player has chosen another hero while waiting, that choice is kept and the effect
        // is left out. Otherwise the page returns to the request to choose.
        if (asked != selPlayerType) return;
        OnClickPlayer(int(ePlayerType::none));
        PlayEffect(GrowthEffect::FxPlayerBreakLimit, txt_breaklimit_cur->Host());
    };
    Network::SendUserBreakLimit().Then({shown, celebrate});
}

// ---- The sum of the stats ----

void UserBreakLimitStatPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void UserBreakLimitStatPopup::Refresh() {
    StatGains sums;
    for (auto& row : TableMgr::GetAllList<tc_user_break_limit>()) {
        auto level = LevelOf(row->PLAYER_TYPE);
        // Step rows have no level and must still pass, while heroes without any attempt are left
        // out. A hero recorded at level 0 does take part, so no value and 0 must be kept apart
        // here.
        if (!level && row->PLAYER_TYPE != ePlayerType::none) continue;
        // Every row of the table is asked, and Stats gets the account's current step. The drawing
        // code above passes the row's own step instead.
        for (auto gain : row->Stats(Fitness().user_break_limit, level.value_or(0))) AddGain(sums, gain);
    }
    scrollView->SetItems(LinesOrNone(sums));
}
