// The players' profile icons and frames.
#pragma once

#include "game/tables/TableKey.h"

struct tc_player_icon {
    int TID = 0;
    std::string NAME;
    int TYPE = 0;  // 0 is an icon, anything else the frame around one
    int TIER = 0;
    std::vector<int> HAVE_STAT_TYPE;  // the stats for owning it; their amounts are in the next column
    std::vector<float> HAVE_STAT_VALUE;
    int EFFECT = 0;  // the number of its shine; 0 has none
    std::string DESC;
    RECORD(tc_player_icon, TID, NAME, TYPE, TIER, HAVE_STAT_TYPE, HAVE_STAT_VALUE, EFFECT, DESC)
    TABLE_KEY(TID)
};
