// Where players and clans stand against each other, and what a season gives them.
#pragma once

#include "game/records/Clans.h"

// ---- Rows of rankings; the first has rank 1 ----

struct RankInfo {
    eRankType type{};
    int64_t uid = 0;
    std::string nick;
    double point = 0;
    int64_t rank = 0;
    UserViewInfo viewInfo;
    RECORD(RankInfo, type, uid, nick, point, rank, viewInfo)
};

struct SeasonRankInfo {
    eSeasonRankType type{};
    int64_t uid = 0;
    std::string nick;
    double point = 0;
    int64_t rank = 0;
    UserViewInfo viewInfo;
    RECORD(SeasonRankInfo, type, uid, nick, point, rank, viewInfo)
};

struct ClanRankInfo {
    eClanRankType type{};
    double point = 0;
    int64_t rank = 0;
    Shared<ClanSimpleInfo> clanSimpleInfo;
    RECORD(ClanRankInfo, type, point, rank, clanSimpleInfo)
};

struct SeasonRankMyScoreInfo {
    double point = 0;
    int64_t date = 0;
    RECORD(SeasonRankMyScoreInfo, point, date)
};

// ---- Season rank and clan raid: steps of rewards are taken one after another ----

struct UserSeasonRankInfo {
    int64_t targetSeasonUnixEndDate = 0;
    int targetSeasonScheduleStep = 0;  // chooses the season's rewards
    int64_t targetGroupUnixEndDate = 0;
    std::vector<eSeasonRankType> rewardedSeasonRankTypes;
    int playCount = 0;
    int rewardedPlayCountStep = 0;
    int rewardedTierStep = 0;
    int prevSeasonScheduleStep = 0;
    int rewardedTierStepPrevSeason = 0;
    double best_score = 0;
    RECORD(UserSeasonRankInfo, targetSeasonUnixEndDate, targetSeasonScheduleStep, targetGroupUnixEndDate,
           rewardedSeasonRankTypes, playCount, rewardedPlayCountStep, rewardedTierStep, prevSeasonScheduleStep,
           rewardedTierStepPrevSeason, best_score)
};

struct MyClanRaidSocreInfo {
    int week = 0;
    int64_t clan_uid = 0;
    double score = 0;
    DateTime cur_time;
    RECORD(MyClanRaidSocreInfo, week, clan_uid, score, cur_time)
};

// The week chooses the boss.
struct UserClanRaidInfo {
    int week = 0;
    int playCount = 0;
    int rewardedPlayCountStep = 0;
    double best_score = 0;
    Records<MyClanRaidSocreInfo> scoreInfos;
    bool weekly_clan_raid_reward_flag = false;
    RECORD(UserClanRaidInfo, week, playCount, rewardedPlayCountStep, best_score, scoreInfos,
           weekly_clan_raid_reward_flag)
};

struct CaveRankTransferInfo {
    DateTime last_transfer_date;
    RECORD(CaveRankTransferInfo, last_transfer_date)
};

// ---- Season passes and steps of events ----

// A pass that runs for a time.
struct SeasonPassInfo {
    int pass_tid = 0;
    DateTime start_date;
    DateTime end_date;
    RECORD(SeasonPassInfo, pass_tid, start_date, end_date)
};

// How far the player is on a pass, and the steps whose free and paid rewards were taken.
struct UserSeasonPassInfo {
    int pass_tid = 0;
    int64_t refresh_date = 0;
    std::vector<int> rewarded_free_reward_step;
    std::vector<int> rewarded_paid_reward_step;
    int64_t pass_point = 0;

    // Starts the pass over.
    void Reset() {
        rewarded_free_reward_step.clear();
        rewarded_paid_reward_step.clear();
        pass_point = 0;
    }

    RECORD(UserSeasonPassInfo, pass_tid, refresh_date, rewarded_free_reward_step, rewarded_paid_reward_step, pass_point)
};

// An event that rewards what the player holds of a resource.
struct HaveResourceEventInfo {
    int group_id = 0;
    int rewarded_step = 0;
    RECORD(HaveResourceEventInfo, group_id, rewarded_step)
};

// ---- Groups of players who compete among themselves ----

struct NewbieChannelInfo {
    int channel_id = 0;
    int64_t expire_date = 0;
    RECORD(NewbieChannelInfo, channel_id, expire_date)
};

// The reward waits between the two dates.
struct SPRankChannelInfo {
    int open_tid = 0;
    int channel_id = 0;
    int64_t event_expire_date = 0;
    int64_t reward_expire_date = 0;
    RECORD(SPRankChannelInfo, open_tid, channel_id, event_expire_date, reward_expire_date)
};
