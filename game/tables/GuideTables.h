// The paths along which the guide's arrow leads.
#pragma once

#include "game/tables/TableKey.h"

// A way through the screens, by the names of what is touched on it: "btn_growth > tab_training > hold btn_train_zoffle".
// A name is tapped unless "hold" or "drag" stands before it. "a|b" is the first of these that is of use. "Screen/name"
// marks where a player who got to that screen by himself joins the way.
struct tc_guide {
    int GUIDE = 0;   // the guide number of a quest step, or an unlocked content
    int TARGET = 0;  // the step's target; the line with 0 serves all that have none of their own
    std::string PATH;
    RECORD(tc_guide, GUIDE, TARGET, PATH)
    TABLE_KEY(GUIDE, TARGET)

    // The path of this guide and target; empty if there is none.
    static std::string PathOf(int guide, int target = 0);
};
