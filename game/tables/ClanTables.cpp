/*
 * Finds whose turn it is among the raid bosses.
 */
#include "game/tables/ClanTables.h"

#include "game/tables/TableMgr.h"
#include "game/util/UtiltyHelper.h"

static const DesignTables<tc_clan_exp, tc_clan_icon, tc_clan_rank_reward, tc_clan_raid_boss, tc_clan_raid_play_reward,
                          tc_clan_raid_rank_reward, tc_clan_raid_member_rank_reward>
    tables;

int tc_clan_raid_boss::WeekAt(DateTime day) {
    int bosses = std::max<int>(1, TableMgr::GetAllList<tc_clan_raid_boss>().size());
    // Weeks below 0 count as 0. With 4 bosses, week 5 gives 1 + 5 % 4 = 2.
    return 1 + std::max(0, UtiltyHelper::SelectWeeks(day)) % bosses;
}
