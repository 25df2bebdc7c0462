#include "game/tables/HeroTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_player, tc_player_breaklimit, tc_ruzaz, tc_ruzaz_enchant, tc_ruzaz_breaklimit,
                          tc_ruzaz_combine>
    tables;
