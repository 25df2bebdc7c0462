// The arena, where players fight the teams of others.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/tables/RewardList.h"

struct tc_pvp_tier {
    int TIER = 0;
    int SCORE_MIN = 0;
    int SCORE_MAX = 0;
    std::string NAME;
    int MATCHING_HIGH = 0;
    int MATCHING_LOW = 0;
    int MATCHING_COUNT = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int ICON = 0;
    int RESET_TIER = 0;
    RECORD(tc_pvp_tier, TIER, SCORE_MIN, SCORE_MAX, NAME, MATCHING_HIGH, MATCHING_LOW, MATCHING_COUNT, REWARD_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, ICON, RESET_TIER)
    TABLE_KEY(TIER)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_pvp_correct {
    int TEAM = 0;
    int USE_SKILL_COUNT = 0;
    float DAMAGE = 0;
    RECORD(tc_pvp_correct, TEAM, USE_SKILL_COUNT, DAMAGE)
    TABLE_KEY(TEAM, USE_SKILL_COUNT)
};

struct tc_pvp_war_cry {
    int LEVEL = 0;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    BigInteger COST;
    RECORD(tc_pvp_war_cry, LEVEL, STAT_TYPE, STAT_VALUE, COST)
    TABLE_KEY(LEVEL)
};
