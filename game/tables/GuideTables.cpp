/*
 * Finds a guide's path by its exact target first, then by the guide's line for target 0.
 */
#include "game/tables/GuideTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_guide> tables;

std::string tc_guide::PathOf(int guide, int target) {
    auto row = TableMgr::Get<tc_guide>(guide, target);
    if (!row) row = TableMgr::Get<tc_guide>(guide, 0);
    return row ? row->PATH : "";
}
