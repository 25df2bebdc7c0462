#include "game/tables/SkillTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_skill, tc_buff> tables;
