/*
 * Computes what heroes and butlers cost to grow and which stats they give, from their own rows and
 * the rows of their tier. Hero stats grow linearly with both level and break limit, while a
 * butler's main stat grows with his enchant level alone.
 */
#include "game/tables/HeroTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_player, tc_player_breaklimit, tc_ruzaz, tc_ruzaz_enchant, tc_ruzaz_breaklimit,
                          tc_ruzaz_combine>
    tables;

LevelPrice tc_player::Price(int breaklimit) const {
    // Each break limit raises the top level: 100 with 10 added per limit gives 120 at break limit
    // 2.
    return {LEVELUP_COST_TYPE, {{MAX_LEVEL + breaklimit * MAX_LEVEL_ADD, LEVELUP_COST_BASE, LEVELUP_COST_ADD}}};
}

std::optional<int> tc_player::BreakLimitCopies(int breaklimit) const {
    // Rows are keyed by the limit that is reached, so the price of going from 2 to 3 is in row 3.
    auto next = TableMgr::Get<tc_player_breaklimit>(TIER, breaklimit + 1);
    return next ? std::optional(next->COST_VALUE) : std::nullopt;
}

int64_t tc_player::Attack(int level, int breaklimit) const {
    return BASE_ATK + level * BASE_ATK_ADD_LEVELUP + breaklimit * BASE_ATK_ADD_BREAKLIMIT;
}

int64_t tc_player::Hp(int level, int breaklimit) const {
    return BASE_HP + level * BASE_HP_ADD_LEVELUP + breaklimit * BASE_HP_ADD_BREAKLIMIT;
}

StatGain tc_player::HaveStat(size_t index, int level, int breaklimit) const {
    return {eUserStatType(HAVE_STAT_TYPE.at(index)), HAVE_STAT_VALUE.at(index) +
                                                         HAVE_STAT_ADD_LEVELUP.at(index) * float(level) +
                                                         HAVE_STAT_ADD_BREAKLIMIT.at(index) * float(breaklimit)};
}

StatGains tc_player::OwnedStats(int level, int breaklimit) const {
    StatGains gains;
    for (size_t i = 0; i < UNLOCK_HAVE_STAT.size(); ++i) {
        // Type 0 marks an unused place. It is skipped, not removed, so that i still fits the
        // parallel lists. Unlocks of {0, 2, 4} at break limit 2 let the first two count.
        if (HAVE_STAT_TYPE.at(i) != 0 && breaklimit >= UNLOCK_HAVE_STAT[i])
            gains.push_back(HaveStat(i, level, breaklimit));
    }
    return gains;
}

LevelPrice tc_ruzaz::Price() const {
    auto row = TableMgr::Get<tc_ruzaz_enchant>(TIER);
    if (!row) return {};
    return {row->NEED_COST_TYPE, {{row->MAX_ENCHANT, row->NEED_BASE_COST, row->NEED_INCREMENT_COST}}};
}

std::optional<int> tc_ruzaz::BreakLimitCopies(int breaklimit) const {
    auto next = TableMgr::Get<tc_ruzaz_breaklimit>(TIER, breaklimit + 1);
    return next ? std::optional(next->COST_VALUE) : std::nullopt;
}

StatGains tc_ruzaz::OwnedStats(int enchant, int breaklimit) const {
    StatGains gains{Stat(enchant)};
    // The position alone decides: break limit 2 unlocks stats 0 and 1. Limits beyond the list add
    // nothing, and the cast keeps the comparison signed.
    for (size_t i = 0; i < BREAKLIMIT_STAT_TYPE.size() && int(i) < breaklimit; ++i) {
        gains.push_back({eUserStatType(BREAKLIMIT_STAT_TYPE[i]), BREAKLIMIT_STAT_VALUE.at(i)});
    }
    return gains;
}
