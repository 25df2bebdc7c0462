#include "game/tables/ModeTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_raziz_bank_stage, tc_jj_medicine_stage, tc_space_police_stage, tc_zirev_bigboss_stage,
                          tc_zazoda_express_stage, tc_season_rank_bigboss_stage, tc_clan_raid_bigboss_stage,
                          tc_clan_dungeon_stage, tc_game_center_stage, tc_puzzle_stage, tc_limit_stage,
                          tc_roguelike_stage>
    tables;
