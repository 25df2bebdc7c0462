// The stats, and the ways to raise them that need no item: training, titles, the space police, limit stats.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/core/util/UserStatType.h"

struct tc_stat {
    eUserStatType STAT_TYPE{};
    std::string NAME;
    bool IS_PERCENT = false;
    std::string DESC;
    float INIT_VALUE = 0;
    int ICON = 0;
    int SORT = 0;
    int GROUP = 0;
    int EDITOR = 0;
    RECORD(tc_stat, STAT_TYPE, NAME, IS_PERCENT, DESC, INIT_VALUE, ICON, SORT, GROUP, EDITOR)
    TABLE_KEY(STAT_TYPE)
};

struct tc_stat_enchant {
    ePlayerType PLAYER_TYPE{};
    std::vector<int> STAT_TYPE;
    std::vector<float> INCREMENT;
    BigInteger INIT_COST;
    int UNLOCK_LV = 0;
    int MAX_LV = 0;
    RECORD(tc_stat_enchant, PLAYER_TYPE, STAT_TYPE, INCREMENT, INIT_COST, UNLOCK_LV, MAX_LV)
    TABLE_LIST_KEY(PLAYER_TYPE)
};

struct tc_stat_levelup {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float INCREMENT = 0;
    int MAX_LV = 0;
    int UNLOCK_TID = 0;
    int UNLOCK_LV = 0;
    int ICON = 0;
    RECORD(tc_stat_levelup, TID, TIER, STAT_TYPE, INCREMENT, MAX_LV, UNLOCK_TID, UNLOCK_LV, ICON)
    TABLE_KEY(TID)
};

struct tc_user_break_limit {
    int BREAK_LIMIT = 0;
    ePlayerType PLAYER_TYPE{};
    std::vector<int> STAT_TYPE;
    std::vector<float> INCREMENT_VALUE;
    eSubTypeResource COST_TYPE{};
    int64_t INIT_COST = 0;
    int64_t INCREMENT_COST = 0;
    int MAX_LV = 0;
    int INIT_PROB = 0;
    int DECREMENT_PROB = 0;
    std::string DESC;
    RECORD(tc_user_break_limit, BREAK_LIMIT, PLAYER_TYPE, STAT_TYPE, INCREMENT_VALUE, COST_TYPE, INIT_COST,
           INCREMENT_COST, MAX_LV, INIT_PROB, DECREMENT_PROB, DESC)
    TABLE_KEY(BREAK_LIMIT, PLAYER_TYPE)
};

struct tc_title {
    int TID = 0;
    int UNLOCK = 0;
    std::string NAME;
    RECORD(tc_title, TID, UNLOCK, NAME)
    TABLE_KEY(TID)
};

struct tc_title_stat_option {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    int PROB = 0;
    RECORD(tc_title_stat_option, TID, TIER, STAT_TYPE, STAT_VALUE, PROB)
    TABLE_KEY(TID)
};

struct tc_space_police_stat {
    int STEP = 0;
    int NEED_LEVEL = 0;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    std::vector<int> STAT_MAX_LEVEL;
    RECORD(tc_space_police_stat, STEP, NEED_LEVEL, STAT_TYPE, STAT_VALUE, STAT_MAX_LEVEL)
    TABLE_KEY(STEP)
};

struct tc_space_police_stat_enchant {
    int STEP = 0;
    int LEVEL = 0;
    BigInteger NEED_COST;
    RECORD(tc_space_police_stat_enchant, STEP, LEVEL, NEED_COST)
    TABLE_LIST_KEY(STEP)
};

struct tc_limit_stat {
    ePlayerType TYPE{};
    int INDEX = 0;
    int LEVEL = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    RECORD(tc_limit_stat, TYPE, INDEX, LEVEL, STAT_TYPE, STAT_VALUE)
    TABLE_KEY(TYPE, INDEX, LEVEL)
};

struct tc_limit_stat_levelup {
    int LEVEL = 0;
    BigInteger COST;
    RECORD(tc_limit_stat_levelup, LEVEL, COST)
    TABLE_KEY(LEVEL)
};
