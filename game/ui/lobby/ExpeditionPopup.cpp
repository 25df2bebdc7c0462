/*
 * Draws the expeditions from the tables and the held records, and sends the player's requests. The
 * only state of its own is the group of areas, the selected area and the butlers chosen for it,
 * who stay local until the start is sent. Every change of the user state runs Refresh, which first
 * drops choices that no longer hold and then redraws everything; the time event redraws only what
 * depends on the clock. The click handlers check the same conditions as the drawing and refuse
 * with a reason before they send anything.
 */
#include "engine/ui/Button.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

// ---- The player's expeditions ----

static bool IsOpen(const tc_expedition& area) {
    return area.IsOpen(User().userStageInfo.clear_stage_id);
}

// The expedition in this area, or null.
static Shared<ExpeditionInfo> RunningIn(const tc_expedition& area) {
    // A record can outlive its expedition, so holding one isn't enough and `start` decides. The
    // restart of all areas relies on such old records for the last team.
    auto info = FindHeld<ExpeditionInfo>(User(), area.TID);
    return info && info->start ? info : nullptr;
}

// Seconds since the expedition in this area began; 0 if there is none.
static int64_t ElapsedIn(const tc_expedition& area) {
    auto info = RunningIn(area);
    return info ? std::max<int64_t>(TimeManager::I().GetUnixServerTime() - info->start_date, 0) : 0;
}

static bool IsFull(const tc_expedition& area) {
    // The limit is in minutes and the elapsed time in seconds: 480 minutes are full at 28800
    // seconds. RunningIn is asked first, because an area without an expedition also reports an
    // elapsed time, namely 0.
    return RunningIn(area) && ElapsedIn(area) >= area.MAX_REWARD_TIME * int64_t(60);
}

static bool HasEarnedNothing(const tc_expedition& area) {
    // Without the test for RunningIn, every idle area would count here, as its elapsed time of 0
    // is below one period.
    return RunningIn(area) && ElapsedIn(area) < tc_expedition::periodMinutes * 60;
}

static bool AnyArea(auto fits) {
    // The conversion to bool lets functions that return a pointer, such as RunningIn, serve as a
    // test as well as those that return bool.
    return Exists(TableMgr::GetAllList<tc_expedition>(), [&](auto& area) { return bool(fits(*area)); });
}

static bool IsAway(int butler) {
    // Only started expeditions keep a butler busy. The team in the record of a finished one is
    // free again.
    return Exists(User().expeditionInfos,
                  [&](auto& info) { return info->start && std::ranges::count(info->ruzazInfos, butler) > 0; });
}

static bool IsFree(int butler) {
    return FindHeld<RuzazInfo>(User(), butler) && !IsAway(butler);
}

static std::string LockText(const tc_expedition& area) {
    auto stage = TableMgr::Get<tc_stage>(area.UNLOCK);
    return stage ? LocalizeHelper::Format("{0}-{1}스테이지 도달시 도전 가능", stage->CHAPTER_ID, stage->STAGE_ID) : "";
}

static std::string DurationText(int64_t minutes) {
    // Minutes are left out when they are 0: 90 gives 1 hour and 30 minutes, 120 gives just 2
    // hours, and 45 gives 0 hours and 45 minutes.
    auto text = LocalizeHelper::Format("{0}시간", minutes / 60);
    return minutes % 60 > 0 ? text + " " + LocalizeHelper::Format("{0}분", minutes % 60) : text;
}

static SpritePtr PictureOf(const tc_expedition& area) {
    return LoadPicture("01_Contents/UI/Expedition/RES/Bundle/expedition_area_", area.TID);
}

// ---- Cells ----

// The card of an area, with the butlers who are there or have been chosen for it.
class ExpeditionAreaSlot : public Component {
    COMPONENT(ExpeditionAreaSlot, img_area, txt_name, txt_member, txt_lock, obj_ruzaz, obj_expedition, obj_lock,
              obj_pipmark)

public:
    void SetInfo(const tc_expedition& area, bool select, std::vector<int> members) {
        Host().name = fmt::format("tab_area_{}", area.TID);
        auto& button = *Host().Get<Button>();
        button.argument = std::to_string(area.TID);
        button.selected = select;
        img_area->sprite = PictureOf(area);
        txt_name->text = area.NAME;
        // Must come before the list is padded with free places below, or one butler in an area for
        // three would read (3/3).
        txt_member->text = fmt::format("({}/{})", members.size(), area.MEMBER);
        obj_lock->SetActive(!IsOpen(area));
        txt_lock->text = LockText(area);
        obj_expedition->SetActive(RunningIn(area) != nullptr);
        obj_pipmark->SetActive(IsFull(area));
        // An id of 0 means a free place.
        members.resize(size_t(std::max(area.MEMBER, 0)));
        obj_ruzaz->Show<Image>(members,
                               [](Image& icon, int tid) { icon.sprite = LoadIcon("ruzaz/icon_ruzaz_c_", tid); });
    }

private:
    Ref<Image> img_area;
    Ref<Text> txt_name, txt_member, txt_lock;
    Ref<Repeater> obj_ruzaz;
    Ref<Object> obj_expedition, obj_lock, obj_pipmark;
};

