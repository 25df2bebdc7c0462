/*
 * Derives the stats, prices and combinations of gear from its rows and from the rows that share
 * its tier. A missing row for a price or a next step gives an empty result, while a missing
 * exchange rate throws.
 */
#include "game/tables/GearTables.h"

#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

static const DesignTables<tc_equipment, tc_equipment_enchant, tc_zirev, tc_ruzaz_equipment, tc_ruzaz_equipment_enchant,
                          tc_ruzaz_equipment_combine>
    tables;

StatGains GearStats::OwnedStats(int enchant) const {
    StatGains gains;
    if (HAVE_STAT_TYPE != eUserStatType::none) gains.push_back(HaveStat(enchant));
    for (size_t i = 0; i < UNLOCK_LEVEL_STAT.size(); ++i) {
        // The three lists run in parallel, and at() throws if a type or value is missing. Levels
        // {10, 20} at enchant 15 add the first stat only.
        if (enchant >= UNLOCK_LEVEL_STAT[i])
            gains.push_back({eUserStatType(LEVEL_STAT_TYPE.at(i)), LEVEL_STAT_VALUE.at(i)});
    }
    return gains;
}

LevelPrice tc_equipment::Price() const {
    auto row = TableMgr::Get<tc_equipment_enchant>(SLOT_TYPE, TIER, GRADE);
    if (!row) return {};
    // One increment goes into the base because the table counts from level 1: with 100 and 10,
    // reaching level 1 costs 110.
    return {row->NEED_COST_TYPE,
            {{row->MAX_ENCHANT, row->NEED_BASE_COST + row->NEED_INCREMENT_COST, row->NEED_INCREMENT_COST}}};
}

Shared<const tc_equipment> tc_equipment::CombinesInto() const {
    auto next = TableMgr::Get<tc_equipment>(TID + 1);
    // Ids run on from one hero or slot to the next, so the last piece of a series must be stopped
    // here.
    return next && next->PLAYER_TYPE == PLAYER_TYPE && next->SLOT_TYPE == SLOT_TYPE ? next : nullptr;
}

std::optional<int> tc_equipment::CombineCopies() const {
    auto copies = TableMgr::Get<tc_const>("max_equipment_combine", TIER);
    return copies && CombinesInto() ? std::optional(copies->VALUE) : std::nullopt;
}

std::optional<int> tc_ruzaz_equipment::EnchantCopies(int enchant) const {
    auto next = TableMgr::Get<tc_ruzaz_equipment_enchant>(TIER, enchant + 1);
    return next ? std::optional(next->NEED_VALUE) : std::nullopt;
}

BigInteger tc_zirev::ExchangeValue(int64_t copies) const {
    return BigInteger(copies) * tc_const::Value("exchange_zirev", TIER);
}
