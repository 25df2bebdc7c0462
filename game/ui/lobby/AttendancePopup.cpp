/*
 * Draws the attendance boards from the tables and the user data; the popup itself remembers only
 * which board is chosen. Showing it hides the content and requests the periods of the boards, and
 * the content appears once the reply is in. From then on each change of the user state runs
 * Refresh, which redraws tabs, banner and days together, so a claim needs no redraw of its own.
 * Tabs and days both judge a claim by CanClaim on the player's progress, so a badge agrees with
 * the days below it.
 */
#include "engine/ui/LayoutGroup.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RewardCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

// If the player has no record for a board, it shows the first set of rewards, and nothing can be claimed.
static UserAttendanceInfo ProgressOn(int board) {
    auto held = FindHeld<UserAttendanceInfo>(User(), board);
    return held ? *held : UserAttendanceInfo{.attendance_tid = board, .group = 1};
}

// When a board opens and closes; null if it is permanent or closed now.
static Shared<AttendanceInfo> PeriodOf(int board) {
    return Find(UserDataManager::I().attendanceInfos, [&](auto& info) { return info->attendance_tid == board; });
}

// A permanent board is always listed, any other only while the loaded infos hold an entry for it.
// The stable sort leaves boards with equal SORT_ORDER in table order, so tabs don't trade places
// between refreshes.
static std::vector<Shared<const tc_attendance>> OpenBoards() {
    std::vector<Shared<const tc_attendance>> boards;
    for (auto& row : TableMgr::GetAllList<tc_attendance>()) {
        if (row->ATTENDANCE_TYPE == eAttendanceType::permanent || PeriodOf(row->ATTENDANCE_TID)) boards.push_back(row);
    }
    std::ranges::stable_sort(boards, {}, &tc_attendance::SORT_ORDER);
    return boards;
}

// The tab of one board, with a badge if a reward can be claimed.
class AttendanceCategory : public Component {
    COMPONENT(AttendanceCategory, txt_title, objFixedDate, obj_pipmark)

public:
    void SetAttendanceCategory(const tc_attendance& board, bool isOn) {
        Host().name = fmt::format("tab_board_{}", board.ATTENDANCE_TID);
        auto& button = *Host().Get<Button>();
        button.argument = std::to_string(board.ATTENDANCE_TID);
        button.selected = isOn;
        txt_title->text = board.NAME;
        objFixedDate->SetActive(board.ATTENDANCE_TYPE == eAttendanceType::fixed_date);
        auto progress = ProgressOn(board.ATTENDANCE_TID);
        // Next can give null, so the pointer is tested before CanClaim is asked. The progress
        // needs no such test, because ProgressOn makes up a record where none is held.
        auto next = tc_attendance_reward::Next(progress);
        obj_pipmark->SetActive(next && next->CanClaim(progress));
    }

private:
    Ref<Text> txt_title;
    Ref<Object> objFixedDate, obj_pipmark;
};

// One day of a board. On the daily board, an advertisement pays a claimed day a second time.
class AttendanceSlot : public Component {
    COMPONENT(AttendanceSlot, txt_day, rewardSlot, obj_today, obj_active, obj_complete, obj_ads)
    ACTIONS(AttendanceSlot, OnClickAttendanceReward)

public:
    void SetAttendanceSlot(const tc_attendance_reward& day, const UserAttendanceInfo& progress);
    void OnClickAttendanceReward() { Network::SendAttendanceReward(attendance_tid, step, false, false); }

private:
    Ref<Text> txt_day;
    Ref<StepRewardSlot> rewardSlot;
    Ref<Object> obj_today, obj_active, obj_complete;
    Ref<AdButton> obj_ads;

    // The day this cell shows now. The claim reads these fields at the click, so they must be set
    // again whenever the cell is given another day.
    int attendance_tid = 0, step = 0;
};

void AttendanceSlot::SetAttendanceSlot(const tc_attendance_reward& day, const UserAttendanceInfo& progress) {
    attendance_tid = day.ATTENDANCE_TID;
    step = day.STEP;
    Host().name = fmt::format("day_{}", step);
    txt_day->text = LocalizeHelper::Format("{0}일차", step);

    // Days are claimed in order, so one number tells them all: with a reward_step of 3, days 1 to
    // 3 are claimed and day 4 is not.
    bool isClaimed = progress.reward_step >= step, canClaim = day.CanClaim(progress);
    auto rewards = day.Rewards();
    rewardSlot->SetActive(!rewards.empty());
    // A day without rewards hides its slot, since front() on an empty list is undefined. Of
    // several rewards only the first is shown.
    if (!rewards.empty()) {
        rewardSlot->SetStep(Reward::Of(rewards.front()), StepStateOf(canClaim, isClaimed),
                            {this, &AttendanceSlot::OnClickAttendanceReward});
    }
    // SetOffer is only asked for a claimed day. Its answer then picks between the advertisement
    // and the mark of completion, so a claimed day shows exactly one of them and an unclaimed day
    // neither.
    bool offersAd = isClaimed && obj_ads->SetOffer(day.AdType());
    obj_today->SetActive(canClaim);
    obj_active->SetActive(canClaim);
    obj_ads->SetActive(offersAd);
    obj_complete->SetActive(isClaimed && !offersAd);
}

