#include "game/tables/StageTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_monster, tc_map_info, tc_stage_bg, tc_stage, tc_stage_failed, tc_stage_daily_rank_reward,
                          tc_promotion>
    tables;