// ---- The screen ----

// Sends butlers to areas where they collect rewards over time. It shows the areas of one group, details of the selected
// area, and all butlers to choose from.
class ExpeditionPopup : public UIBase {
    COMPONENT(ExpeditionPopup, areaSlots, scrollView, img_area, txt_name, txt_bonus_rate, txt_reward_time,
              txt_expedition_time, ruzazSlots, rewardSlots, img_reward_time, btn_start, btn_start_short, obj_reward,
              obj_rewardAll, obj_pipmark_reward, obj_pipmark_start)
    ACTIONS(ExpeditionPopup, OnChangeCategory, SelectArea, Choose, OnClickStartExpedition, OnClickRewardExpedition,
            OnClickRewardAllExpedition, OnClickAutoStartAllExpedition, OnClickReStartAllExpedition)

public:
    // Shows a group of areas, and selects its first.
    void OnChangeCategory(int group);
    void SelectArea(int tid);
    // Chooses a butler for the selected area, or removes him again.
    void Choose(int butler);

    void OnClickStartExpedition();
    void OnClickRewardExpedition();
    void OnClickRewardAllExpedition();
    void OnClickAutoStartAllExpedition();
    void OnClickReStartAllExpedition();

private:
    void OnShow() override;
    void Refresh();
    void ShowArea();
    void ShowRewards();
    void ShowButlers();
    // Updates the parts that change with time.
    void ShowTimes();
    // The butlers in an area or, without an expedition, those chosen for it.
    std::vector<int> MembersOf(const tc_expedition& area) const;

    Ref<Repeater> areaSlots, ruzazSlots, rewardSlots;
    Ref<ThingGrid> scrollView;
    Ref<Image> img_area;
    Ref<Text> txt_name, txt_bonus_rate, txt_reward_time, txt_expedition_time;
    Ref<ProgressBar> img_reward_time;
    // These buttons do the same and only one is shown. So the guide arrow can point to one when the team is full, and
    // to the other when butlers are missing.
    Ref<Object> btn_start, btn_start_short;
    Ref<Object> obj_reward, obj_rewardAll, obj_pipmark_reward;
    std::vector<Ref<Object>> obj_pipmark_start;

    // The areas of the shown group, in table order.
    std::vector<Shared<const tc_expedition>> expeditionList;
    // The selected area; null only if the table has none.
    Shared<const tc_expedition> tc;
    // Butlers chosen for the selected area but not sent yet. After Refresh it holds only free
    // butlers, and none if that area has an expedition.
    std::vector<int> expeditionMember;
};

void ExpeditionPopup::OnShow() {
    UIBase::OnShow();
    // Selects an area before the events are added, so their handlers find one to draw.
    OnChangeCategory(1);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    TimeManager::RefreshTimeEvent.Add(shown, [this](DateTime) { ShowTimes(); });
}

void ExpeditionPopup::OnChangeCategory(int group) {
    expeditionList.clear();
    for (auto& area : TableMgr::GetAllList<tc_expedition>()) {
        if (area->TYPE == group) expeditionList.push_back(area);
    }
    // The first area is selected even if it is locked. Choose and the start therefore check IsOpen
    // themselves and don't rely on SelectArea.
    if (!expeditionList.empty()) tc = expeditionList.front();
    expeditionMember.clear();
    Refresh();
}

void ExpeditionPopup::SelectArea(int tid) {
    auto area = TableMgr::Get<tc_expedition>(tid);
    if (!IsOpen(*area)) return Refuse(LockText(*area));
    // Selecting another area drops the choice, as it was made for the old one. A second click on
    // the same area keeps it.
    if (std::exchange(tc, area) != area) expeditionMember.clear();
    Refresh();
}

std::vector<int> ExpeditionPopup::MembersOf(const tc_expedition& area) const {
    // A running expedition goes before the local choice, and that choice counts for the selected
    // area alone. Other idle areas show no butlers.
    if (auto info = RunningIn(area)) return info->ruzazInfos;
    return area.TID == tc->TID ? expeditionMember : std::vector<int>();
}

