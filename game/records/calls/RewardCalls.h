// The calls for rewards that come with time: attendance, passes, expeditions, idle hours, the roulette and buffs.
// `use_ads` claims what an advertisement pays; `use_ticket` means that the ad was skipped, with a ticket or because ads
// were removed.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- What runs for a time ----

// Asks every five minutes what has begun or ended.
struct EventCheckTimerReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/EventCheckTimer";
    // Zero-initialised. The answer has one fixed set of lists and does not repeat the timer type,
    // so the caller has to remember what it asked with.
    eTimerType timerType{};
    RECORD(EventCheckTimerReq, timerType)
};
struct EventCheckTimerRes : DefaultRes {
    Records<InGameNoticeInfo> ingameNoticeInfos;
    Records<AttendanceInfo> attendanceInfos;
    Records<SeasonPassInfo> seasonPassInfos;
    Records<FixedTimeEventInfo> fixedTimeEventInfos;
    Records<RateUpSummonEventInfo> rateupSummonEventInfos;
    // A single date among the lists: the end of the ranking season comes with the same check, so
    // it needs no request of its own.
    DateTime seasonRankEndDate;
    RECORD(EventCheckTimerRes, ingameNoticeInfos, attendanceInfos, seasonPassInfos, fixedTimeEventInfos,
           rateupSummonEventInfos, seasonRankEndDate)
};

struct GetAttendanceInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/GetAttendanceInfo";
};
// Comes in two halves: the events, and what the player has done in them. EventCheckTimerRes renews
// the first half and MidnightRefreshRes the second, so the client must keep them apart and match
// them up itself.
struct GetAttendanceInfoRes : DefaultRes {
    Records<AttendanceInfo> attendanceInfos;
    Records<UserAttendanceInfo> userAttendanceInfos;
    RECORD(GetAttendanceInfoRes, attendanceInfos, userAttendanceInfos)
};

struct AttendanceRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/AttendanceReward";
    int attendance_tid = 0;
    // The step is chosen by the client and sent with the event's tid; neither identifies a reward
    // alone.
    int reward_step = 0;
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(AttendanceRewardReq, attendance_tid, reward_step, use_ads, use_ticket)
};
struct AttendanceRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    // One record, not the list of GetAttendanceInfoRes: merge it into the list that is held
    // instead of replacing the list.
    Shared<UserAttendanceInfo> userAttendanceInfo;
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(AttendanceRewardRes, rewardResult, userAttendanceInfo, adInfo, resourceInfos, questUpdateInfo)
};

struct GetSeasonPassInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/GetSeasonPassInfo";
};
// Split like attendance into the passes and the player's progress in them, with the billing state
// on top.
struct GetSeasonPassInfoRes : DefaultRes {
    Records<SeasonPassInfo> seasonPassInfos;
    Records<UserSeasonPassInfo> userSeasonPassInfos;
    Shared<BillingInfo> billingInfo;
    RECORD(GetSeasonPassInfoRes, seasonPassInfos, userSeasonPassInfos, billingInfo)
};

struct SeasonPassRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/SeasonPassReward";
    int pass_tid = 0;
    int target_reward_step = 0;
    // Starts false, so a claim on the free side has to set it explicitly.
    bool isFree = false;
    RECORD(SeasonPassRewardReq, pass_tid, target_reward_step, isFree)
};
// Answers both SeasonPassRewardReq and SeasonPassRewardAllReq. One userSeasonPassInfo is enough
// for either, since each request names a single pass_tid. A field added here reaches the handlers
// of both calls.
struct SeasonPassRewardRes : DefaultRes {
    Shared<UserSeasonPassInfo> userSeasonPassInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(SeasonPassRewardRes, userSeasonPassInfo, rewardResult, questUpdateInfo)
};

// Is answered by a SeasonPassRewardRes.
struct SeasonPassRewardAllReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/SeasonPassRewardAll";
    // The pass is the whole request: without a step or isFree, the client cannot narrow down what
    // is claimed.
    int pass_tid = 0;
    RECORD(SeasonPassRewardAllReq, pass_tid)
};

// Names its reward by group and step, the same pair that QuestRewardReq uses.
struct RewardHaveResourceEventReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/RewardHaveResourceEvent";
    int group_id = 0;
    int step = 0;
    RECORD(RewardHaveResourceEventReq, group_id, step)
};
struct RewardHaveResourceEventRes : DefaultRes {
    Shared<HaveResourceEventInfo> info;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardHaveResourceEventRes, info, rewardResult, questUpdateInfo)
};

// ---- Expeditions ----

struct StartExpeditionReq : DefaultReq {
    static constexpr auto path = "api/v1/User/StartExpedition";
    int tid = 0;
    // Plain numbers, not records, in spite of the name. They all go to the one expedition named by
    // tid.
    std::vector<int> ruzazInfos;
    RECORD(StartExpeditionReq, tid, ruzazInfos)
};
struct StartExpeditionRes : DefaultRes {
    Shared<ExpeditionInfo> expeditionInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(StartExpeditionRes, expeditionInfo, questUpdateInfo)
};

