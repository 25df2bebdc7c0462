/*
 * Lists the row types of the rankings and finds the tier rewards of a season.
 */
#include "game/tables/RankTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_rank_reward, tc_special_rank, tc_season_rank_schedule, tc_season_rank_reward,
                          tc_season_rank_tier_reward, tc_season_rank_play_reward>
    tables;

std::vector<Shared<const tc_season_rank_tier_reward>> tc_season_rank_tier_reward::Of(int step) {
    auto rows = TableMgr::GetList<tc_season_rank_tier_reward>(step);
    // Step 0 stands in for the whole list, not for single tiers: a season with even one row gets
    // nothing from it.
    if (rows.empty()) rows = TableMgr::GetList<tc_season_rank_tier_reward>(0);
    return {rows.begin(), rows.end()};
}
