/*
 * Decides which attendance day or pass step is due, from the table rows and the player's progress.
 */
#include "game/tables/AttendanceTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_attendance, tc_attendance_reward, tc_season_pass, tc_season_pass_reward> tables;

int tc_attendance::GroupAfter(int group) const {
    // A set exists if it has a step 1.
    return TableMgr::Get<tc_attendance_reward>(ATTENDANCE_TID, group + 1, 1) ? group + 1 : group;
}

Shared<const tc_attendance_reward> tc_attendance_reward::Next(const UserAttendanceInfo& info) {
    return TableMgr::Get<tc_attendance_reward>(info.attendance_tid, info.group, info.reward_step + 1);
}

eAdRewardType tc_attendance_reward::AdType() const {
    // Needs attendance_1 to attendance_14 to be consecutive values: step 3 gives the one two after
    // attendance_1.
    auto type = eAdRewardType(int(eAdRewardType::attendance_1) + STEP - 1);
    return ATTENDANCE_TID == 0 && STEP >= 1 && type <= eAdRewardType::attendance_14 ? type : eAdRewardType::none;
}

DateTime tc_season_pass::LastReset(DateTime now) const {
    if (RESET_TYPE == eResetType::none) return {};
    if (RESET_TYPE == eResetType::day) return now.Date();
    // A plain week counts as starting on Monday; the weekday values must follow monday in calendar
    // order.
    int afterMonday = RESET_TYPE == eResetType::week ? 0 : int(RESET_TYPE) - int(eResetType::monday);
    // Weekday differences wrap into 0 to 6, so this never lands in the future: on a Wednesday, a
    // Friday reset lies 5 days back, and on the Friday itself 0.
    return now.Date() - (now.DayOfWeek() - (std::chrono::Monday + std::chrono::days(afterMonday)));
}

bool tc_season_pass_reward::CanClaim(const UserSeasonPassInfo& info, const BillingInfo& billing, bool isFree) const {
    if (info.pass_point < NEED_POINT || (isFree ? FREE_REWARD_TYPE : PAID_REWARD_TYPE).empty()) return false;
    if (!isFree && std::ranges::count(billing.active_season_pass_tids, PASS_TID) == 0) return false;
    // Each side keeps its own list of taken steps, so claiming one leaves the other open.
    return std::ranges::count(isFree ? info.rewarded_free_reward_step : info.rewarded_paid_reward_step, REWARD_STEP) ==
           0;
}
