// Summons: their levels and chances, and the events that favour one hero or butler.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

struct tc_rate_up_summon;

// One level of one kind of summon. A draw picks a tier by the weights TIER_n, then a thing from that tier's random box.
// The rate-up kinds have rows of their own, but share the player's level with the matching ordinary kind.
struct tc_summon {
    eSummonType TYPE{};
    int LEVEL = 0;
    int COUNT = 0;                 // draws from this level to the next
    std::vector<int> REWARD_TYPE;  // for reaching this level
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
    struct Tier {
        int tier = 0;
        int weight = 0;
        float percent = 0;
        int box = 0;
        bool operator==(const Tier&) const = default;
    };
    // The tiers that can be drawn, during this event if one is given.
    std::vector<Tier> Tiers(const tc_rate_up_summon* event = nullptr) const;
    bool IsLastLevel() const;

    // The cost of `count` draws of a kind; no value if the constants don't define it.
    static std::optional<ResourceInfo> Cost(eSummonType type, int count);
    static eSubTypeResource Ticket(eSummonType type) {
        return eSubTypeResource(int(eSubTypeResource::ticket_summon_weapon) + int(type));
    }
};

// An event whose boxes take the place of those of the highest tiers. Each of its draws earns a point towards its rewards.
struct tc_rate_up_summon {
    int TID = 0;
    int SUMMON_TID = 0;  // the hero card, or below 1000 the butler
    int SUMMON_RANDOM_BOX_TIER_6 = 0;
    int SUMMON_RANDOM_BOX_TIER_7 = 0;  // for heroes only
    std::vector<int> REWARD_POINT;     // the points needed for each reward, ascending
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_rate_up_summon, TID, SUMMON_TID, SUMMON_RANDOM_BOX_TIER_6, SUMMON_RANDOM_BOX_TIER_7, REWARD_POINT,
           REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    eSummonType SummonType() const { return SUMMON_TID < 1000 ? eSummonType::limit_ruzaz : eSummonType::limit_player; }
    // How many of the rewards these points have earned.
    int StepsReached(int points) const;
};

// The exchange value of the spare cards of a hero at his last limit break. Each unit gives one rate-up summon ticket.
struct PlayerCardExchange {
    int units = 0;
    int cards = 0;  // the cards used up; the remainder is kept

    static PlayerCardExchange Of(const struct PlayerInfo& hero);
};