// ---- Drawing ----

void ExpeditionPopup::Refresh() {
    if (!tc) return;
    // Comes first, since the methods below draw from this list. Once the selected area is running,
    // the whole choice goes; otherwise only butlers who have left for another area or are no
    // longer held.
    std::erase_if(expeditionMember, [&](int butler) { return RunningIn(*tc) || !IsFree(butler); });
    ShowArea();
    ShowRewards();
    ShowButlers();
    ShowTimes();
    bool isAnyRunning = AnyArea(RunningIn);
    obj_rewardAll->SetActive(isAnyRunning);
    // The start badges call for action only while no area at all is running.
    for (auto& badge : obj_pipmark_start) badge->SetActive(!isAnyRunning);
}

void ExpeditionPopup::ShowArea() {
    auto members = MembersOf(*tc);
    img_area->sprite = PictureOf(*tc);
    txt_name->text = tc->NAME;
    txt_bonus_rate->text = LocalizeHelper::Format("집사 보너스 : {0}%", tc->Bonus(members));
    ruzazSlots->Show<RewardSlot>(tc->RUZAZ_BONUS, [&](RewardSlot& slot, int butler) {
        OwnedItem item{{eRewardMainType::ruzaz, butler}};
        ItemLook look = item.Look();
        look.isWorn = std::ranges::count(members, butler) > 0;
        slot.SetInfo(item, look);
    });

    // Exactly one of the three buttons shows: the reward while running, else one of the two
    // starts. Two butlers chosen for an area of three give the short one.
    bool isRunning = RunningIn(*tc) != nullptr, isTeamFull = std::ssize(members) >= tc->MEMBER;
    obj_reward->SetActive(isRunning);
    btn_start->SetActive(!isRunning && isTeamFull);
    btn_start_short->SetActive(!isRunning && !isTeamFull);
}

void ExpeditionPopup::ShowRewards() {
    txt_reward_time->text = LocalizeHelper::Format("{0}분 당 획득 보상", tc_expedition::periodMinutes);
    std::vector<std::pair<Reward, bool>> rewards;
    auto add = [&](const std::vector<RewardInfo>& infos, bool isByChance) {
        for (auto& info : infos) {
            // An entry with main type 0 holds no reward and gets no slot.
            if (info.main_type != 0) rewards.emplace_back(Reward::Of(info), isByChance);
        }
    };
    add(tc->Rewards(), false);
    add(tc->IntervalRewards(), true);
    rewardSlots->Show<RewardSlot>(rewards, [](RewardSlot& slot, auto& entry) {
        auto& [reward, isByChance] = entry;
        // A reward by chance shows a note in place of its amount, so that the number isn't taken
        // for a promise.
        OwnedItem item{.reward = reward, .showsAmount = !isByChance};
        ItemLook look = item.Look();
        if (isByChance) look.countText = LocalizeHelper::GetText("확률 획득");
        slot.SetInfo(item, look);
    });
}

void ExpeditionPopup::ShowButlers() {
    std::vector<Thing> butlers;
    for (auto& row : TableMgr::GetAllList<tc_ruzaz>()) {
        OwnedItem item{Reward::Of(*row)};
        ItemLook look = item.Look();
        // Free butlers are drawn as owned. One who is away thus looks unavailable but carries no
        // lock, which is kept for butlers the player doesn't have.
        look.isOwned = IsFree(row->TID);
        look.isLocked = !FindHeld<RuzazInfo>(User(), row->TID);
        look.isChosen = look.isWorn = std::ranges::count(expeditionMember, row->TID) > 0;
        if (IsAway(row->TID)) look.countText = LocalizeHelper::GetText("탐험중");
        // The bonus this butler would bring alone to the selected area; at 0 there is no label.
        if (int bonus = tc->Bonus({row->TID})) look.label = fmt::format("+{}%", bonus);
        butlers.push_back({item, look, fmt::format("butler_{}", row->TID), row->TID});
    }
    scrollView->Show(std::move(butlers));
}

