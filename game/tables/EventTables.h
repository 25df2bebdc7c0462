// The events that run for a limited time.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/tables/RewardList.h"

struct tc_event_random_shop {
    int CATEGORY = 0;
    int SHOP_TID = 0;
    std::string NAME;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t REWARD_VALUE = 0;
    int BUY_LIMIT = 0;
    int PROB = 0;
    RECORD(tc_event_random_shop, CATEGORY, SHOP_TID, NAME, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT, PROB)
    TABLE_LIST_KEY(CATEGORY)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_marble_event_reward {
    int TID = 0;
    int FINISH = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int PROB = 0;
    RECORD(tc_marble_event_reward, TID, FINISH, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, PROB)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_alphabet_event_reward {
    int TID = 0;
    int CATEGORY = 0;
    std::vector<int> WORDS_1;
    std::vector<int> WORDS_2;
    int BUY_TYPE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_alphabet_event_reward, TID, CATEGORY, WORDS_1, WORDS_2, BUY_TYPE, REWARD_TYPE, REWARD_SUB_TYPE,
           REWARD_VALUE)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_treasure_event_reward {
    int LEVEL = 0;
    std::vector<int> TREASURE;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::vector<int> LEVEL_REWARD_TYPE;
    std::vector<int> LEVEL_REWARD_SUB_TYPE;
    std::vector<BigInteger> LEVEL_REWARD_VALUE;
    RECORD(tc_treasure_event_reward, LEVEL, TREASURE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, LEVEL_REWARD_TYPE,
           LEVEL_REWARD_SUB_TYPE, LEVEL_REWARD_VALUE)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    std::vector<RewardInfo> LevelRewards() const {
        return RewardList(LEVEL_REWARD_TYPE, LEVEL_REWARD_SUB_TYPE, LEVEL_REWARD_VALUE);
    }
};
