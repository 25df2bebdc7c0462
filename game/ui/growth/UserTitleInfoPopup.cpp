/*
 * Lets the player reroll the random stats of titles, by hand or automatically, and shows the
 * chances of the tiers. Both kinds of roll pass CheckRoll and send their request through Roll,
 * whose reply also starts the effect on the changed slots. The automatic roll is a coroutine that
 * compares the stats with a goal stored on the device, which the option panel edits. The playAuto
 * flag and the scope that runs the coroutine have to change together, since Refresh takes the
 * state of the buttons from the flag. Requests still under way hold back the next roll.
 */
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiLayout.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/UserTitleSlot.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/GrowthEffect.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/PlayerSetting.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

using namespace RewardInfoExtension;

// A stat that can be selected as a goal of the automatic roll.
class ToggleStatSlot : public Component {
    COMPONENT(ToggleStatSlot, toggle, txt_stat)
    ACTIONS(ToggleStatSlot, OnToggle)

public:
    void SetInfo(eUserStatType type);
    void OnToggle(bool on);

private:
    Ref<Toggle> toggle;
    Ref<Text> txt_stat;
    eUserStatType statType{};
};

// The panel for the goal of the automatic roll: it stops at one of the selected stats, from the selected tier on. Both
// choices are stored on the device. The back key closes this panel before the screen that contains it.
class TitleStatOptionPopup : public UIBase {
    COMPONENT(TitleStatOptionPopup, txt_tier, toggles)
    ACTIONS(TitleStatOptionPopup, ChangeTier)

public:
    void ChangeTier(int by);

private:
    void OnShow() override;

    Ref<Text> txt_tier;
    Ref<Repeater> toggles;
};

// The title page. A roll gives all titles new random stats, except for the locked ones. Each lock raises the price.
class UserTitleInfoPopup : public Component {
    COMPONENT(UserTitleInfoPopup, presets, slots, btn_roll, btn_auto_roll, btn_stop, titleStatOptionPopup, stilled)
    ACTIONS(UserTitleInfoPopup, OnClickStatLock, OnClickRandStat, OnClickAutoRandStat, OnClilckStop, OnClickAutoSetting,
            OnClickTitleStatInfo)

public:
    void OnClickStatLock(int tid);
    void OnClickRandStat();
    void OnClickAutoRandStat();
    void OnClilckStop();
    void OnClickAutoSetting() { titleStatOptionPopup->SetActive(!titleStatOptionPopup->IsActive()); }
    void OnClickTitleStatInfo() { AppManager::I().OpenUITop("01_Contents/UI/Growth/RES/Bundle/TitleStatInfoPopup"); }

private:
    void OnShow() override;
    void OnHide() override;
    void Refresh();

    // During a roll, a lock or a change of preset, the current stats are unknown, and another roll might remove a good
    // one.
    bool IsWaiting() const { return presets->IsWaiting() || IsUnderWay(mRoll) || IsUnderWay(mLock); }
    // An empty value means that no such request has been sent yet, which counts as not waiting.
    static bool IsUnderWay(const std::optional<Network::SentCall>& call) { return call && !call->IsOver(); }
    Network::Sent<RandomTitleStatRes> Roll();
    void ShowSlotEffect();
    Task<> RandStat();

    Ref<PresetBar> presets;
    Ref<Repeater> slots;
    Ref<PriceButton> btn_roll, btn_auto_roll;
    Ref<Object> btn_stop;
    Ref<TitleStatOptionPopup> titleStatOptionPopup;
    // These can't be touched during the automatic roll.
    std::vector<Ref<CanvasGroup>> stilled;

    std::optional<Network::SentCall> mRoll, mLock;  // the latest ones
    // True from the player's consent until the automatic roll stops. Refresh reads it, so it has
    // to be set before Refresh is called.
    bool playAuto = false;
    // Runs RandStat. Ending it stops the coroutine at the point where it waits, so the lines after
    // its loop don't run.
    Scope mAuto;
};

LIST_ADAPTER(TitleStatListAdapter, Ability, AbilitySlot);

// Lists the stats that titles can have, one tier at a time, with the chance of the tier and the range of each stat.
class TitleStatInfoPopup : public UIBase {
    COMPONENT(TitleStatInfoPopup, text_tier, scrollView)
    ACTIONS(TitleStatInfoPopup, ChangeTier)

public:
    void ChangeTier(int by);

private:
    void OnShow() override;
    void SetInfo();

    Ref<Text> text_tier;
    Ref<TitleStatListAdapter> scrollView;
    int tier = 1;
};

// ---- What the player has ----

static int ActivePreset() {
    return User().userTitleInfo.activePresetID;
}

