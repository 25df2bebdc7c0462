// The rankings of players and what they pay.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/DateTime.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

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

struct tc_special_rank {
    int TID = 0;
    DateTime START_DATE;
    int EVENT_DAY = 0;
    int REWARD_DAY = 0;
    int REWARD_TYPE = 0;
    int QUEST_CATEGORY_ID = 0;
    eSubTypeResource RESOURCE_TYPE{};
    std::string NAME;
    std::string DESC;
    int BANNER = 0;
    RECORD(tc_special_rank, TID, START_DATE, EVENT_DAY, REWARD_DAY, REWARD_TYPE, QUEST_CATEGORY_ID, RESOURCE_TYPE, NAME,
           DESC, BANNER)
    TABLE_KEY(TID)
};

struct tc_season_rank_schedule {
    int STEP = 0;
    int MOB_TID = 0;
    int BG_TID = 0;
    int UI_BG = 0;
    std::string NAME;
    RECORD(tc_season_rank_schedule, STEP, MOB_TID, BG_TID, UI_BG, NAME)
    TABLE_KEY(STEP)
};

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

struct tc_season_rank_tier_reward {
    int SCHEDULE_STEP = 0;
    int TIER = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_season_rank_tier_reward, SCHEDULE_STEP, TIER, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(SCHEDULE_STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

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
