// The events that run for a limited time.
#pragma once

#include <map>

#include "engine/math/BigInteger.h"
#include "game/records/Events.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"

// A prize of the event's lottery. Each draw gives one of those that are left.
struct tc_event_random_shop {
    int CATEGORY = 0;  // the event's shop_category
    int SHOP_TID = 0;
    std::string NAME;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t REWARD_VALUE = 0;
    int BUY_LIMIT = 0;  // how many there are in a season
    int PROB = 0;       // its weight in a draw
    RECORD(tc_event_random_shop, CATEGORY, SHOP_TID, NAME, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT, PROB)
    TABLE_LIST_KEY(CATEGORY)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    // How many the player can still win.
    int Left(const Records<RandomShopBuyLimitInfo>& won) const;
};

// A square of the event's board, in the order of the table, or by its id the reward for laps or for rolls.
struct tc_marble_event_reward {
    int TID = 0;
    int FINISH = 0;                // the laps or rolls that it takes
    std::vector<int> REWARD_TYPE;  // -1 for a square without a prize
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int PROB = 0;  // a square's weight among those that a roll can reach
    RECORD(tc_marble_event_reward, TID, FINISH, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, PROB)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const;
    enum class Kind { Square, Laps, Rolls };
    Kind GetKind() const { return TID < 10000 ? Kind::Square : TID < 20000 ? Kind::Laps : Kind::Rolls; }
    // For the lap and roll rewards: whether the goal is reached, and whether the reward has been claimed.
    bool IsReached(const FixedTimeEventMarbleInfo& board) const;
    bool IsReceived(const FixedTimeEventMarbleInfo& board) const;
};

// A reward for the letters of one or two words.
struct tc_alphabet_event_reward {
    int TID = 0;
    int CATEGORY = 0;          // the event's shop_category
    std::vector<int> WORDS_1;  // 1 for A to 26 for Z
    std::vector<int> WORDS_2;  // 0 for no second word
    int BUY_TYPE = 0;          // how often in a season; 0 for no limit
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_alphabet_event_reward, TID, CATEGORY, WORDS_1, WORDS_2, BUY_TYPE, REWARD_TYPE, REWARD_SUB_TYPE,
           REWARD_VALUE)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    // How many of each letter it takes.
    std::map<eSubTypeResource, int> Letters() const;
    // How often the player has claimed it, and whether the limit is reached.
    int Claimed(const FixedTimeEventAlphabetInfo& info) const;
    bool IsUsedUp(const FixedTimeEventAlphabetInfo& info) const { return BUY_TYPE > 0 && Claimed(info) >= BUY_TYPE; }
};

// A level of the treasure hunt. Each of its boxes holds another of its rewards; the first of those is the treasure, which
// earns the level's own reward and opens the next level.
struct tc_treasure_event_reward {
    int LEVEL = 0;
    std::vector<int> TREASURE;  // the places at which boxes stand, from 0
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
    static constexpr int TREASURE_PRIZE = 0;
};
