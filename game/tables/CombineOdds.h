// What combining pieces of a tier brings: a random piece of the same tier, or of the next.
#pragma once

#include "game/tables/TableKey.h"

struct CombineOdds {
    int TIER = 0;
    int PROB = 0;         // the chance of the next tier, of 10,000
    int RANDOMBOX_1 = 0;  // the box drawn from for the same tier
    int RANDOMBOX_2 = 0;  // the box drawn from for the next tier
    RECORD(CombineOdds, TIER, PROB, RANDOMBOX_1, RANDOMBOX_2)
    TABLE_KEY(TIER)
};
