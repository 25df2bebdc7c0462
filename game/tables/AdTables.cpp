#include "game/tables/AdTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_ad_buff, tc_ad_reward> tables;
