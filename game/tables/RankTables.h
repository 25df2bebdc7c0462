// The rankings of players and what they pay.
#pragma once

#include <algorithm>

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/DateTime.h"
#include "game/util/Enums.h"

// Finds the row whose RANK_MIN to RANK_MAX contains this rank; null if there is none.
template <class Bands>
auto BandOf(const Bands& bands, int64_t rank) {
    auto band = std::ranges::find_if(bands, [&](auto& row) { return row->RANK_MIN <= rank && rank <= row->RANK_MAX; });
    return band == bands.end() ? nullptr : *band;
}

// What a rank pays when its ranking has ended.
struct tc_rank_reward {
    eRankType RANK_TYPE{};
    int RANK_MIN = 0;
    int RANK_MAX = 0;
    int DIV_TYPE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_rank_reward, RANK_TYPE, RANK_MIN, RANK_MAX, DIV_TYPE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(RANK_TYPE)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A race for points from quests of its own. It begins anew after its days of rewards, until a later one starts.
struct tc_special_rank {
    int TID = 0;
    DateTime START_DATE;
    int EVENT_DAY = 0;    // days in which points count
    int REWARD_DAY = 0;   // days after that in which the reward can be claimed
    int REWARD_TYPE = 0;  // the RANK_TYPE of its bands in tc_rank_reward
    int QUEST_CATEGORY_ID = 0;
    eSubTypeResource RESOURCE_TYPE{};  // its points
    std::string NAME;
    std::string DESC;
    int BANNER = 0;
    RECORD(tc_special_rank, TID, START_DATE, EVENT_DAY, REWARD_DAY, REWARD_TYPE, QUEST_CATEGORY_ID, RESOURCE_TYPE, NAME,
           DESC, BANNER)
    TABLE_KEY(TID)
};

// The bosses of the season rank, which take turns season by season.
struct tc_season_rank_schedule {
    int STEP = 0;
    int MOB_TID = 0;
    int BG_TID = 0;
    int UI_BG = 0;
    std::string NAME;
    RECORD(tc_season_rank_schedule, STEP, MOB_TID, BG_TID, UI_BG, NAME)
    TABLE_KEY(STEP)
};

// The reward that is sent after a round, for the rank within a tier's group.
struct tc_season_rank_reward {
    int STEP = 0;
    int TIER = 0;
    int RANK_MIN = 0;
    int RANK_MAX = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_season_rank_reward, STEP, TIER, RANK_MIN, RANK_MAX, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(STEP, TIER)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// What is sent once in a season for having reached a tier.
struct tc_season_rank_tier_reward {
    int SCHEDULE_STEP = 0;
    int TIER = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_season_rank_tier_reward, SCHEDULE_STEP, TIER, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(SCHEDULE_STEP)

    // The rows of a season; those of step 0 when it has none of its own.
    static std::vector<Shared<const tc_season_rank_tier_reward>> Of(int step);
    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A reward for a number of fights in one season. The steps are claimed in order.
struct tc_season_rank_play_reward {
    int STEP = 0;
    int PLAY_COUNT = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_season_rank_play_reward, STEP, PLAY_COUNT, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};
