// Where each item can be obtained. No file holds this table: the registry gathers it from the rewards of all others
// once they are loaded (TableMgr::CreateGetItemCsv).
#pragma once

#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

struct tc_get_item_contents {
    eRewardMainType MAIN_TYPE{};
    int SUB_TYPE = 0;
    std::vector<int> GET_CONTENTS;      // eLimitContentsType, in the order in which they are shown
    std::vector<std::string> GET_PIDS;  // the packages that hold it
    RECORD(tc_get_item_contents, MAIN_TYPE, SUB_TYPE, GET_CONTENTS, GET_PIDS)
    TABLE_KEY(MAIN_TYPE, SUB_TYPE)
};
