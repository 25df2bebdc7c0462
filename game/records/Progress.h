// How far the player is: stages, contents, expeditions, attendance, the arena, and the buffs that run.
#pragma once

#include "game/records/Quests.h"
#include "game/records/Shop.h"
#include "game/util/UserStatType.h"

// ---- Stages and contents ----

// What the heroes earned while the player was away.
struct IdleRewardInfo {
    int acc_minute = 0;
    Records<RewardInfo> rewardInfos;

    void Reset() {
        acc_minute = 0;
        rewardInfos.clear();
    }

    RECORD(IdleRewardInfo, acc_minute, rewardInfos)
};

struct UserStageInfo {
    int64_t basic_stage_reward_last = 0;
    int64_t blr = 0;   // used only by the server; the client just keeps it
    int64_t blrr = 0;  // likewise
    int cur_stage_id = 1;
    int clear_stage_id = 0;  // the highest cleared stage; 0 before the first
    int64_t ads_reward_count = 0;
    int ads_clear_stage_id = 0;
    ::IdleRewardInfo IdleRewardInfo;
    // The rewards of the day or week that were taken.
    bool daily_stage_reward_flag = false;
    bool weekly_gamecenter_reward_flag = false;
    int weekly_gamecenter_stage = 0;
    bool daily_clandungeon_reward_flag = false;
    bool weekly_clan_exp_reward_flag = false;
    RECORD(UserStageInfo, basic_stage_reward_last, blr, blrr, cur_stage_id, clear_stage_id, ads_reward_count,
           ads_clear_stage_id, IdleRewardInfo, daily_stage_reward_flag, weekly_gamecenter_reward_flag,
           weekly_gamecenter_stage, daily_clandungeon_reward_flag, weekly_clan_exp_reward_flag)
};

// The highest level cleared in a game mode, and the best score there.
struct ContentInfo {
    eContentType type{};
    int level = 0;
    BigInteger strValue;

    const BigInteger& GetValue() const { return strValue; }
    void SetValue(BigInteger value) { strValue = std::move(value); }

    RECORD(ContentInfo, type, level, strValue)
};

// Whether the presentation of a newly unlocked content was shown.
struct OpenContentInfo {
    int id = 0;  // eLimitContentsType
    bool play = false;
    RECORD(OpenContentInfo, id, play)
};

// An area to which butlers are sent.
struct ExpeditionInfo {
    int tid = 0;
    std::vector<int> ruzazInfos;
    int64_t start_date = 0;
    bool start = false;
    int64_t reward_count = 0;
    RECORD(ExpeditionInfo, tid, ruzazInfos, start_date, start, reward_count)
};

// The butlers that the player wants to send to an area.
struct ExpeditionAreaInfo {
    int tid = 0;
    std::vector<int> ruzazInfos;
    int need_member = 0;
    RECORD(ExpeditionAreaInfo, tid, ruzazInfos, need_member)
};

struct UserQuestInfo {
    int64_t last_quest_update_date = 0;
    Records<QuestInfo> questInfos;
    Records<QuestInfo> eventQuestInfos;
    int64_t new_user_quest_start_date = 0;
    RECORD(UserQuestInfo, last_quest_update_date, questInfos, eventQuestInfos, new_user_quest_start_date)
};

// Which mails, notices and clan presents reached the player, and whose rewards were taken.
struct UserMailInfo {
    std::vector<int64_t> rewarded_gm_notice_uid;
    int64_t max_mail_uid = 0;
    int max_lock_mail_tid = -1;
    int64_t daily_reward_date = 0;
    std::vector<int64_t> rewarded_notice_uid;
    std::vector<int64_t> rewarded_daily_push_uids;
    int64_t last_my_clan_uid = 0;
    int64_t max_rewarded_clan_present_uid = 0;
    int64_t max_clan_present_uid = 0;
    RECORD(UserMailInfo, rewarded_gm_notice_uid, max_mail_uid, max_lock_mail_tid, daily_reward_date,
           rewarded_notice_uid, rewarded_daily_push_uids, last_my_clan_uid, max_rewarded_clan_present_uid,
           max_clan_present_uid)
};

struct PlayConditionInfo {
    std::string binary_get_weapon_by_tier = "0000000";
    std::string binary_get_chrish_by_tier = "0000000";
    RECORD(PlayConditionInfo, binary_get_weapon_by_tier, binary_get_chrish_by_tier)
};

// ---- Attendance: a board runs for a time, and the player steps on it once a day ----

struct AttendanceInfo {
    int attendance_tid = 0;
    DateTime start_date;
    DateTime end_date;
    RECORD(AttendanceInfo, attendance_tid, start_date, end_date)
};

struct UserAttendanceInfo {
    int attendance_tid = 0;
    int group = 0;
    int attendance_step = 0;
    int reward_step = 0;
    int64_t refresh_date = 0;

    void Reset() { attendance_step = reward_step = 0; }

    RECORD(UserAttendanceInfo, attendance_tid, group, attendance_step, reward_step, refresh_date)
};

// ---- Arena and space police ----

struct PvpInfo {
    bool is_playing = false;
    int64_t target_uid = 0;
    int64_t last_date = 0;
    int week = 0;
    std::vector<int64_t> last_uids;
    bool reward_rank = false;
    int reward_tier = 0;  // the highest tier whose reward was taken
    int higher_tier = 0;  // the highest tier reached
    int win = 0;
    int lose = 0;
    int64_t last_score = 0;
    int open_step = 0;
    int preset = 0;
    RECORD(PvpInfo, is_playing, target_uid, last_date, week, last_uids, reward_rank, reward_tier, higher_tier, win,
           lose, last_score, open_step, preset)
};

struct SpacePoliceStepInfo {
    int step = 0;
    int level = 0;
    RECORD(SpacePoliceStepInfo, step, level)
};

struct SpacePoliceStatInfo {
    int step = 0;
    int index = 0;
    int level = 0;
    RECORD(SpacePoliceStatInfo, step, index, level)
};

struct SpacePoliceInfo {
    Records<SpacePoliceStepInfo> stepInfos;
    Records<SpacePoliceStatInfo> statInfos;
    RECORD(SpacePoliceInfo, stepInfos, statInfos)
};

// ---- Buffs and advertisements ----

// A buff that an advertisement gave.
struct AdBuffInfo {
    int buff_tid = 0;
    int64_t expire_date = 0;
    RECORD(AdBuffInfo, buff_tid, expire_date)
};

struct MainAdBuffInfo {
    int level = 1;
    int64_t kill_count = 0;
    RECORD(MainAdBuffInfo, level, kill_count)
};

// How many advertisements were watched today for one purpose.
struct AdInfo {
    eAdRewardType type{};
    int count = 0;
    RECORD(AdInfo, type, count)
};

// A buff of a skill, which only this client knows.
struct BuffInfo {
    int tid = 0;
    float remain_time = 0;  // seconds
    RECORD(BuffInfo, tid, remain_time)
};

// A buff that everybody has in certain hours of the day.
struct HotTimeBuffInfo {
    int startHour = 0;
    int endHour = 0;
    eUserStatType statType{};
    float statValue = 0;
    RECORD(HotTimeBuffInfo, startHour, endHour, statType, statValue)
};

struct UserDamageInfo {
    int type = 0;
    BigInteger damage;
    int64_t last_date = 0;
    RECORD(UserDamageInfo, type, damage, last_date)
};
