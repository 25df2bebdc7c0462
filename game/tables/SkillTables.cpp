/*
 * Defines the static table object that covers skills and buffs.
 */
#include "game/tables/SkillTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_skill, tc_buff> tables;