void ExpeditionPopup::ShowTimes() {
    if (!tc) return;
    // The cards are redrawn on each time event too, because the badge on a card appears when its
    // area becomes full, without any change of the user state.
    areaSlots->Show<ExpeditionAreaSlot>(
        expeditionList, [&](auto& card, auto& area) { card.SetInfo(*area, area == tc, MembersOf(*area)); });
    obj_pipmark_reward->SetActive(AnyArea(IsFull));

    // Capped for the bar and the text: after 500 minutes in an area with a limit of 480, both stop
    // at 8 hours of 8. IsFull below works on the uncapped time.
    int64_t limit = tc->MAX_REWARD_TIME * int64_t(60), elapsed = std::min(ElapsedIn(*tc), limit);
    img_reward_time->SetValue(elapsed, limit, tc->TID);
    auto text = DurationText(tc->MAX_REWARD_TIME);
    if (RunningIn(*tc)) text = DurationText(elapsed / 60) + "/" + text;
    txt_expedition_time->text = IsFull(*tc) ? "<color=green>" + text + "[MAX]</color>" : text;
}

// ---- One area ----

void ExpeditionPopup::Choose(int butler) {
    if (!FindHeld<RuzazInfo>(User(), butler)) return Refuse("보유하지 않은 집사입니다.");
    if (IsAway(butler)) return Refuse("이미 탐험중인 집사입니다.");
    // Removal comes before the checks on the area, so a butler can still be taken out of a full
    // team. Only adding has to pass them.
    if (std::erase(expeditionMember, butler) > 0) return Refresh();
    if (!IsOpen(*tc)) return Refuse(LockText(*tc));
    if (RunningIn(*tc)) return Refuse("이미 탐험중인 지역입니다.");
    if (std::ssize(expeditionMember) >= tc->MEMBER) return Refuse("더 이상 집사를 추가할 수 없습니다.");
    expeditionMember.push_back(butler);
    Refresh();
}

void ExpeditionPopup::OnClickStartExpedition() {
    if (!tc) return;
    if (!IsOpen(*tc)) return Refuse(LockText(*tc));
    if (std::ssize(expeditionMember) < tc->MEMBER) return Refuse("탐험에 필요한 집사가 부족합니다.");
    // The choice isn't cleared here. Refresh drops it when the user data shows the area as
    // running, so after a failed request the team is still chosen.
    Network::SendStartExpedition(tc->TID, expeditionMember);
}

void ExpeditionPopup::OnClickRewardExpedition() {
    if (!tc || !RunningIn(*tc)) return Refuse("탐험중인 지역이 아닙니다.");
    // Keeps the id, not the selection: if the player selects another area before answering the
    // question, the claim still goes to the one asked about.
    auto claim = [tid = tc->TID] { Network::SendRewardExpedition(tid, false, false); };
    if (!HasEarnedNothing(*tc)) return claim();
    AskFirst("탐험 시간이 짧아 받을 수 있는 보상이 없습니다.<br>탐험을 종료하시겠습니까?", {this, claim});
}

// ---- All areas ----

void ExpeditionPopup::OnClickRewardAllExpedition() {
    if (!AnyArea(RunningIn)) return Refuse("탐험중인 지역이 없습니다.");
    auto claim = [] { Network::SendRewardExpeditionAll(false, false); };
    // A single area that has run for less than one period is enough for the question, even if
    // others are full.
    if (!AnyArea(HasEarnedNothing)) return claim();
    AskFirst("탐험 시간이 짧아 받을 수 있는 보상이 없는 지역이 있습니다.<br>탐험을 종료하시겠습니까?", {this, claim});
}

static bool IsIdle(const tc_expedition& area) {
    return IsOpen(area) && !RunningIn(area);
}

void ExpeditionPopup::OnClickAutoStartAllExpedition() {
    if (!AnyArea(IsIdle)) return Refuse("탐험을 할 수 있는 지역이 없습니다.");
    auto free = std::ranges::count_if(TableMgr::GetAllList<tc_ruzaz>(), [](auto& row) { return IsFree(row->TID); });
    // One idle area that the free butlers can fill is enough. With two free butlers, areas for
    // three and for two pass, but an area for three alone is refused.
    if (!AnyArea([&](auto& area) { return IsIdle(area) && area.MEMBER <= free; }))
        return Refuse("탐험에 필요한 집사가 부족합니다.");
    Network::SendAutoStartExpeditionAll();
}

void ExpeditionPopup::OnClickReStartAllExpedition() {
    // An area can restart if it is open and idle, has an earlier record, and the whole team of
    // that record is free now. Each area is judged alone, and one that fits is enough to send the
    // request.
    auto canRestart = [](const tc_expedition& area) {
        auto last = FindHeld<ExpeditionInfo>(User(), area.TID);
        return last && IsIdle(area) && std::ranges::all_of(last->ruzazInfos, IsFree);
    };
    if (!AnyArea(canRestart)) return Refuse("탐험을 할 수 있는 지역이 없습니다.");
    Network::SendReStartExpeditionAll();
}
