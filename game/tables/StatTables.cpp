#include "game/tables/StatTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_stat, tc_stat_enchant, tc_stat_levelup, tc_user_break_limit, tc_title,
                          tc_title_stat_option, tc_space_police_stat, tc_space_police_stat_enchant, tc_limit_stat,
                          tc_limit_stat_levelup>
    tables;
