// Rewards that are claimed step by step: attendance boards, season passes, and rewards for owning much of a resource.
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/userdata/Held.h"
#include "server/Calls.h"
#include "server/Mail.h"
#include "server/Month.h"

namespace {

DateTime At(int64_t unixTime) {
    return DateTime(std::chrono::seconds(unixTime));
}

// ---- Attendance ----

// The boards that are open now, without the permanent ones.
Records<AttendanceInfo> RunningBoards(const Caller& caller) {
    Records<AttendanceInfo> boards;
    // Boards with fixed dates follow the calendar month, so each month is a new run for them.
    Month month(caller.realm.Today());
    auto& user = caller.user;
    for (auto& board : TableMgr::GetAllList<tc_attendance>()) {
        auto runs = [&](DateTime from, DateTime to) {
            boards.push_back(std::make_shared<AttendanceInfo>(board->ATTENDANCE_TID, from, to));
        };
        if (board->ATTENDANCE_TYPE == eAttendanceType::fixed_date) runs(month.first, month.last);
        // The board for returned players has dates of its own for each player, taken from his
        // record.
        if (board->ATTENDANCE_TYPE == eAttendanceType::return_user_lv2 && caller.realm.Now() < user.return_user_end)
            runs(At(user.return_user_start), At(user.return_user_end));
    }
    return boards;
}

// Null if the board isn't running. Permanent boards give null too, so callers must ask about them
// separately.
Shared<AttendanceInfo> RunningBoard(const Caller& caller, int tid) {
    return Find(RunningBoards(caller), [&](auto& board) { return board->attendance_tid == tid; });
}

// Opens the day's step on each board. Missed days can't be made up.
void Attend(Caller& caller) {
    for (auto& board : TableMgr::GetAllList<tc_attendance>()) {
        auto info = FindHeld<UserAttendanceInfo>(caller.user, board->ATTENDANCE_TID);
        // Compares dates without the time of day, so the first run of a day opens the step and
        // later ones leave the board alone.
        if (info && At(info->refresh_date).Date() >= caller.realm.Today().Date()) continue;
        auto running = RunningBoard(caller, board->ATTENDANCE_TID);
        // A permanent board isn't in the running list but goes on here.
        if (!running && board->ATTENDANCE_TYPE != eAttendanceType::permanent) continue;

        // The record is created only now, so a board that isn't running leaves no empty record
        // behind.
        info = HeldOrNew<UserAttendanceInfo>(caller.user, board->ATTENDANCE_TID);
        // The player starts anew if he has no earlier visit or if it was before the current run. A
        // visit on 30 January is too old for a run that starts on 1 February.
        bool isNew = info->refresh_date == 0 || (running && At(info->refresh_date) < running->start_date);
        // A repeating board also starts over once no step is left.
        if (isNew || (board->REPEAT && !tc_attendance_reward::Next(*info))) {
            info->Reset();
            info->group = board->GroupAfter(info->group);
        }
        // This marks whether a step is open and doesn't count days. A day that isn't claimed
        // leaves 1 and the next day sets 1 again, so nothing adds up.
        info->attendance_step = tc_attendance_reward::Next(*info) ? 1 : 0;
        info->refresh_date = caller.realm.Now();
    }
}

GetAttendanceInfoRes GetAttendanceInfo(Caller& caller, const GetAttendanceInfoReq&) {
    return {.attendanceInfos = RunningBoards(caller), .userAttendanceInfos = caller.user.userAttendanceInfos};
}

AttendanceRewardRes AttendanceReward(Caller& caller, const AttendanceRewardReq& request) {
    auto& board = Row<tc_attendance>(request.attendance_tid);
    Require(board.ATTENDANCE_TYPE == eAttendanceType::permanent || RunningBoard(caller, board.ATTENDANCE_TID),
            eResult::expired_attendance);
    // The record comes from Attend, so it is missing as long as the board has not been opened for
    // this player.
    auto info = Require(FindHeld<UserAttendanceInfo>(caller.user, board.ATTENDANCE_TID), eResult::not_have_reward);
    auto& day = Row<tc_attendance_reward>(board.ATTENDANCE_TID, info->group, request.reward_step);
    if (request.use_ads) {
        // The advertisement pays the rewards of a step that was already claimed. It leaves the
        // progress as it is.
        Require(day.STEP <= info->reward_step, eResult::not_have_reward);
        caller.WatchAd(day.AdType(), request.use_ticket);
    } else {
        Require(day.CanClaim(*info), eResult::not_have_reward);
        info->reward_step = day.STEP;
        // Closes the day's step. Attend opens the next one on another day.
        info->attendance_step = 0;
    }
    caller.Grant(day.Rewards());
    return {.userAttendanceInfo = info};
}

// ---- Season passes ----

Records<SeasonPassInfo> RunningPasses(DateTime now) {
    Records<SeasonPassInfo> passes;
    Month month(now);
    for (auto& pass : TableMgr::GetAllList<tc_season_pass>()) {
        // Passes of other types aren't listed here, though RenewPasses keeps records for them as
        // well.
        if (pass->PASS_TYPE == eSeasonPassType::fixed_date)
            passes.push_back(std::make_shared<SeasonPassInfo>(pass->PASS_TID, month.first, month.last));
    }
    return passes;
}

// What the player can claim on a pass now.
std::vector<RewardInfo> RewardsDue(const Caller& caller, const UserSeasonPassInfo& info) {
    // Only collects and grants nothing, so that RenewPasses can send the result by mail. The free
    // and the paid side of a step are judged separately.
    std::vector<RewardInfo> due;
    for (auto& step : TableMgr::GetAllList<tc_season_pass_reward>()) {
        if (step->PASS_TID != info.pass_tid) continue;
        for (bool isFree : {true, false}) {
            if (!step->CanClaim(info, caller.user.billingInfo, isFree)) continue;
            std::ranges::copy(isFree ? step->FreeRewards() : step->PaidRewards(), std::back_inserter(due));
        }
    }
    return due;
}

// A pass that starts over must be bought again.
void RenewPasses(Caller& caller) {
    DateTime today = caller.realm.Today();
    for (auto& pass : TableMgr::GetAllList<tc_season_pass>()) {
        // Creates a record for each pass in the table. PassOf and Score rely on these records.
        auto info = HeldOrNew<UserSeasonPassInfo>(caller.user, pass->PASS_TID);
        DateTime began = pass->LastReset(today);
        // The later of the two starts counts. With a last reset on 20 January and today 3
        // February, a pass with fixed dates began on 1 February.
        if (pass->PASS_TYPE == eSeasonPassType::fixed_date) began = std::max(began, Month(today).first);
        // A record refreshed since the start belongs to the current run and is kept. A new record
        // has the date 0, so it goes on and gets its first date.
        if (info->refresh_date != 0 && At(info->refresh_date) >= began) continue;
        // Must come before the reset and before the purchase is erased, since the rewards due
        // depend on both.
        MailUnclaimed(caller, pass->NAME, RewardsDue(caller, *info));
        info->Reset();
        info->refresh_date = caller.realm.Now();
        std::erase(caller.user.billingInfo.active_season_pass_tids, pass->PASS_TID);
    }
}

// Updates the points of all passes that count this action. `pointsAfter` computes the new points from the old ones.
void Score(Caller& caller, eSeasonPassActionType action, auto pointsAfter) {
    for (auto& info : caller.user.userSeasonPassInfos) {
        auto pass = TableMgr::Get<tc_season_pass>(info->pass_tid);
        // A record can outlast its pass in the table, so a missing pass is skipped.
        if (!pass || pass->PASS_ACTION_TYPE != action) continue;
        int64_t points = pointsAfter(info->pass_point);
        // Stores the new points and compares them with the old ones, so only passes that changed
        // are reported to the client.
        if (std::exchange(info->pass_point, points) != points) Mention(caller.questUpdateInfo.updateSpInfos, info);
    }
}

const Hook<Counted> countForPasses{[](Caller& caller, const Counted& deed) {
    // These actions add up: 12 points and a deed with the amount 3 give 15.
    auto add = [&](int64_t points) { return points + deed.amount; };
    if (deed.action == eQuestActionType::시즌패스모험클리어) Score(caller, eSeasonPassActionType::모험클리어, add);
    if (deed.action == eQuestActionType::시즌패스결투장참여) Score(caller, eSeasonPassActionType::결투장참여, add);
}};

const Hook<Settling> measureForPasses{[](Caller& caller, const Settling&) {
    // Level and stage are measured, not counted. The old points are ignored and replaced, so
    // running this again changes nothing.
    Score(caller, eSeasonPassActionType::유저레벨달성, [&](auto) { return caller.user.user_lv; });
    Score(caller, eSeasonPassActionType::스테이지도달, [&](auto) { return caller.user.userStageInfo.clear_stage_id; });
}};

GetSeasonPassInfoRes GetSeasonPassInfo(Caller& caller, const GetSeasonPassInfoReq&) {
    return {.seasonPassInfos = RunningPasses(caller.realm.Today()),
            .userSeasonPassInfos = caller.user.userSeasonPassInfos,
            .billingInfo = std::make_shared<BillingInfo>(caller.user.billingInfo)};
}

// Refuses a pass for which the player has no record. RenewPasses creates these records.
Shared<UserSeasonPassInfo> PassOf(Caller& caller, int tid) {
    return Require(FindHeld<UserSeasonPassInfo>(caller.user, tid), eResult::not_open_season_pass);
}

// Returns false if the step can't be claimed.
bool Claim(Caller& caller, UserSeasonPassInfo& info, const tc_season_pass_reward& step, bool isFree) {
    // The test comes first, so a refusal changes nothing. Free and paid claims are recorded in
    // separate lists, so one doesn't use up the other.
    if (!step.CanClaim(info, caller.user.billingInfo, isFree)) return false;
    (isFree ? info.rewarded_free_reward_step : info.rewarded_paid_reward_step).push_back(step.REWARD_STEP);
    caller.Grant(isFree ? step.FreeRewards() : step.PaidRewards());
    return true;
}

SeasonPassRewardRes SeasonPassReward(Caller& caller, const SeasonPassRewardReq& request) {
    auto info = PassOf(caller, request.pass_tid);
    auto& step = Row<tc_season_pass_reward>(request.pass_tid, request.target_reward_step);
    Require(Claim(caller, *info, step, request.isFree), eResult::not_have_season_pass_reward);
    return {.userSeasonPassInfo = info};
}

SeasonPassRewardRes SeasonPassRewardAll(Caller& caller, const SeasonPassRewardAllReq& request) {
    auto info = PassOf(caller, request.pass_tid);
    int claimed = 0;
    for (auto& step : TableMgr::GetAllList<tc_season_pass_reward>()) {
        if (step->PASS_TID != request.pass_tid) continue;
        // Steps that can't be claimed are passed over and add 0. Three free rewards and one paid
        // one make 4.
        for (bool isFree : {true, false}) claimed += Claim(caller, *info, *step, isFree);
    }
    // An error only if nothing at all could be claimed.
    Require(claimed > 0, eResult::not_have_season_pass_reward);
    return {.userSeasonPassInfo = info};
}

// ---- Ladders ----

// The player must own the resource but doesn't pay it.
RewardHaveResourceEventRes RewardHaveResourceEvent(Caller& caller, const RewardHaveResourceEventReq& request) {
    // Steps must be claimed in order. After a claim the next step is a different one, so a
    // repeated request no longer matches and is refused.
    auto step = tc_have_resource_event::Next(request.group_id, caller.user.haveResourceEventInfos);
    Require(step && step->STEP == request.step, eResult::not_have_reward);
    // Only compares the amount, so the same holdings can satisfy several steps.
    Require(caller.Have(step->NEED_RESOURCE_TYPE) >= step->NEED_VALUE, eResult::not_enough_resource);
    // The record is created after the checks, so a refused request leaves none behind.
    auto info = HeldOrNew<HaveResourceEventInfo>(caller.user, request.group_id);
    info->rewarded_step = step->STEP;
    caller.Grant(step->Rewards());
    return {.info = info};
}

// ---- New day and replies ----

const Hook<NewDay> renewPasses{[](Caller& caller, const NewDay&) { RenewPasses(caller); }};
// Runs when the new day is complete, since the boards depend on whether the player counts as returned.
const Hook<Settling> attend{[](Caller& caller, const Settling&) { Attend(caller); }};

// Works for the reply types that have these two lists, here those of login and of the timer.
void TellWhatRuns(const Caller& caller, auto& reply) {
    reply.attendanceInfos = RunningBoards(caller);
    reply.seasonPassInfos = RunningPasses(caller.realm.Today());
}

const Hook<Replying<LoginRes<UserInfo>>> tellAtLogin{
    [](Caller& caller, auto& login) { TellWhatRuns(caller, login.reply); }};

EventCheckTimerRes EventCheckTimer(Caller& caller, const EventCheckTimerReq&) {
    EventCheckTimerRes reply;
    TellWhatRuns(caller, reply);
    // Lets hooks for this reply add their part before it is returned.
    Hook<Replying<EventCheckTimerRes>>::Raise(caller, {reply});
    return reply;
}

const Calls calls{GetAttendanceInfo,   AttendanceReward,        GetSeasonPassInfo, SeasonPassReward,
                  SeasonPassRewardAll, RewardHaveResourceEvent, EventCheckTimer};

}  // namespace
