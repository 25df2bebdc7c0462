// Rewards beside the battle: expeditions, the roulette and the events for gathering a resource.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/records/Ranks.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// An area to which butlers are sent. They earn its fixed rewards every ten minutes, and a random reward at intervals.
struct tc_expedition {
    int TID = 0;
    int TYPE = 0;  // the tab that lists it
    std::string NAME;
    int MEMBER = 0;                // how many butlers go
    std::vector<int> RUZAZ_BONUS;  // each of these butlers adds BONUS_RATE per cent
    int BONUS_RATE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<int64_t> REWARD_VALUE;
    std::vector<int> INTERVAL_REWARD_TYPE;
    std::vector<int> INTERVAL_REWARD_SUB_TYPE;
    std::vector<int64_t> INTERVAL_REWARD_VALUE;
    int INTERVAL_REWARD = 0;  // minutes for each draw among the INTERVAL_REWARD columns
    int MAX_REWARD_TIME = 0;  // minutes; a longer stay earns no more
    int UNLOCK = 0;           // the stage that has to be cleared
    RECORD(tc_expedition, TID, TYPE, NAME, MEMBER, RUZAZ_BONUS, BONUS_RATE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE,
           INTERVAL_REWARD_TYPE, INTERVAL_REWARD_SUB_TYPE, INTERVAL_REWARD_VALUE, INTERVAL_REWARD, MAX_REWARD_TIME,
           UNLOCK)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    std::vector<RewardInfo> IntervalRewards() const {
        return RewardList(INTERVAL_REWARD_TYPE, INTERVAL_REWARD_SUB_TYPE, INTERVAL_REWARD_VALUE);
    }

    static constexpr int periodMinutes = 10;
    bool IsOpen(int clear_stage_id) const { return clear_stage_id >= UNLOCK; }
    // The bonus of these butlers, in per cent.
    int Bonus(const std::vector<int>& butlers) const;
    // How many whole reward periods count for a stay of this length.
    int64_t Periods(int64_t seconds) const;
    // What these butlers earn for certain in so many periods, and how many chances are drawn.
    std::vector<RewardInfo> Yield(int64_t periods, const std::vector<int>& butlers) const;
    int64_t Draws(int64_t periods) const { return INTERVAL_REWARD > 0 ? periods * periodMinutes / INTERVAL_REWARD : 0; }
};

// One of the ten fields of the wheel, in their order around it.
struct tc_roulette {
    int TID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t REWARD_VALUE = 0;
    int PROB = 0;  // a weight
    std::string DESC;
    RECORD(tc_roulette, TID, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, PROB, DESC)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A step of a ladder: it pays once the player holds enough of a resource, which is not spent.
struct tc_have_resource_event {
    int GROUP_ID = 0;
    int STEP = 0;  // from 0
    eSubTypeResource NEED_RESOURCE_TYPE{};
    int64_t NEED_VALUE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_have_resource_event, GROUP_ID, STEP, NEED_RESOURCE_TYPE, NEED_VALUE, REWARD_TYPE, REWARD_SUB_TYPE,
           REWARD_VALUE)
    TABLE_LIST_KEY(GROUP_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    // The step of a ladder that the player claims next; null at its end.
    static Shared<const tc_have_resource_event> Next(int group, const Records<HaveResourceEventInfo>& claimed);
};
