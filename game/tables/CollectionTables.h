// What the player collects: artifacts, stickers and puzzles.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/core/util/UserStatType.h"
#include "game/tables/RewardList.h"

struct tc_artifact {
    int TID = 0;
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    int OPTION_COUNT = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    std::vector<int> DEC_REWARD_TYPE;
    std::vector<int> DEC_REWARD_SUB_TYPE;
    std::vector<BigInteger> DEC_REWARD_VALUE;
    std::string DESC;
    RECORD(tc_artifact, TID, NAME, TIER, GRADE, OPTION_COUNT, STAT_TYPE, STAT_VALUE, DEC_REWARD_TYPE,
           DEC_REWARD_SUB_TYPE, DEC_REWARD_VALUE, DESC)
    TABLE_KEY(TID)

    std::vector<RewardInfo> DecompositionRewards() const {
        return RewardList(DEC_REWARD_TYPE, DEC_REWARD_SUB_TYPE, DEC_REWARD_VALUE);
    }
};

struct tc_artifact_option_value {
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float MIN_VALUE = 0;
    float MAX_VALUE = 0;
    int DIVIDE_COUNT = 0;
    int PROB = 0;
    int MAX_COUNT = 0;
    RECORD(tc_artifact_option_value, TIER, STAT_TYPE, MIN_VALUE, MAX_VALUE, DIVIDE_COUNT, PROB, MAX_COUNT)
    TABLE_KEY(TIER, STAT_TYPE)
};

struct tc_limit_count {
    eLimitType LIMIT_TYPE{};
    int DEFAULT_COUNT = 0;
    int COUNT_PER_EXPAND = 0;
    int MAX_EXPAND_COUNT = 0;
    int DIA_COST = 0;
    RECORD(tc_limit_count, LIMIT_TYPE, DEFAULT_COUNT, COUNT_PER_EXPAND, MAX_EXPAND_COUNT, DIA_COST)
    TABLE_KEY(LIMIT_TYPE)
};

struct tc_sticker {
    int TID = 0;
    int TIER = 0;
    int STAT_TYPE = 0;
    float STAT_VALUE = 0;
    std::string NAME;
    std::string DESC;
    RECORD(tc_sticker, TID, TIER, STAT_TYPE, STAT_VALUE, NAME, DESC)
    TABLE_KEY(TID)
};

struct tc_sticker_collect {
    int TID = 0;
    int CATEGORY = 0;
    std::vector<int> STICKER;
    int STAT_TYPE = 0;
    float STAT_VALUE = 0;
    std::string NAME;
    std::string DESC;
    RECORD(tc_sticker_collect, TID, CATEGORY, STICKER, STAT_TYPE, STAT_VALUE, NAME, DESC)
    TABLE_KEY(TID)
};

struct tc_sticker_collect_category {
    int CATEGORY = 0;
    std::string NAME;
    RECORD(tc_sticker_collect_category, CATEGORY, NAME)
    TABLE_KEY(CATEGORY)
};

struct tc_puzzle {
    int TID = 0;
    std::string NAME;
    std::vector<int> ICONS;
    RECORD(tc_puzzle, TID, NAME, ICONS)
    TABLE_KEY(TID)
};

struct tc_puzzle_stat {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    float STAT_ADD_VALUE = 0;
    RECORD(tc_puzzle_stat, TID, TIER, STAT_TYPE, STAT_VALUE, STAT_ADD_VALUE)
    TABLE_KEY(TID, TIER)
};

struct tc_puzzle_piece {
    int TID = 0;
    std::string NAME;
    int PUZZLE_TID = 0;
    int SLOT = 0;
    int TIER = 0;
    int MAX_ENCHANT = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    float STAT_ADD_VALUE = 0;
    int ICON = 0;
    std::string DESC;
    RECORD(tc_puzzle_piece, TID, NAME, PUZZLE_TID, SLOT, TIER, MAX_ENCHANT, STAT_TYPE, STAT_VALUE, STAT_ADD_VALUE, ICON,
           DESC)
    TABLE_KEY(TID)
};

struct tc_puzzle_piece_enchant {
    int TIER = 0;
    eSubTypeResource NEED_COST_TYPE{};
    BigInteger NEED_BASE_COST;
    BigInteger NEED_INCREMENT_COST;
    RECORD(tc_puzzle_piece_enchant, TIER, NEED_COST_TYPE, NEED_BASE_COST, NEED_INCREMENT_COST)
    TABLE_KEY(TIER)
};

struct tc_puzzle_piece_breaklimit {
    int TIER = 0;
    int BREAKLIMIT = 0;
    int64_t NEED_COST = 0;
    RECORD(tc_puzzle_piece_breaklimit, TIER, BREAKLIMIT, NEED_COST)
    TABLE_KEY(TIER, BREAKLIMIT)
};