// A preset without a record gives an empty list, so callers can loop over the result without a
// check.
static Records<TitleStatInfo> Lines(int preset = ActivePreset()) {
    auto held = FindHeld<TitlePreset>(User(), preset);
    return held ? held->statInfos : Records<TitleStatInfo>();
}

// Null when the preset has no stat for this title, as with a title that hasn't been rolled in it.
static Shared<TitleStatInfo> LineOf(int preset, int tid) {
    for (auto& line : Lines(preset)) {
        if (line->tid == tid) return line;
    }
    return nullptr;
}

// Finds the tier that gives a title, or null if none does. ShowAll relies on the null to leave
// such titles out.
static Shared<const tc_promotion> PromotionOf(int title) {
    for (auto& row : TableMgr::GetAllList<tc_promotion>()) {
        if (row->TITLE == title) return row;
    }
    return nullptr;
}

static int LockedCount() {
    return int(std::ranges::count_if(Lines(), [](auto& line) { return line->stat_lock; }));
}

// Tells whether a roll would replace a stat that the given test accepts. Locked stats don't count,
// because a roll keeps them. The manual roll tests for a high tier, the automatic one for the
// player's goal.
static bool WouldRollAway(bool (*isMeant)(const tc_title_stat_option&)) {
    return std::ranges::any_of(Lines(), [&](auto& line) {
        auto option = TableMgr::Get<tc_title_stat_option>(line->stat_tid);
        return !line->stat_lock && option && isMeant(*option);
    });
}

// Returns false after telling the player why no roll is possible.
static bool CheckRoll() {
    int locked = LockedCount();
    // This covers two cases. With 3 titles and 3 locks there is nothing left to roll, and with no
    // titles 0 >= 0 holds as well. The number of locks then picks the message.
    if (locked >= std::ssize(User().userTitleInfo.titleInfos)) {
        Refuse(locked > 0 ? "훈장이 모두 잠겨있어 재설정이 불가능합니다." : "옵션 변경이 가능한 칭호가 없습니다.");
        return false;
    }
    return !ResourceInfoExtension::IsNotEnoughResource(tc_title_stat_option::RollResource(),
                                                       tc_title_stat_option::RollCost(locked));
}

static std::vector<Shared<const tc_title_stat_option>> OptionsOf(int tier) {
    std::vector<Shared<const tc_title_stat_option>> options;
    for (auto& row : TableMgr::GetAllList<tc_title_stat_option>()) {
        if (row->TIER == tier) options.push_back(row);
    }
    return options;
}

// ---- The goal of the automatic roll ----

static constexpr PlayerSetting targetTier{"title_stat_tier_auto", 3};

static std::string TargetKey(eUserStatType stat) {
    // Each stat has its own key made from its number, so stat 12 is stored as title_stat_auto_12.
    // Changing the numbers or the pattern would lose the stored choices.
    return fmt::format("title_stat_auto_{}", int(stat));
}

static bool IsTarget(eUserStatType stat) {
    return PlayerSetting{TargetKey(stat)}.Get() > 0;
}

static bool IsSelectStat(const tc_title_stat_option& option) {
    // The tier is a lower limit. With a goal of tier 3, a selected stat of tier 4 counts, but one
    // of tier 2 doesn't.
    return option.TIER >= targetTier.Get() && IsTarget(option.STAT_TYPE);
}

static bool HasTarget() {
    // Looks at the same rows of tier 1 from which the panel makes its toggles, so a goal found
    // here is one that the player can see and change.
    return std::ranges::any_of(OptionsOf(1), [](auto& option) { return IsTarget(option->STAT_TYPE); });
}

void ToggleStatSlot::SetInfo(eUserStatType type) {
    // OnToggle builds its key from this field, so it is set before the toggle is touched.
    statType = type;
    toggle->Host().name = fmt::format("target_{}", int(type));
    toggle->SetOn(IsTarget(type), true);
    txt_stat->text = UserInfoExtension::GetStatName(type);
}

void ToggleStatSlot::OnToggle(bool on) {
    PlayerSetting{TargetKey(statType)}.Set(on);
}

void TitleStatOptionPopup::OnShow() {
    // CloseAllUI closes screens by their paths. With the path of the surrounding screen, it closes that one as well.
    ResPath = Host().Parent()->GetAbove<UIBase>()->ResPath;
    UIBase::OnShow();
    txt_tier->text = GetTierName(targetTier.Get(), true);
    toggles->Show<ToggleStatSlot>(OptionsOf(1), [](auto& slot, auto& option) { slot.SetInfo(option->STAT_TYPE); });
}

