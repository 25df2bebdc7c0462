// The stats, and the ways to raise them that need no item: training, titles, the space police, limit stats.
#pragma once

#include "game/tables/LevelPrice.h"
#include "game/tables/StatGain.h"
#include "game/tables/TableKey.h"

// How a stat is shown, and what everybody has of it from the start.
struct tc_stat {
    eUserStatType STAT_TYPE{};
    std::string NAME;
    bool IS_PERCENT = false;
    std::string DESC;  // a pattern for its value, if that needs more words
    float INIT_VALUE = 0;
    int ICON = 0;
    int SORT = 0;
    int GROUP = 0;   // the hero on whose tab the player's stat list has it, or 0
    int EDITOR = 0;  // above 0, that list leaves it out
    RECORD(tc_stat, STAT_TYPE, NAME, IS_PERCENT, DESC, INIT_VALUE, ICON, SORT, GROUP, EDITOR)
    TABLE_KEY(STAT_TYPE)
};

// A band of a hero's training: the levels from UNLOCK_LV to MAX_LV, each for the same gold and the same gain.
struct tc_stat_enchant {
    ePlayerType PLAYER_TYPE{};
    std::vector<int> STAT_TYPE;
    std::vector<float> INCREMENT;  // only the whole part counts
    BigInteger INIT_COST;
    int UNLOCK_LV = 0;
    int MAX_LV = 0;
    RECORD(tc_stat_enchant, PLAYER_TYPE, STAT_TYPE, INCREMENT, INIT_COST, UNLOCK_LV, MAX_LV)
    TABLE_LIST_KEY(PLAYER_TYPE)

    // The levels that one press buys, by the player's `player_enchant_count_type`.
    static constexpr int batches[] = {1, 10, 50, 100};
    static int Batch(int countType) { return batches[size_t(countType) < std::size(batches) ? countType : 0]; }

    static LevelPrice Price(ePlayerType hero);
    // What the band gives a hero who is trained to this level.
    StatGains Stats(int level) const;
};

// A stat of the account, raised with stat points.
struct tc_stat_levelup {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float INCREMENT = 0;
    int MAX_LV = 0;
    int UNLOCK_TID = 0;  // not 0: closed until that row has reached UNLOCK_LV
    int UNLOCK_LV = 0;
    int ICON = 0;
    RECORD(tc_stat_levelup, TID, TIER, STAT_TYPE, INCREMENT, MAX_LV, UNLOCK_TID, UNLOCK_LV, ICON)
    TABLE_KEY(TID)

    // The levels that one press buys, by the player's `user_stat_count_type`.
    static constexpr int batches[] = {1, 10, 100, 1000};
    static int Batch(int countType) { return batches[size_t(countType) < std::size(batches) ? countType : 0]; }

    LevelPrice Price() const { return {eSubTypeResource::stat_point, {{MAX_LV, 1, 0}}}; }
    StatGain Stat(int level) const { return {STAT_TYPE, INCREMENT * float(level)}; }
};

// Fitness. The row without a hero is a step of the account: INIT_COST leads into it, and it gives its stats once. A
// hero's row has his levels within that step, where a try costs the same whether it fails or not.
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
    std::string DESC;  // the step's name
    RECORD(tc_user_break_limit, BREAK_LIMIT, PLAYER_TYPE, STAT_TYPE, INCREMENT_VALUE, COST_TYPE, INIT_COST,
           INCREMENT_COST, MAX_LV, INIT_PROB, DECREMENT_PROB, DESC)
    TABLE_KEY(BREAK_LIMIT, PLAYER_TYPE)

    LevelPrice Price() const { return {COST_TYPE, {{MAX_LV, INIT_COST, INCREMENT_COST}}}; }
    // The chance of success from this level, out of 10,000.
    int Chance(int level) const { return INIT_PROB - level * DECREMENT_PROB; }
    // The stats that this row gives an account at `step` whose hero is at `level`. Earlier steps count in full.
    StatGains Stats(int step, int level) const;
};

// A place for one rolled stat. The promotion that names the title gives it.
struct tc_title {
    int TID = 0;
    int UNLOCK = 0;  // this and the next column are unused
    std::string NAME;
    RECORD(tc_title, TID, UNLOCK, NAME)
    TABLE_KEY(TID)
};

// What a title can roll.
struct tc_title_stat_option {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    int PROB = 0;  // a weight among all rows
    RECORD(tc_title_stat_option, TID, TIER, STAT_TYPE, STAT_VALUE, PROB)
    TABLE_KEY(TID)

    StatGain Stat() const { return {STAT_TYPE, STAT_VALUE}; }
    // The resource that a roll costs, and the amount for a given number of locked lines.
    static eSubTypeResource RollResource();
    static int RollCost(int locked);
};

// A step of the space police. The step's level is the sum of the levels of its stats.
struct tc_space_police_stat {
    int STEP = 0;
    int NEED_LEVEL = 0;  // the level of this step that opens the next
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;  // for each level
    std::vector<int> STAT_MAX_LEVEL;
    RECORD(tc_space_police_stat, STEP, NEED_LEVEL, STAT_TYPE, STAT_VALUE, STAT_MAX_LEVEL)
    TABLE_KEY(STEP)

    StatGain Stat(size_t index, int level) const;
    // The points for the next level of any of its stats, by the level of the step; none if there is no next.
    std::optional<BigInteger> Cost(int stepLevel) const;
};

struct tc_space_police_stat_enchant {
    int STEP = 0;
    int LEVEL = 0;  // the level of the step that is reached
    BigInteger NEED_COST;
    RECORD(tc_space_police_stat_enchant, STEP, LEVEL, NEED_COST)
    TABLE_LIST_KEY(STEP)
};

// One level of a line of a hero's limit stats, from level 0 on.
struct tc_limit_stat {
    ePlayerType TYPE{};
    int INDEX = 0;
    int LEVEL = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;  // all that the line gives at this level
    RECORD(tc_limit_stat, TYPE, INDEX, LEVEL, STAT_TYPE, STAT_VALUE)
    TABLE_KEY(TYPE, INDEX, LEVEL)

    StatGain Stat() const { return {STAT_TYPE, STAT_VALUE}; }
};

// What the next limit stat of a hero costs. The last row is the top.
struct tc_limit_stat_levelup {
    int LEVEL = 0;  // the sum over the hero's lines
    BigInteger COST;
    RECORD(tc_limit_stat_levelup, LEVEL, COST)
    TABLE_KEY(LEVEL)

    static eSubTypeResource Resource(ePlayerType hero);
    // The cost of the next level; no value at the maximum.
    static std::optional<BigInteger> Cost(int level);
};
