/*
 * Reads today's advertisement count from the player's records; a type without a record counts as
 * 0.
 */
#include "game/tables/AdTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_ad_buff, tc_ad_reward> tables;

int tc_ad_reward::Views(const Records<AdInfo>& adInfos) const {
    auto found = std::ranges::find(adInfos, TYPE, &AdInfo::type);
    return found == adInfos.end() ? 0 : (*found)->count;
}
