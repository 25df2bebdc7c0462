/*
 * Works out the odds and cost of a summon, the event rewards that points have earned, and what
 * spare hero cards are worth. An event replaces only boxes, so the tier weights stay those of the
 * summon's own row.
 */
#include "game/tables/SummonTables.h"

#include "game/records/Heroes.h"
#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"

static const DesignTables<tc_summon, tc_rate_up_summon> tables;

std::vector<tc_summon::Tier> tc_summon::Tiers(const tc_rate_up_summon* event) const {
    const int weights[] = {TIER_1, TIER_2, TIER_3, TIER_4, TIER_5, TIER_6, TIER_7};
    int boxes[] = {TIER_1_BOX, TIER_2_BOX, TIER_3_BOX, TIER_4_BOX, TIER_5_BOX, TIER_6_BOX, TIER_7_BOX};
    if (event) boxes[5] = event->SUMMON_RANDOM_BOX_TIER_6;
    if (event && TYPE == eSummonType::limit_player) boxes[6] = event->SUMMON_RANDOM_BOX_TIER_7;

    std::vector<Tier> tiers;
    double sum = 0;
    for (int weight : weights) sum += weight;
    for (int i = 0; i < std::ssize(weights); ++i) {
        // A tier of weight 0 is left out; weights 1 and 3 give 25 and 75 per cent.
        if (weights[i] > 0) tiers.push_back({i + 1, weights[i], float(100 * (weights[i] / sum)), boxes[i]});
    }
    return tiers;
}

bool tc_summon::IsLastLevel() const {
    return !TableMgr::Get<tc_summon>(TYPE, LEVEL + 1);
}

std::optional<ResourceInfo> tc_summon::Cost(eSummonType type, int count) {
    auto currency = TableMgr::Get<tc_const>("summon_cost_type", int(type));
    auto price = TableMgr::Get<tc_const>("summon_cost_value", int(type));
    if (!currency || !price) return std::nullopt;
    return ResourceInfo{eSubTypeResource(currency->VALUE), BigInteger(price->VALUE) * count};
}

int tc_rate_up_summon::StepsReached(int points) const {
    // Counts the thresholds at or below the points, which needs ascending order: with {10, 30,
    // 50}, 30 points give 2.
    return int(std::ranges::upper_bound(REWARD_POINT, points) - REWARD_POINT.begin());
}

PlayerCardExchange PlayerCardExchange::Of(const PlayerInfo& hero) {
    auto row = TableMgr::Get<tc_player>(hero.tid);
    // While a next limit break exists, the hero's cards are not spare and nothing can be
    // exchanged.
    if (!row || TableMgr::Get<tc_player_breaklimit>(row->TIER, hero.breaklimit + 1)) return {};
    auto unit = TableMgr::Get<tc_const>("decomposition_player_card", row->TIER);
    if (!unit || unit->VALUE < 1) return {};
    // Only whole units count: 23 cards at 5 a unit give 4 units and use up 20.
    return {hero.count / unit->VALUE, hero.count / unit->VALUE * unit->VALUE};
}