void TitleStatOptionPopup::ChangeTier(int by) {
    // The table constant holds the lowest tier at index 0 and the highest at index 1. With limits
    // of 1 and 6, a step up from 6 stays at 6.
    int lowest = tc_const::Value("title_stat_tier", 0), highest = tc_const::Value("title_stat_tier", 1);
    targetTier.Set(std::clamp(targetTier.Get() + by, lowest, highest));
    txt_tier->text = GetTierName(targetTier.Get(), true);
}

// ---- A title ----

static std::string InTierColor(const tc_title_stat_option& option) {
    auto stat = UserInfoExtension::GetStatNameValue(option.STAT_TYPE, option.STAT_VALUE);
    // GetTierColor supplies the opening colour tag, which has to be closed here so that the colour
    // doesn't run on into later text.
    return GetTierColor(option.TIER) + stat + "</color>";
}

void UserTitleSlot::ShowAll(Repeater& slots, int preset) {
    std::vector<int> titles;
    for (auto& row : TableMgr::GetAllList<tc_title>()) {
        // SetInfo uses the promotion of a title without a check, so titles without one must not
        // get a slot.
        if (PromotionOf(row->TID)) titles.push_back(row->TID);
    }
    slots.Show<UserTitleSlot>(titles, [=](UserTitleSlot& slot, int tid) { slot.SetInfo(preset, tid); });
}

void UserTitleSlot::SetInfo(int preset, int tid) {
    Host().name = fmt::format("title_{}", tid);
    bool isOwned = FindHeld<TitleInfo>(User(), tid) != nullptr;
    obj_lock->SetActive(!isOwned);
    txt_lock->text = LocalizeHelper::Format("{0} 도달시", LocalizeHelper::GetText(PromotionOf(tid)->NAME));

    auto line = LineOf(preset, tid);
    // A title may have no stat in this preset yet. Its name then takes the style of tier 1, and an
    // owned title asks for a roll in place of the stat.
    auto option = line ? TableMgr::Get<tc_title_stat_option>(line->stat_tid) : nullptr;
    txt_name->text = GetTierName(option ? option->TIER : 1);
    txt_stat->SetActive(isOwned);
    txt_stat->text = option ? InTierColor(*option) : "옵션 변경 필요";

    // The lock button is optional. A slot without one only displays the title and is finished
    // here.
    if (!btn_lock) return;
    Button& lock = **btn_lock;
    lock.SetActive(line != nullptr);
    lock.argument = std::to_string(tid);
    lock.selected = line && line->stat_lock;
    lock.SetText(lock.selected ? "잠금 중" : "잠금");
}

// ---- The page ----

void UserTitleInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void UserTitleInfoPopup::OnHide() {
    // The coroutine ends with the page, so no rolls are paid for while it is hidden. As this skips
    // the end of RandStat, the flag is cleared here, or the page would come back with its controls
    // still disabled.
    mAuto.End();
    playAuto = false;
    if (titleStatOptionPopup) titleStatOptionPopup->SetActive(false);
}

void UserTitleInfoPopup::Refresh() {
    presets->Offer(User().userTitleInfo, Network::SendSetTitlePreset);
    UserTitleSlot::ShowAll(*slots, ActivePreset());

    int locked = LockedCount();
    for (auto& button : {btn_roll, btn_auto_roll}) {
        button->SetCost(tc_title_stat_option::RollResource(), tc_title_stat_option::RollCost(locked));
        // Uses the same limit as CheckRoll, so the buttons aren't highlighted when each title is
        // locked or there are none.
        button->selected = !playAuto && locked < std::ssize(User().userTitleInfo.titleInfos);
    }
    btn_roll->SetActive(!playAuto);
    btn_stop->SetActive(playAuto);
    for (auto& group : stilled) group->interactable = !playAuto;
}

void UserTitleInfoPopup::OnClickStatLock(int tid) {
    auto line = LineOf(ActivePreset(), tid);
    // Several titles can be locked one right after the other.
    if (!line || presets->IsWaiting() || IsUnderWay(mRoll)) return;
    auto call = Network::SendTitleStatLock(ActivePreset(), tid, line->stat_lock);
    // A double tap is over at once.
    if (!call.IsOver()) mLock = call;
}

Network::Sent<RandomTitleStatRes> UserTitleInfoPopup::Roll() {
    auto call = Network::SendRandomTitleStat(ActivePreset());
    // Keeps the request together with its effect for IsWaiting, but returns the plain request,
    // whose reply RandStat needs to tell success from failure.
    mRoll = call.Then({shown, [this] { ShowSlotEffect(); }});
    return call;
}

void UserTitleInfoPopup::ShowSlotEffect() {
    for (auto& line : Lines()) {
        // Finds the slot by the name that SetInfo gave it, so both patterns have to stay the same.
        // Locked titles keep their stat and get no effect.
        auto* slot = slots->Host().Find(fmt::format("title_{}", line->tid));
        if (slot && !line->stat_lock) PlayEffect(GrowthEffect::FxChangeTitleStat, *slot);
    }
}

