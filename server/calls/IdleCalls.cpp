// Income without fighting: rewards for the time away, the roulette, and buffs.
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/AdTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StageTables.h"
#include "game/userdata/Held.h"
#include "server/Calls.h"
#include "server/HotTime.h"

// Pays players for the time away, runs the roulette and the advertisement buffs, and tells which
// hot-time bonus applies. A login hook works out what the absence earned, grants it at once and
// stores it in Absence; IdleReward later takes the stored list out and grants it again after an
// advertisement. HotTimesOf reads one weekday's buff from the constants, where Sunday is 0, and
// returns an empty list if that day has no hottime_stat row. HotTimeBonus and GetTodayHottimeBuff
// both build on it.
Records<HotTimeBuffInfo> HotTimesOf(DateTime day) {
    int weekday = int(day.DayOfWeek().c_encoding());
    auto value = [&](std::string_view key) { return tc_const::Value(key, weekday); };
    if (!TableMgr::Get<tc_const>("hottime_stat", weekday)) return {};
    return {std::make_shared<HotTimeBuffInfo>(value("hottime_start"), value("hottime_end"),
                                              eUserStatType(value("hottime_stat")), float(value("hottime_value")))};
}

float HotTimeBonus(DateTime now, eUserStatType stat) {
    auto hour = now.TimeOfDay() / std::chrono::hours(1);
    float bonus = 0;
    for (auto& buff : HotTimesOf(now)) {
        // The start hour counts and the end hour doesn't: with 18 and 20, the bonus holds from
        // 18:00 until just before 20:00. The start must be below the end for any hour to match, so
        // a buff stays within one day.
        if (buff->statType == stat && buff->startHour <= hour && hour < buff->endHour) bonus += buff->statValue;
    }
    return bonus;
}

namespace {

// ---- The hours away ----

// What the latest time away earned. It is kept until an advertisement has granted it a second time.
struct Absence {
    static constexpr bool canBeginAnew = true;
    IdleRewardInfo earned;
    RECORD(Absence, earned)
};

// While the player is away, the heroes repeat the highest cleared stage, at a slower pace than in the game.
const Hook<Replying<LoginRes<UserInfo>>> rewardAbsence{[](Caller& caller, auto& login) {
    auto& user = caller.user;
    auto stage = TableMgr::Get<tc_stage>(user.userStageInfo.clear_stage_id);
    // The later of the two dates starts the absence, so time that a basic stage reward has already
    // covered isn't paid again. If both are 0, there is no absence to measure.
    int64_t lastHere = std::max(user.last_login_date, user.userStageInfo.basic_stage_reward_last);
    if (!stage || lastHere == 0) return;
    // The limit is applied while the value still has 64 bits, so a very long absence can't
    // overflow the int.
    int minutes = int(std::min<int64_t>((caller.realm.Now() - lastHere) / 60, Const::STAGE_IDLE_REWARD_MAX_MINUTE));
    // This return leaves an older Absence as it was, so its second grant can still be claimed
    // after a short break.
    if (minutes < tc_const::Value("idle_min_minutes")) return;

    // Multiplying before dividing keeps the part of an hour: 100 minutes at 40 waves per hour give
    // 4000 / 60 = 66 waves, not the 40 of one full hour.
    int waves = minutes * tc_const::Value("idle_waves_per_hour") / 60;
    // The assignment replaces the whole record, so an unclaimed earlier absence is dropped and not
    // added to this one.
    auto& earned = caller.Own<Absence>().earned = {.acc_minute = minutes};
    for (auto [type, each] : {std::pair(eSubTypeResource::gold, stage->REWARD_GOLD),
                              {eSubTypeResource::user_exp, stage->REWARD_EXP},
                              {eSubTypeResource::equipment_stone, stage->REWARD_STONE}}) {
        earned.rewardInfos.push_back(
            std::make_shared<RewardInfo>(int(eRewardMainType::resource), int(type), each * waves));
    }
    // A separate Caller keeps these rewards apart from others that the login grants.
    Caller away(caller.realm, caller.account);
    for (auto& reward : earned.rewardInfos) away.Grant(*reward);
    // The client gets the limited time in whole minutes, turned back into seconds: 90 minutes
    // become 5400.
    login.reply.idle_acc_second = minutes * 60;
    login.reply.idleRewardResult = std::make_shared<RewardResult>(away.rewardResult);
}};

IdleRewardRes IdleReward(Caller& caller, const IdleRewardReq& request) {
    // The list is moved out and an empty one left behind, so a second claim for the same absence
    // ends at the next check.
    auto earned = std::exchange(caller.Own<Absence>().earned, {});
    Require(!earned.rewardInfos.empty(), eResult::not_have_reward);
    caller.WatchAd(eAdRewardType::idle_reward, request.use_ticket);
    for (auto& reward : earned.rewardInfos) caller.Grant(*reward);
    return {};
}

// ---- Roulette and buffs ----

RouletteRes Roulette(Caller& caller, const RouletteReq& request) {
    auto& user = caller.user;
    // A spin that comes too early is refused before an advertisement or ticket is used for it.
    Require(caller.realm.Now() >= user.roulette_time, eResult::wait_roulette_time);
    caller.WatchAd(eAdRewardType::roulette, request.use_ticket);
    auto fields = TableMgr::GetAllList<tc_roulette>();
    auto won = caller.realm.Draw(fields, [](auto& field) { return field->PROB; });
    caller.Grant(won->Rewards());
    // The index is the position in the same list that the draw used, so it stands for the row that
    // was just granted.
    user.roulette_index = FindIndex(fields, [&](auto& field) { return field == won; });
    // The wait runs from this spin and not from the old time, so spins don't pile up while the
    // player stays away.
    user.roulette_time = caller.realm.Now() + tc_const::Value("roulette_wait_seconds");
    return {.index = user.roulette_index, .last_time = user.roulette_time};
}

// If the buff is still running, it is extended.
ActiveAdBuffRes ActiveAdBuff(Caller& caller, const ActiveAdBuffReq& request) {
    Require(Row<tc_ad_buff>(request.buff_tid).BUFF_TID < 100, eResult::invalid_request);
    caller.WatchAd(eAdRewardType::ad_buff, request.use_ticket);
    caller.Grant(RewardInfo{int(eRewardMainType::buff), request.buff_tid, 1});
    // The buff is looked up after the grant, so the reply shows it as started or extended.
    return {.adBuffInfo = FindHeld<AdBuffInfo>(caller.user, request.buff_tid)};
}

GetTodayHottimeBuffRes GetTodayHottimeBuff(Caller& caller, const GetTodayHottimeBuffReq&) {
    DateTime today = caller.realm.Today();
    // The weekday and the list come from the same date, so they agree even if midnight passes
    // during the call.
    return {.dow = int(today.DayOfWeek().c_encoding()), .buffInfos = HotTimesOf(today)};
}

const Calls calls{IdleReward, Roulette, ActiveAdBuff, GetTodayHottimeBuff};

}  // namespace
