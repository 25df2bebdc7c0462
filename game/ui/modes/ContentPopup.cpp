// The content screen: a tab for each mode, and one card that shows the chosen mode.
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/StageCalls.h"
#include "game/tables/AdTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/ContentsLock.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/ui/widgets/UseItemPopup.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

using enum eContentType;
using ContentInfoExtension::GetClearedLevel;
using ContentInfoExtension::IsLimitDungeon;

// Returns void so that a handler can show the message and leave in one statement. The Korean text
// is the lookup key for the translation.
static void Toast(const std::string& text) {
    AppManager::I().OpenGlobalFlowUI(LocalizeHelper::GetText(text), 0.5f);
}

// Races for damage can be entered without a ticket and have no last level.
static bool IsRace(eContentType type) {
    return type == ZazodaExpressStage || type == ZirevBigBossStage;
}

// The limit dungeon of the hero chosen last.
static eContentType LimitDungeon() {
    int hero = ContentInfoExtension::GetLimitDungeonSelect();
    // Adds the saved choice to the first limit dungeon, so the four values must be consecutive and
    // in hero order. A choice of 2 gives the third dungeon; -1 or 7 falls back to the first.
    return eContentType(int(LimitDungeonZoffle) + (hero >= 0 && hero < 4 ? hero : 0));
}

// ---- The ladder of a mode in which one run climbs as far as it gets ----

struct Rung {
    // Carries the mode along with the level, because a cell receives only its list item and needs
    // both to find its row.
    eContentType type{};
    int level = 0;
    bool operator==(const Rung&) const = default;
};

// One level: the stats it requires, its rewards, and whether it is the player's best.
class ContentRewardSlot : public Component {
    COMPONENT(ContentRewardSlot, txt_index, txt_value, needs, slots, obj_select)

public:
    void SetInfo(const Rung& rung) {
        // value() throws if the level does not exist. ContentSlot::SetInfo adds only rungs that
        // Find has confirmed, and other callers would have to do the same.
        ModeLevel row = ModeLevel::Find(rung.type, rung.level).value();
        txt_index->text = LocalizeHelper::Format("{0}단계", rung.level);
        txt_value->text = UICommonMethod::GetResourceUnit(row.score);
        needs->SetActive(rung.type != ZazodaExpressStage);
        needs->SetInfo(row.NEED_PIERCE, row.NEED_DEFENCE);
        slots->SetItems(row.rewards);
        // Levels start at 1, so a player who has cleared nothing has no rung marked.
        obj_select->SetActive(rung.level == GetClearedLevel(rung.type));
    }

private:
    Ref<Text> txt_index, txt_value;
    Ref<NeedStats> needs;
    Ref<RewardRow> slots;
    Ref<Object> obj_select;
};
LIST_ADAPTER(ContentRewardListAdapter, Rung, ContentRewardSlot);

// ---- The card ----

// Describes a mode, shows the player's progress, and has the buttons to enter or sweep it. The player can look at all
// levels, but always enters the next one.
class ContentSlot : public Component {
    COMPONENT(ContentSlot, text_name, text_desc, img_bg, obj_best_score, text_best_score, obj_info_limit, playerSelect,
              obj_rewardInfo, text_cur_stage, obj_clear, needs, rewardSlots, listAdapter, preset, auto_try, costSlot,
              obj_sweep, obj_ads, obj_weekly, text_enter)
    ACTIONS(ContentSlot, OnClickEnter, OnClickSweep, OnClickAds, OnClickWeekRewardDemolition, OnClickPrev, OnClickNext,
            OnClickLimitDungeonPlayer, RefreshAutoTry)

public:
    void SetInfo(eContentType type);

    void OnClickEnter();
    void OnClickSweep();
    void OnClickAds();
    void OnClickWeekRewardDemolition();
    void OnClickPrev() { TurnTo(selectLevel - 1); }
    void OnClickNext() { TurnTo(selectLevel + 1); }
    void OnClickLimitDungeonPlayer(int index);
    void RefreshAutoTry(bool isOn) { ContentInfoExtension::SetAutoTry(Type(), isOn); }

private:
    void OnShow() override;
    void Refresh();
    void ShowMode();
    void ShowLevel();
    void ShowButtons();
    std::string SweepLabel() const;
    std::string EnterLabel() const;
    void TurnTo(int level);
    // Returns false after telling the player the reason.
    bool MaySweep() const;

