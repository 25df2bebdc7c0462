// Looks up a table row that a fight requires. A missing row throws, which is logged, ends the run and returns to the
// basic stage.
#pragma once

#include <fmt/ranges.h>

#include "game/tables/TableMgr.h"

template <class Row, class... Key>
Shared<const Row> NeededRow(const Key&... key) {
    if (auto row = TableMgr::Get<Row>(key...)) return row;
    throw std::runtime_error(
        fmt::format("{} has no row {}", Row::Describe().name, fmt::join(std::array{int(key)...}, ", ")));
}
