#include "game/tables/ActivityTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_expedition, tc_roulette, tc_have_resource_event> tables;
