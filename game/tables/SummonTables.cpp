#include "game/tables/SummonTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_summon, tc_rate_up_summon> tables;
