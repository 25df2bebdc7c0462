#include "game/tables/QuestTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_quest, tc_unlock> tables;