    // Needs tcContent, as do the functions below that use it. Refresh checks the pointer first,
    // while the button handlers rely on an earlier SetInfo.
    eContentType Type() const { return tcContent->TYPE; }
    eSubTypeResource Ticket() const { return tcContent->SWEEP_COST_TYPE; }
    // Chooses between the two layouts of the card: the list of all levels, or the details of one
    // level with buttons to turn through them.
    bool HasLadder() const { return IsRace(Type()) || Type() == PuzzleStage; }
    // If all levels are cleared, this is the last one.
    int NextLevel() const { return GetClearedLevel(Type()) + ContentInfoExtension::HasNextLevel(Type()); }

    Ref<Text> text_name, text_desc, text_best_score;
    Ref<Image> img_bg;
    Ref<Object> obj_best_score, obj_info_limit;
    // In the order of the limit dungeons, because ShowMode uses the distance from the first one as
    // the index.
    std::vector<Ref<Toggle>> playerSelect;

    // Either the details of one level, or the list of all levels.
    Ref<Object> obj_rewardInfo, obj_clear;
    Ref<Text> text_cur_stage;
    Ref<NeedStats> needs;
    Ref<RewardRow> rewardSlots;
    Ref<ContentRewardListAdapter> listAdapter;

    Ref<ContentPreset> preset;
    Ref<Toggle> auto_try;
    Ref<ResourceSlot> costSlot;
    Ref<Button> obj_sweep;
    Ref<Object> obj_weekly;
    Ref<AdButton> obj_ads;
    Ref<Text> text_enter;

    // The mode on show, null until SetInfo has found a row. Nearly everything on the card is
    // derived from it.
    Shared<const tc_content> tcContent;
    // The level that the player is looking at, which only SetInfo and TurnTo change. Entering and
    // sweeping do not use it.
    int selectLevel = 1;
};

