/*
 * Answers lookups on the rows that TableMgr holds: a tuned number by name and index, and the
 * account level for an amount of experience.
 */
#include "game/tables/ConstTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_const, tc_const_string, tc_account_exp> tables;

int tc_const::Value(std::string_view key, int index) {
    auto row = TableMgr::Get<tc_const>(key, index);
    if (!row) throw std::out_of_range(fmt::format("tc_const has no row {}, {}", key, index));
    return row->VALUE;
}

int tc_account_exp::LevelFor(const BigInteger& exp) {
    auto rows = TableMgr::GetAllList<tc_account_exp>();
    if (rows.empty()) return 0;
    // The rows must rise by ACCUMULATED_EXP. With sums of 0, 100 and 300, an exp of exactly 100
    // stops at the third row and gives the level below it.
    auto above = std::ranges::find_if(rows, [&](auto& row) { return row->ACCUMULATED_EXP > exp; });
    return above == rows.end() ? rows.back()->LEVEL : (*above)->LEVEL - 1;
}
