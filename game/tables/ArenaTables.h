// The arena, where players fight the teams of others.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"

// A band of scores. Its reward is given once, for having reached it.
struct tc_pvp_tier {
    int TIER = 0;
    int SCORE_MIN = 0;
    int SCORE_MAX = 0;
    std::string NAME;
    // Matchmaking: how far above and below opponents may be, and the least number of candidates.
    int MATCHING_HIGH = 0;
    int MATCHING_LOW = 0;
    int MATCHING_COUNT = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int ICON = 0;
    int RESET_TIER = 0;  // next week the player starts at the bottom of this tier
    RECORD(tc_pvp_tier, TIER, SCORE_MIN, SCORE_MAX, NAME, MATCHING_HIGH, MATCHING_LOW, MATCHING_COUNT, REWARD_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, ICON, RESET_TIER)
    TABLE_KEY(TIER)

    // The tier of a score, or the lowest. The top one is only for the first three ranks. Throws on an empty table.
    static const tc_pvp_tier& Of(double score, int64_t rank = 0);
    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The damage multiplier in the arena, by how many skills a team has used.
struct tc_pvp_correct {
    int TEAM = 0;  // 0 the player's, 1 the opponent's
    int USE_SKILL_COUNT = 0;
    float DAMAGE = 0;
    RECORD(tc_pvp_correct, TEAM, USE_SKILL_COUNT, DAMAGE)
    TABLE_KEY(TEAM, USE_SKILL_COUNT)

    // Without a row for the count, the team's last one holds; 1 when it has none.
    static float Factor(int team, int skillsUsed);
};

// The levels of the war cry. Only the stats of the one that is reached count.
struct tc_pvp_war_cry {
    int LEVEL = 0;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    BigInteger COST;  // arena stones to reach this level
    RECORD(tc_pvp_war_cry, LEVEL, STAT_TYPE, STAT_VALUE, COST)
    TABLE_KEY(LEVEL)
};
