// Rewards beside the battle: expeditions, the roulette and the events for gathering a resource.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

struct tc_expedition {
    int TID = 0;
    int TYPE = 0;
    std::string NAME;
    int MEMBER = 0;
    std::vector<int> RUZAZ_BONUS;
    int BONUS_RATE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<int64_t> REWARD_VALUE;
    std::vector<int> INTERVAL_REWARD_TYPE;
    std::vector<int> INTERVAL_REWARD_SUB_TYPE;
    std::vector<int64_t> INTERVAL_REWARD_VALUE;
    int INTERVAL_REWARD = 0;
    int MAX_REWARD_TIME = 0;
    int UNLOCK = 0;
    RECORD(tc_expedition, TID, TYPE, NAME, MEMBER, RUZAZ_BONUS, BONUS_RATE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE,
           INTERVAL_REWARD_TYPE, INTERVAL_REWARD_SUB_TYPE, INTERVAL_REWARD_VALUE, INTERVAL_REWARD, MAX_REWARD_TIME,
           UNLOCK)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    std::vector<RewardInfo> IntervalRewards() const {
        return RewardList(INTERVAL_REWARD_TYPE, INTERVAL_REWARD_SUB_TYPE, INTERVAL_REWARD_VALUE);
    }
};

struct tc_roulette {
    int TID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t REWARD_VALUE = 0;
    int PROB = 0;
    std::string DESC;
    RECORD(tc_roulette, TID, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, PROB, DESC)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_have_resource_event {
    int GROUP_ID = 0;
    int STEP = 0;
    eSubTypeResource NEED_RESOURCE_TYPE{};
    int64_t NEED_VALUE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_have_resource_event, GROUP_ID, STEP, NEED_RESOURCE_TYPE, NEED_VALUE, REWARD_TYPE, REWARD_SUB_TYPE,
           REWARD_VALUE)
    TABLE_LIST_KEY(GROUP_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};
