// What the player collects: artifacts, stickers and puzzles.
#pragma once

#include <span>

#include "game/records/Inventory.h"
#include "game/tables/LevelPrice.h"
#include "game/tables/RewardList.h"
#include "game/tables/StatGain.h"
#include "game/tables/TableKey.h"

// A kind of artifact. Each single one has lines of its own besides this stat, rolled when it is opened.
struct tc_artifact {
    int TID = 0;
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    int OPTION_COUNT = 0;  // how many lines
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

    StatGain Stat() const { return {STAT_TYPE, STAT_VALUE}; }
};

// What a line of an artifact can be; no line has a higher tier than its artifact.
struct tc_artifact_option_value {
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float MIN_VALUE = 0;
    float MAX_VALUE = 0;
    int DIVIDE_COUNT = 0;  // into how many equal steps the range is cut
    int PROB = 0;          // a weight among the rows that the artifact can roll
    int MAX_COUNT = 0;     // how many lines of this stat one artifact can have
    RECORD(tc_artifact_option_value, TIER, STAT_TYPE, MIN_VALUE, MAX_VALUE, DIVIDE_COUNT, PROB, MAX_COUNT)
    TABLE_KEY(TIER, STAT_TYPE)

    // The value at a step from 0 to DIVIDE_COUNT.
    float Value(int step) const;
};

// How much room the player has for something.
struct tc_limit_count {
    eLimitType LIMIT_TYPE{};
    int DEFAULT_COUNT = 0;
    int COUNT_PER_EXPAND = 0;
    int MAX_EXPAND_COUNT = 0;  // this and the next column are unused
    int DIA_COST = 0;
    RECORD(tc_limit_count, LIMIT_TYPE, DEFAULT_COUNT, COUNT_PER_EXPAND, MAX_EXPAND_COUNT, DIA_COST)
    TABLE_KEY(LIMIT_TYPE)

    int Capacity(int expansions) const { return DEFAULT_COUNT + COUNT_PER_EXPAND * expansions; }
};

// A sticker gives its stat once for every collection that it sticks in.
struct tc_sticker {
    int TID = 0;
    int TIER = 0;
    int STAT_TYPE = 0;
    float STAT_VALUE = 0;
    std::string NAME;
    std::string DESC;
    RECORD(tc_sticker, TID, TIER, STAT_TYPE, STAT_VALUE, NAME, DESC)
    TABLE_KEY(TID)

    StatGain Stat() const { return {eUserStatType(STAT_TYPE), STAT_VALUE}; }
    // Whether none of a player's collections has a place left for it.
    bool IsSpare(std::span<const Shared<StickerCollectInfo>> collections) const;
};

// A collection gives its own stat when it is complete.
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

    StatGain Stat() const { return {eUserStatType(STAT_TYPE), STAT_VALUE}; }
};

// A tab of the sticker book.
struct tc_sticker_collect_category {
    int CATEGORY = 0;
    std::string NAME;
    RECORD(tc_sticker_collect_category, CATEGORY, NAME)
    TABLE_KEY(CATEGORY)
};

// A board for pieces.
struct tc_puzzle {
    int TID = 0;
    std::string NAME;
    std::vector<int> ICONS;  // one for each slot
    RECORD(tc_puzzle, TID, NAME, ICONS)
    TABLE_KEY(TID)
};

// What a board gives once it has been filled with pieces of at least this tier.
struct tc_puzzle_stat {
    int TID = 0;
    int TIER = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    float STAT_ADD_VALUE = 0;  // for each of the board's levels
    RECORD(tc_puzzle_stat, TID, TIER, STAT_TYPE, STAT_VALUE, STAT_ADD_VALUE)
    TABLE_KEY(TID, TIER)

    StatGain Stat(int level) const { return {STAT_TYPE, STAT_VALUE + STAT_ADD_VALUE * float(level)}; }
};

// A piece fits one slot of one board, and gives its stat while it lies there.
struct tc_puzzle_piece {
    int TID = 0;
    std::string NAME;
    int PUZZLE_TID = 0;
    int SLOT = 0;
    int TIER = 0;
    int MAX_ENCHANT = 0;  // raised by the same amount with each break limit
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    float STAT_ADD_VALUE = 0;
    int ICON = 0;
    std::string DESC;
    RECORD(tc_puzzle_piece, TID, NAME, PUZZLE_TID, SLOT, TIER, MAX_ENCHANT, STAT_TYPE, STAT_VALUE, STAT_ADD_VALUE, ICON,
           DESC)
    TABLE_KEY(TID)

    LevelPrice Price(int breaklimit) const;
    // The copies that the next break limit takes; none after the last.
    std::optional<int64_t> BreakLimitCopies(int breaklimit) const;
    // The stones that decomposing so many copies brings.
    BigInteger DecompositionValue(int64_t copies) const;
    StatGain Stat(int enchant) const { return {STAT_TYPE, STAT_VALUE + STAT_ADD_VALUE * float(enchant)}; }
};

// What the levels of pieces cost: reaching level L takes NEED_BASE_COST + L × NEED_INCREMENT_COST.
struct tc_puzzle_piece_enchant {
    int TIER = 0;
    eSubTypeResource NEED_COST_TYPE{};  // unused: pieces always cost their own stones
    BigInteger NEED_BASE_COST;
    BigInteger NEED_INCREMENT_COST;
    RECORD(tc_puzzle_piece_enchant, TIER, NEED_COST_TYPE, NEED_BASE_COST, NEED_INCREMENT_COST)
    TABLE_KEY(TIER)
};

// A row for every break limit that a piece can have, from 0 on.
struct tc_puzzle_piece_breaklimit {
    int TIER = 0;
    int BREAKLIMIT = 0;
    int64_t NEED_COST = 0;  // the copies needed for the next break limit
    RECORD(tc_puzzle_piece_breaklimit, TIER, BREAKLIMIT, NEED_COST)
    TABLE_KEY(TIER, BREAKLIMIT)
};