void UserTitleInfoPopup::OnClickRandStat() {
    if (IsWaiting() || !CheckRoll()) return;
    // Only an unlocked stat of tier 5 or higher needs the question. Other rolls start at once.
    if (!WouldRollAway([](const tc_title_stat_option& option) { return option.TIER >= 5; })) return void(Roll());
    AskFirst("5티어 이상의 옵션이 포함되어 있습니다.<br>옵션을 재설정 하시겠습니까?", {shown, [this] { Roll(); }});
}

void UserTitleInfoPopup::OnClickAutoRandStat() {
    if (playAuto || !CheckRoll()) return;
    // Without a goal it would roll until the stones are gone.
    if (!HasTarget()) return Refuse("원하는 스탯을 선택해 주세요.");
    auto rollOn = [this] {
        // The flag comes first, because Refresh uses it to swap the roll button for the stop
        // button and to disable the other controls.
        playAuto = true;
        Refresh();
        mAuto.Run(RandStat());
    };
    AskFirst("자동으로 스탯을 재설정하시겠습니까?", {shown, rollOn});
}

// Checks the stats before each roll, also before the first, and waits for each reply. So a goal that has been reached
// is never lost.
Task<> UserTitleInfoPopup::RandStat() {
    constexpr int framesBetweenRolls = 10;
    while (true) {
        // Waits for 10 frames at least, and longer while a request is open. If a reply takes 25
        // frames, the loop goes on after those 25. This way the check below sees the stats from
        // the last reply.
        for (int frame = 0; frame < framesBetweenRolls || IsWaiting(); ++frame) co_await NextFrame();
        if (WouldRollAway(IsSelectStat)) {
            AppManager::I().OpenMsgBox("설정한 스탯 옵션을 획득하였습니다.");
            break;
        }
        // CheckRoll has already told the player the reason, such as missing stones, so the loop
        // ends without another message.
        if (!CheckRoll()) break;
        // A failed request also ends the automatic roll, so it isn't sent again and again.
        if (auto roll = co_await Roll(); !roll) break;
    }
    // Each break in the loop leads here. Stopping by the button or by hiding the page doesn't, so
    // those two methods clear the flag themselves.
    playAuto = false;
    Refresh();
}

void UserTitleInfoPopup::OnClilckStop() {
    mAuto.End();
    playAuto = false;
    Refresh();
}

// ---- The chances ----

void TitleStatInfoPopup::OnShow() {
    UIBase::OnShow();
    tier = 1;
    SetInfo();
}

void TitleStatInfoPopup::ChangeTier(int by) {
    // A tier without rows marks the end in both directions, so no separate limits are needed. The
    // tier changes only after this check and stays valid.
    if (OptionsOf(tier + by).empty()) return Refuse("마지막 등급입니다.");
    tier += by;
    SetInfo();
}

void TitleStatInfoPopup::SetInfo() {
    struct Range {
        eUserStatType stat;
        float least, most;
    };
    std::vector<Range> ranges;
    double share = 0, total = 0;
    // The total covers the rows of all tiers, while the share covers only the shown one. If its
    // rows add up to 30 of 200, the tier has a chance of 15%.
    for (auto& row : TableMgr::GetAllList<tc_title_stat_option>()) total += row->PROB;
    for (auto& row : OptionsOf(tier)) {
        share += row->PROB;
        auto range = std::ranges::find(ranges, row->STAT_TYPE, &Range::stat);
        // Several rows of a tier can have the same stat and are merged into one range: values of
        // 2, 5 and 3 become 2 ~ 5. The iterator has to be taken from insert, since adding to a
        // vector can invalidate the old one.
        if (range == ranges.end()) range = ranges.insert(range, {row->STAT_TYPE, row->STAT_VALUE, row->STAT_VALUE});
        range->least = std::min(range->least, row->STAT_VALUE);
        range->most = std::max(range->most, row->STAT_VALUE);
    }
    text_tier->text = TextPattern::Format("{0} {1}{2:0.###}%</color>", GetTierName(tier), GetTierColor(tier),
                                          total > 0 ? share / total * 100 : 0);

    std::vector<Ability> lines;
    for (auto [stat, least, most] : ranges) {
        auto values = UserInfoExtension::GetStatValue(stat, least);
        // A stat with a single value is shown without a range.
        if (most > least) values += " ~ " + UserInfoExtension::GetStatValue(stat, most);
        lines.emplace_back(UserInfoExtension::GetStatName(stat), values);
    }
    scrollView->SetItems(lines);
}