// Starts expeditions in one call instead of one StartExpeditionReq for each.
// AutoStartExpeditionAllReq does so too, but has no fields at all.
struct StartExpeditionAllReq : DefaultReq {
    static constexpr auto path = "api/v1/User/StartExpeditionAll";
    std::optional<Records<ExpeditionAreaInfo>> expeditionAreaInfos;  // never set: the server knows who went last
    RECORD(StartExpeditionAllReq, expeditionAreaInfos)
};
struct StartExpeditionAllRes : DefaultRes {
    std::optional<Records<ExpeditionInfo>> expeditionInfos;  // only those that started; missing when none could
    QuestUpdateInfo questUpdateInfo;
    RECORD(StartExpeditionAllRes, expeditionInfos, questUpdateInfo)
};

struct AutoStartExpeditionAllReq : DefaultReq {
    static constexpr auto path = "api/v1/User/AutoStartExpeditionAll";
};
// Has the same fields as StartExpeditionAllRes, yet the types are unrelated, so a change to one
// has to be made in the other by hand.
struct AutoStartExpeditionAllRes : DefaultRes {
    std::optional<Records<ExpeditionInfo>> expeditionInfos;  // only those that started; missing when none could
    QuestUpdateInfo questUpdateInfo;
    RECORD(AutoStartExpeditionAllRes, expeditionInfos, questUpdateInfo)
};

// Claims a single expedition. Leaving both flags false makes it a plain claim; use_ticket adds to
// use_ads and does not replace the tid.
struct RewardExpeditionReq : DefaultReq {
    static constexpr auto path = "api/v1/User/RewardExpedition";
    int tid = 0;
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(RewardExpeditionReq, tid, use_ads, use_ticket)
};
struct RewardExpeditionRes : DefaultRes {
    // The expedition after the claim, as a single record to merge into the list that is held.
    Shared<ExpeditionInfo> expeditionInfo;
    Shared<AdInfo> adInfo;
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardExpeditionRes, expeditionInfo, adInfo, rewardResult, resourceInfos, questUpdateInfo)
};

struct RewardExpeditionAllReq : DefaultReq {
    static constexpr auto path = "api/v1/User/RewardExpeditionAll";
    // One pair of flags for the whole claim: the choice of advertisement cannot differ from one
    // expedition to the next, and the answer holds one adInfo to match.
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(RewardExpeditionAllReq, use_ads, use_ticket)
};
struct RewardExpeditionAllRes : DefaultRes {
    // Not optional, unlike the lists in the answers to the two calls that start expeditions. Here
    // an empty list is how "none" looks, and there is no missing list to test for.
    Records<ExpeditionInfo> expeditionInfos;
    Shared<AdInfo> adInfo;
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardExpeditionAllRes, expeditionInfos, adInfo, rewardResult, resourceInfos, questUpdateInfo)
};

// ---- Idle hours, roulette and buffs ----

// The login has granted what the hours away earned; this grants it once more, for an advertisement.
struct IdleRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/User/IdleReward";
    // Stands alone, without use_ads, because this call is about an advertisement anyway: false
    // means that it was watched, true that it was skipped.
    bool use_ticket = false;
    RECORD(IdleRewardReq, use_ticket)
};
struct IdleRewardRes : DefaultRes {
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    // Holds what was granted a second time; the first grant came with the login and is not
    // repeated here.
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(IdleRewardRes, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};

// Does not name a field of the wheel. The server draws it and returns it as index, so the wheel
// can only be brought to its stop once the answer is in.
struct RouletteReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/Roulette";
    bool use_ticket = false;
    RECORD(RouletteReq, use_ticket)
};
struct RouletteRes : DefaultRes {
    int index = 0;          // the field that was won, from 0
    int64_t last_time = 0;  // when the next spin is allowed
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RouletteRes, index, last_time, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};

// Switches on one buff by its tid. There is no use_ads, so use_ticket alone tells a skipped
// advertisement from a watched one.
struct ActiveAdBuffReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/ActiveAdBuff";
    int buff_tid = 0;
    bool use_ticket = false;
    RECORD(ActiveAdBuffReq, buff_tid, use_ticket)
};
struct ActiveAdBuffRes : DefaultRes {
    // The state of the buff, not an AdInfo as in the other advertisement answers. There is no
    // RewardResult either: the buff is what the player gets.
    Shared<AdBuffInfo> adBuffInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ActiveAdBuffRes, adBuffInfo, resourceInfos, questUpdateInfo)
};

struct GetTodayHottimeBuffReq : DefaultReq {
    static constexpr auto path = "api/v1/User/GetTodayHottimeBuff";
};
struct GetTodayHottimeBuffRes : DefaultRes {
    // Counting on from Sunday, 1 is Monday and 3 is Wednesday.
    int dow = 0;  // 0 is Sunday
    // The buffs for that one weekday. A client that stays open past midnight has to ask again to
    // get those of the next day.
    Records<HotTimeBuffInfo> buffInfos;
    RECORD(GetTodayHottimeBuffRes, dow, buffInfos)
};
