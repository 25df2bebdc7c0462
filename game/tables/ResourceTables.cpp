/*
 * Lists the row types for resources and reward descriptions in DesignTables.
 */
#include "game/tables/ResourceTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_resource_icon, tc_resource_shortcut, tc_reward_desc> tables;
