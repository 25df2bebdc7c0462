/*
 * Declares the table of profile icons, whose rows need no code.
 */
#include "game/tables/IconTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_player_icon> tables;
