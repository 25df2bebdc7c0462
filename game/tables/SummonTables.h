// Summons: their levels and chances, and the events that favour one hero or butler.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

struct tc_summon {
    eSummonType TYPE{};
    int LEVEL = 0;
    int COUNT = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int TIER_1 = 0;
    int TIER_2 = 0;
    int TIER_3 = 0;
    int TIER_4 = 0;
    int TIER_5 = 0;
    int TIER_6 = 0;
    int TIER_7 = 0;
    int TIER_1_BOX = 0;
    int TIER_2_BOX = 0;
    int TIER_3_BOX = 0;
    int TIER_4_BOX = 0;
    int TIER_5_BOX = 0;
    int TIER_6_BOX = 0;
    int TIER_7_BOX = 0;
    RECORD(tc_summon, TYPE, LEVEL, COUNT, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, TIER_1, TIER_2, TIER_3, TIER_4,
           TIER_5, TIER_6, TIER_7, TIER_1_BOX, TIER_2_BOX, TIER_3_BOX, TIER_4_BOX, TIER_5_BOX, TIER_6_BOX, TIER_7_BOX)
    TABLE_KEY(TYPE, LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_rate_up_summon {
    int TID = 0;
    int SUMMON_TID = 0;
    int SUMMON_RANDOM_BOX_TIER_6 = 0;
    int SUMMON_RANDOM_BOX_TIER_7 = 0;
    std::vector<int> REWARD_POINT;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_rate_up_summon, TID, SUMMON_TID, SUMMON_RANDOM_BOX_TIER_6, SUMMON_RANDOM_BOX_TIER_7, REWARD_POINT,
           REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};
