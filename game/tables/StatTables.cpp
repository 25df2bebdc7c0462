/*
 * Works out what levels, steps and rolls give and cost. The methods keep no state: the caller
 * passes in the hero, step or level, and the answer comes from the table rows. An empty cost means
 * that there is no next level to buy.
 */
#include "game/tables/StatTables.h"

#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

static const DesignTables<tc_stat, tc_stat_enchant, tc_stat_levelup, tc_user_break_limit, tc_title,
                          tc_title_stat_option, tc_space_police_stat, tc_space_police_stat_enchant, tc_limit_stat,
                          tc_limit_stat_levelup>
    tables;

LevelPrice tc_stat_enchant::Price(ePlayerType hero) {
    std::vector<LevelPrice::Band> bands;
    for (auto& row : TableMgr::GetList<tc_stat_enchant>(hero)) bands.push_back({row->MAX_LV, row->INIT_COST, 0});
    return {eSubTypeResource::gold, std::move(bands)};
}

StatGains tc_stat_enchant::Stats(int level) const {
    if (level < UNLOCK_LV) return {};
    StatGains gains = StatList(STAT_TYPE, INCREMENT);
    // The increment loses its fraction before it is multiplied, and the level is capped: 2.5 in a
    // band from 100 to 200 gives 2 * 50 = 100 at level 150.
    for (auto& gain : gains) gain.value = float(int64_t(gain.value) * (std::min(level, MAX_LV) - UNLOCK_LV));
    return gains;
}

StatGains tc_user_break_limit::Stats(int step, int level) const {
    if (step < BREAK_LIMIT) return {};
    if (PLAYER_TYPE == ePlayerType::none) return StatList(STAT_TYPE, INCREMENT_VALUE);
    return StatList(STAT_TYPE, INCREMENT_VALUE, step > BREAK_LIMIT ? MAX_LV : level);
}

eSubTypeResource tc_title_stat_option::RollResource() {
    return eSubTypeResource(tc_const::Value("title_stat_cost_type"));
}

int tc_title_stat_option::RollCost(int locked) {
    return tc_const::Value("title_stat_cost_value") * (locked + 1);
}

StatGain tc_space_police_stat::Stat(size_t index, int level) const {
    return {eUserStatType(STAT_TYPE.at(index)), STAT_VALUE.at(index) * float(level)};
}

std::optional<BigInteger> tc_space_police_stat::Cost(int stepLevel) const {
    for (auto& row : TableMgr::GetList<tc_space_police_stat_enchant>(STEP)) {
        if (row->LEVEL == stepLevel + 1) return row->NEED_COST;
    }
    return std::nullopt;
}

eSubTypeResource tc_limit_stat_levelup::Resource(ePlayerType hero) {
    // Works only while the limit stat resources stand in the same order as the heroes, starting
    // with zoffle.
    return eSubTypeResource(int(eSubTypeResource::limit_stat_zoffle) + int(hero) - int(ePlayerType::zoffle));
}

std::optional<BigInteger> tc_limit_stat_levelup::Cost(int level) {
    auto row = TableMgr::Get<tc_limit_stat_levelup>(level);
    // The price is in the current level's row, but the next row must exist too: with rows 0 to 10,
    // level 9 pays the cost of row 9 and level 10 has none.
    return row && TableMgr::Get<tc_limit_stat_levelup>(level + 1) ? std::optional(row->COST) : std::nullopt;
}
