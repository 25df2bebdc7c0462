/*
 * Picks the arena tier for a score and the damage factor for a skill count. Both fallbacks rely on
 * the order of the table's rows.
 */
#include "game/tables/ArenaTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_pvp_tier, tc_pvp_correct, tc_pvp_war_cry> tables;

const tc_pvp_tier& tc_pvp_tier::Of(double score, int64_t rank) {
    auto tiers = TableMgr::GetAllList<tc_pvp_tier>();
    if (tiers.empty()) throw std::logic_error("the arena has no tiers");
    auto tier =
        std::ranges::find_if(tiers, [&](auto& row) { return row->SCORE_MIN <= score && score <= row->SCORE_MAX; });
    if (tier == tiers.end()) return *tiers.front();
    // Rank 0, the default, keeps the top tier, while rank 4 drops one below it. A sole tier has
    // none below, hence the last check.
    bool missesTop = rank > 3 && tier + 1 == tiers.end() && tier != tiers.begin();
    return **(missesTop ? tier - 1 : tier);
}

float tc_pvp_correct::Factor(int team, int skillsUsed) {
    if (auto row = TableMgr::Get<tc_pvp_correct>(team, skillsUsed)) return row->DAMAGE;
    float last = 1;
    for (auto& row : TableMgr::GetAllList<tc_pvp_correct>()) {
        if (row->TEAM == team) last = row->DAMAGE;
    }
    return last;
}