void ContentSlot::OnShow() {
    // Does not draw at once, because the mode may not be chosen yet. SetInfo does the first
    // drawing, and Refresh does nothing before that.
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void ContentSlot::SetInfo(eContentType type) {
    auto row = TableMgr::Get<tc_content>(type);
    if (!row) return;
    // Must come before the calls below: NextLevel and HasLadder read the mode from this member,
    // not from the parameter.
    tcContent = row;
    // NextLevel adds a bool to the best level: with 7 cleared it gives 8 while there is a next
    // level, and 7 when there is none.
    selectLevel = NextLevel();
    std::vector<Rung> ladder;
    // HasLadder is part of the condition, so other modes get an empty list. The loop stops at the
    // first level that Find does not know, which means that a gap in the levels would hide all
    // those after it.
    for (int level = 1; HasLadder() && ModeLevel::Find(type, level); ++level) ladder.push_back({type, level});
    listAdapter->SetActive(HasLadder());
    listAdapter->SetItems(ladder);
    // Rows count from 0 and levels from 1, so a best level of 7 is row 6. With nothing cleared the
    // result would be -1, hence the lower bound.
    listAdapter->ScrollToItem(std::max(GetClearedLevel(type) - 1, 0));
    Refresh();
}

// Also runs when user data changes. It keeps selectLevel, so the player stays at the level he has
// turned to; only SetInfo goes back to the next one.
void ContentSlot::Refresh() {
    if (!tcContent) return;
    ShowMode();
    obj_rewardInfo->SetActive(!HasLadder());
    // The rungs themselves do not change with the user data, only the mark for the best level, so
    // refilling the cells is enough.
    HasLadder() ? listAdapter->Refill() : ShowLevel();
    ShowButtons();
}

void ContentSlot::ShowMode() {
    text_name->text = tcContent->NAME;
    text_desc->text = tcContent->DESC;
    img_bg->sprite = LoadPicture("01_Contents/UI/Content/RES/Bundle/Textures/content_bg_", int(Type()));

    auto record = FindHeld<ContentInfo>(User(), Type());
    obj_best_score->SetActive(HasLadder());
    text_best_score->text = UICommonMethod::GetResourceUnit(record ? record->GetValue() : 0);

    obj_info_limit->SetActive(IsLimitDungeon(Type()));
    // The third limit dungeon is 2 after the first, which selects toggle 2. at() throws if there
    // are fewer toggles than dungeons.
    if (IsLimitDungeon(Type())) playerSelect.at(size_t(Type()) - size_t(LimitDungeonZoffle))->SetOn(true, true);
}

void ContentSlot::ShowLevel() {
    // An unknown level shows an empty ModeLevel instead of throwing, unlike in the ladder, where
    // each rung is known to exist.
    ModeLevel row = ModeLevel::Find(Type(), selectLevel).value_or(ModeLevel{});
    // Hero numbers start at 1 here and dungeon offsets at 0, hence the + 1: the first dungeon
    // gives 1 and the third gives 3. Modes without a hero of their own use zoffle.
    auto hero = IsLimitDungeon(Type()) ? ePlayerType(int(Type()) - int(LimitDungeonZoffle) + 1) : ePlayerType::zoffle;
    text_cur_stage->text = LocalizeHelper::Format("{0}단계", selectLevel);
    // Refers to the level on show, not to the next one: with a best level of 7, turning back to 5
    // shows the mark and turning on to 8 hides it.
    obj_clear->SetActive(GetClearedLevel(Type()) >= selectLevel);
    needs->SetInfo(row.NEED_PIERCE, row.NEED_DEFENCE, hero);
    rewardSlots->SetItems(row.rewards);
}

void ContentSlot::ShowButtons() {
    preset->SetInfo(Type());
    // An empty key means that the mode has no such setting, so the toggle is hidden.
    auto_try->SetActive(!ContentInfoExtension::GetAutoTryKey(Type()).empty());
    auto_try->SetOn(ContentInfoExtension::GetAutoTry(Type()), true);

    bool takesTickets = Ticket() != eSubTypeResource::none;
    costSlot->SetActive(takesTickets);
    costSlot->SetInfo(Ticket());
    // A player without tickets can watch an advertisement instead.
    bool offersAd = takesTickets && ResourceInfoExtension::GetAmount(Ticket()) == 0 &&
                    TableMgr::Get<tc_ad_reward>(tcContent->SweepAd());
    obj_ads->SetActive(offersAd);
    obj_ads->SetInteractable(obj_ads->SetOffer(tcContent->SweepAd(), IsLimitDungeon(Type()) ? int(Type()) : 0));
    // At most one of the two buttons is shown. With no tickets left and no row for the
    // advertisement, the ordinary button stays, and its tap then meets the ticket check. A mode
    // without tickets shows neither.
    obj_sweep->SetActive(takesTickets && !offersAd);
    obj_sweep->SetText(SweepLabel());
    obj_ads->SetText(SweepLabel());
    // Not disabled, so that a tap says what is missing.
    for (Object* sweep : {&obj_sweep->Host(), &obj_ads->Host()})
        sweep->Get<CanvasGroup>()->grey = GetClearedLevel(Type()) == 0;
    obj_weekly->SetActive(Type() == GameCenterStage);
    text_enter->text = EnterLabel();
}

// A sweep pays the highest level that the player has cleared, and he enters the next one.
std::string ContentSlot::SweepLabel() const {
    int level = GetClearedLevel(Type());
    return level > 0 ? LocalizeHelper::Format("{0}단계 소탕", level) : "소탕";
}

std::string ContentSlot::EnterLabel() const {
    // A race has no level to name, so the label is the plain word.
    if (IsRace(Type())) return LocalizeHelper::GetText("입장");
    // The puzzle starts a few levels below the player's best.
    int runUp = Type() == PuzzleStage ? tc_const::Value("puzzle_wave_correct") : 0;
    // With a correction of 5, a next level of 21 gives 16, while a next level of 3 would give -2
    // and is raised to 1. In other modes the correction is 0.
    return LocalizeHelper::Format("{0}단계 입장", std::max(NextLevel() - runUp, 1));
}

void ContentSlot::TurnTo(int level) {
    // Find is asked before selectLevel changes, so the prev and next buttons cannot leave the
    // levels that exist.
    if (!ModeLevel::Find(Type(), level)) return Toast("마지막 단계입니다.");
    selectLevel = level;
    // Only the details are redrawn, because the button labels depend on the best level and not on
    // the one being looked at.
    ShowLevel();
}

void ContentSlot::OnClickLimitDungeonPlayer(int index) {
    // Must be saved first, since LimitDungeon() reads the choice back to find the mode for
    // SetInfo.
    ContentInfoExtension::SetLimitDungeonSelect(index);
    SetInfo(LimitDungeon());
}

void ContentSlot::OnClickEnter() {
    if (Ticket() != eSubTypeResource::none) {
        // Only checks that there is a ticket; nothing here spends it.
        if (!IsRace(Type()) && ResourceInfoExtension::IsNotEnoughResource(Ticket(), 1)) return;
        if (!GlobalEvent::IsPossibleChangeContent()) return Toast("콘텐츠 진행중에는 불가능합니다.");
    }
    // Without this check, a player who has cleared all levels would be sent into a fight that has
    // no level. Races are exempt because they do not climb level by level.
    if (!IsRace(Type()) && !ContentInfoExtension::HasNextLevel(Type())) return Toast("업데이트를 기다려 주세요.");
    // selectLevel is not passed on, so looking through the levels has no effect on the fight.
    GlobalEvent::ChangeContent(Type(), int(Type()), true, true);
    // The card is only a component inside the popup, so it asks the popup above it to close.
    Host().CallAbove("CloseUI");
}

bool ContentSlot::MaySweep() const {
    if (GetClearedLevel(Type()) > 0) return true;
    Toast("최초 클리어시 소탕이 가능합니다.");
    return false;
}

void ContentSlot::OnClickSweep() {
    // The ticket is checked first, so the message about the first clear appears only when the
    // player has a ticket.
    if (ResourceInfoExtension::IsNotEnoughResource(Ticket(), 1) || !MaySweep()) return;
    auto* popup = AppManager::I().OpenUI<UseItemPopup>(UseItemPopup::path, false, UIRootLayer::Top);
    if (popup) popup->SetInfo(Type());
}

void ContentSlot::OnClickAds() {
    // Has no ticket check, because this button is offered exactly when the player has none.
    if (MaySweep()) obj_ads->WatchAd();
}

void ContentSlot::OnClickWeekRewardDemolition() {
    auto& progress = User().userStageInfo;
    // Playing is checked before the flag, so someone without a record from last week hears that
    // reason first.
    if (progress.weekly_gamecenter_stage == 0) return Toast("지난주 플레이 기록이 없습니다.");
    if (progress.weekly_gamecenter_reward_flag) return Toast("이미 받은 보상입니다.");
    Network::SendWeeklyRewardGameCenter();
}

// ---- The menu ----

// Opens with the first tab, unless a shortcut or the end of a fight chooses another.
class ContentPopup : public UIBase {
    COMPONENT(ContentPopup, tabs, locks, contentSlot)
    ACTIONS(ContentPopup, OnChangeCategory, Shortcut, SetLastOpenContent)

public:
    void OnChangeCategory(int index);
    // An index outside the tabs opens the first one. std::ssize is signed, so comparing it with an
    // int works as expected; SetLastOpenContent depends on this fallback.
    void Shortcut(int index) { tabs->ToggleChanged(index >= 0 && index < std::ssize(categories) ? index : 0); }
    // `type` is an eContentType.
    void SetLastOpenContent(int type);

private:
    void OnCreate() override;

    struct Category {
        eContentType type;
        eLimitContentsType lock;
    };
    // The position is the tab index, shared by the tabs, the locks and SetLastOpenContent, so a
    // new mode needs its tab and its lock at the same position. The lock is stored explicitly
    // because its number does not follow the position: contents_5 stands before contents_4. The
    // four limit dungeons share the last entry.
    static constexpr Category categories[] = {{RazizBankStage, eLimitContentsType::contents_1},
                                              {JJMedicineStage, eLimitContentsType::contents_2},
                                              {ZazodaExpressStage, eLimitContentsType::contents_3},
                                              {GameCenterStage, eLimitContentsType::contents_5},
                                              {ZirevBigBossStage, eLimitContentsType::contents_4},
                                              {SpacePoliceStage, eLimitContentsType::spacepolice},
                                              {PuzzleStage, eLimitContentsType::puzzle},
                                              {LimitDungeonZoffle, eLimitContentsType::limit_dungeon}};

    Ref<ToggleController> tabs;
    std::vector<Ref<ContentsLock>> locks;
    Ref<ContentSlot> contentSlot;
};

void ContentPopup::OnCreate() {
    // at() throws if there are fewer locks than categories, so a missing lock shows as soon as the
    // popup is created.
    for (size_t tab = 0; tab < std::size(categories); ++tab) locks.at(tab)->SetType(categories[tab].lock);
}

void ContentPopup::OnChangeCategory(int index) {
    eContentType type = categories[index >= 0 && index < std::ssize(categories) ? index : 0].type;
    // The limit entry only stands for the group; the dungeon shown is that of the hero chosen
    // last.
    contentSlot->SetInfo(IsLimitDungeon(type) ? LimitDungeon() : type);
}

void ContentPopup::SetLastOpenContent(int type) {
    // Maps each limit dungeon to the one in the list, since the others have no entry and would not
    // be found.
    auto listed = IsLimitDungeon(eContentType(type)) ? LimitDungeonZoffle : eContentType(type);
    // If the mode has no tab, find returns the end, which gives index 8 for the 8 categories, and
    // Shortcut turns that into the first tab.
    Shortcut(int(std::ranges::find(categories, listed, &Category::type) - categories));
}
