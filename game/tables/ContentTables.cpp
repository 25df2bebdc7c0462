/*
 * Finds the advertisement for a content's sweep from the type of ticket that the sweep costs,
 * through a fixed map.
 */
#include "game/tables/ContentTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_content> tables;

eAdRewardType tc_content::SweepAd() const {
    // Built on the first call and shared by all rows. A new ticket type needs a line here before
    // its content can offer an advertisement.
    static const std::map<eSubTypeResource, eAdRewardType> purposes{
        {eSubTypeResource::ticket_content_type1, eAdRewardType::sweep_raziz},
        {eSubTypeResource::ticket_content_type2, eAdRewardType::sweep_jj},
        {eSubTypeResource::ticket_content_type3, eAdRewardType::sweep_zedazed},
        {eSubTypeResource::ticket_content_type4, eAdRewardType::sweep_zirev},
        {eSubTypeResource::ticket_content_type5, eAdRewardType::sweep_spacepolice},
        {eSubTypeResource::ticket_content_type6, eAdRewardType::sweep_puzzle},
        {eSubTypeResource::ticket_content_type7, eAdRewardType::sweep_limit_dungeon},
    };
    auto purpose = purposes.find(SWEEP_COST_TYPE);
    // A cost outside the map, such as gold, gives none.
    return purpose == purposes.end() ? eAdRewardType::none : purpose->second;
}
