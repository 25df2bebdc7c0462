#include "game/tables/ArenaTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_pvp_tier, tc_pvp_correct, tc_pvp_war_cry> tables;
