#include "game/tables/CollectionTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_artifact, tc_artifact_option_value, tc_limit_count, tc_sticker, tc_sticker_collect,
                          tc_sticker_collect_category, tc_puzzle, tc_puzzle_stat, tc_puzzle_piece,
                          tc_puzzle_piece_enchant, tc_puzzle_piece_breaklimit>
    tables;
