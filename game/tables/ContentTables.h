// The content modes of the battle.
#pragma once

#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

struct tc_content {
    eContentType TYPE{};
    std::string NAME, DESC;
    eSubTypeResource SWEEP_COST_TYPE{};  // the tickets that pay for a run or a sweep
    RECORD(tc_content, TYPE, NAME, DESC, SWEEP_COST_TYPE)
    TABLE_KEY(TYPE)

    // The advertisement that stands in for a ticket of a sweep, or `none`.
    eAdRewardType SweepAd() const;
};
