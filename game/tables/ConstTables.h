// Numbers and texts that designers tune by name, and the experience that levels take.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/TableKey.h"

struct tc_const {
    std::string KEY;
    int INDEX = 0;  // 0 for a single value, else the tier, content or position that the value belongs to
    int VALUE = 0;
    RECORD(tc_const, KEY, INDEX, VALUE)
    TABLE_KEY(KEY, INDEX)

    // The value of a row that the game can't do without; throws std::out_of_range when it is missing.
    static int Value(std::string_view key, int index = 0);
};

struct tc_const_string {
    std::string KEY;
    int INDEX = 0;
    std::string VALUE;
    RECORD(tc_const_string, KEY, INDEX, VALUE)
    TABLE_KEY(KEY, INDEX)
};

struct tc_account_exp {
    int LEVEL = 0;
    BigInteger EXP;              // from the level before to this one
    BigInteger ACCUMULATED_EXP;  // computed, not a column: the sum up to this level
    RECORD(tc_account_exp, LEVEL, EXP)
    TABLE_KEY(LEVEL)

    // The highest level that this much experience is enough for.
    static int LevelFor(const BigInteger& exp);
};
