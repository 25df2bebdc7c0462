/*
 * Names the two random box tables in one static DesignTables object.
 */
#include "game/tables/BoxTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_randombox, tc_randombox_description> tables;