// The attendance boards, with a tab for each. It loads the list of open boards whenever it is shown, and closes if that
// fails.
class AttendancePopup : public UIBase {
    COMPONENT(AttendancePopup, popup, categories, slots, slotScroll, img_banner, txt_name, txt_desc, obj_date, txt_date)
    ACTIONS(AttendancePopup, SetAttendancePopup)

public:
    void SetAttendancePopup(int attendanceTID);

private:
    void OnShow() override;
    static Task<> Load(AttendancePopup* self);
    void Refresh();
    void ShowBoard(const tc_attendance& board);

    Ref<Object> popup, obj_date;
    Ref<Repeater> categories, slots;
    Ref<ScrollView> slotScroll;
    Ref<Image> img_banner;
    Ref<Text> txt_name, txt_desc;
    Ref<Countdown> txt_date;

    // If this board isn't open, the first one is shown.
    int activeAttendanceTid = -1;
};

void AttendancePopup::OnShow() {
    UIBase::OnShow();
    // Hidden until the reply is in, so that no boards from an earlier list are seen meanwhile.
    popup->SetActive(false);
    shown.Run(Load(this));
}

Task<> AttendancePopup::Load(AttendancePopup* self) {
    LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
    auto call = co_await Network::SendGetAttendanceInfo();
    cover.Remove();
    if (!call) co_return self->CloseUI();
    self->popup->SetActive(true);
    self->SetAttendancePopup(-1);
    // Added last, so a change of the user state during the request doesn't draw boards before
    // their periods are known.
    UserState::Changed.Add(self->shown, [self] { self->Refresh(); });
}

void AttendancePopup::SetAttendancePopup(int attendanceTID) {
    activeAttendanceTid = attendanceTID;
    Refresh();
    // Scrolling back belongs here and not in Refresh: otherwise every claim would throw the player
    // back to the first day.
    slotScroll->ScrollTo({});
}

void AttendancePopup::Refresh() {
    auto boards = OpenBoards();
    // The last open board may end while the popup is up. Leaving here also guarantees that front()
    // below has an element.
    if (boards.empty()) return CloseUI();
    auto active = Find(boards, [&](auto& board) { return board->ATTENDANCE_TID == activeAttendanceTid; });
    if (!active) active = boards.front();
    // Writes the fallback back. After the -1 from Load, or when the chosen board has closed, the
    // id names the board that is really shown.
    activeAttendanceTid = active->ATTENDANCE_TID;
    categories->Show<AttendanceCategory>(
        boards, [&](auto& tab, auto& board) { tab.SetAttendanceCategory(*board, board == active); });
    ShowBoard(*active);
}

void AttendancePopup::ShowBoard(const tc_attendance& board) {
    img_banner->sprite =
        LoadPicture("01_Contents/UI/Attendance/RES/Bundle/Textures/attendance_banner_", board.BANNER_IMG);
    txt_name->text = board.NAME;
    txt_desc->text = board.DESC;
    auto period = PeriodOf(board.ATTENDANCE_TID);
    obj_date->SetActive(period != nullptr);
    if (period) txt_date->SetEnd(period->end_date);

    auto progress = ProgressOn(board.ATTENDANCE_TID);
    std::vector<Shared<const tc_attendance_reward>> days;
    // Steps count from 1 without gaps, and the first missing row ends the board. With rows for
    // steps 1 to 7, the eighth lookup gives null and seven days are shown. The group comes from
    // the player's progress, so the same board can show other rewards later.
    while (auto day = TableMgr::Get<tc_attendance_reward>(board.ATTENDANCE_TID, progress.group, int(days.size()) + 1))
        days.push_back(day);
    // Longer boards have one week in a row. A single week looks better in two rows.
    slots->Host().Get<Grid>()->columns = days.size() > 8 ? 7 : 4;
    slots->Show<AttendanceSlot>(days, [&](auto& slot, auto& day) { slot.SetAttendanceSlot(*day, progress); });
}
