// Clans: their levels, emblems, rankings and raids.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/DateTime.h"
#include "game/util/Enums.h"

// The levels of a clan, which grows by the clan points that its members get.
struct tc_clan_exp {
    int LEVEL = 0;
    int64_t EXP = 0;              // from this level to the next
    int64_t ACCUMULATED_EXP = 0;  // computed, not a column: the sum up to this level
    int MEMBER_COUNT = 0;         // how many members a clan of this level can have
    RECORD(tc_clan_exp, LEVEL, EXP, MEMBER_COUNT)
    TABLE_KEY(LEVEL)
};

// The two halves of an emblem.
struct tc_clan_icon {
    int TID = 0;
    std::string NAME;
    int TYPE = 0;  // 0 an icon, 1 a frame around it
    int LEVEL = 0;
    std::string DESC;
    RECORD(tc_clan_icon, TID, NAME, TYPE, LEVEL, DESC)
    TABLE_KEY(TID)

    bool IsFrame() const { return TYPE != 0; }
};

// What each member can claim for the clan's rank of last week.
struct tc_clan_rank_reward {
    eClanRankType RANK_TYPE{};
    int RANK_MIN = 0;
    int RANK_MAX = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_clan_rank_reward, RANK_TYPE, RANK_MIN, RANK_MAX, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(RANK_TYPE)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The bosses of the raid, which take turns week by week.
struct tc_clan_raid_boss {
    int WEEK = 0;
    int BOSS_TID = 0;
    RECORD(tc_clan_raid_boss, WEEK, BOSS_TID)
    TABLE_KEY(WEEK)

    // The boss's position in the rotation on this day, counted from 1.
    static int WeekAt(DateTime day);
};

// A reward for a number of raids in one week. The steps are claimed in order.
struct tc_clan_raid_play_reward {
    int STEP = 0;
    int PLAY_COUNT = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_clan_raid_play_reward, STEP, PLAY_COUNT, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The reward that is mailed to a week's raid participants for their clan's rank.
struct tc_clan_raid_rank_reward {
    int RANK_MIN = 0;
    int RANK_MAX = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int MEMBER_REWARD_ID = 0;  // in tc_clan_raid_member_rank_reward
    RECORD(tc_clan_raid_rank_reward, RANK_MIN, RANK_MAX, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, MEMBER_REWARD_ID)
    TABLE_LIST_KEY(RANK_MIN)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The additional reward for a participant's rank within the clan.
struct tc_clan_raid_member_rank_reward {
    int ID = 0;
    int RANK_MIN = 0;
    int RANK_MAX = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_clan_raid_member_rank_reward, ID, RANK_MIN, RANK_MAX, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};
