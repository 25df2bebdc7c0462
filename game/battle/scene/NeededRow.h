// A row without which a fight can't go on. That it is missing is an exception, which ends the run with a line in the
// log and leads back to the basic stage.
#pragma once

#include <fmt/ranges.h>

#include "game/core/tables/TableMgr.h"

template <class Row, class... Key>
Shared<const Row> NeededRow(const Key&... key) {
    if (auto row = TableMgr::Get<Row>(key...)) return row;
    throw std::runtime_error(
        fmt::format("{} has no row {}", Row::Describe().name, fmt::join(std::array{int(key)...}, ", ")));
}
