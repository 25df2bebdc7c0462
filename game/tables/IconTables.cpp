#include "game/tables/IconTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_player_icon> tables;
