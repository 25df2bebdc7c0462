// The exception by which a call is refused. All its changes are rolled back, so a call may check its conditions as it
// goes.
#pragma once

#include <fmt/format.h>

#include <stdexcept>

#include "game/records/Result.h"
#include "game/tables/TableMgr.h"

struct Refusal : std::runtime_error {
    // The reason is for who runs the server: outside of a call, such as at the start, a refusal ends the program.
    explicit Refusal(eResult result, const std::string& reason = "refused")
        : std::runtime_error(fmt::format("{} ({})", reason, NameOf(result))), result(result) {}

    eResult result;
};

// Refuses the call if `value` tests false, and otherwise returns it: `auto sword = Require(FindHeld<...>(...), ...)`.
template <class T>
T Require(T value, eResult otherwise) {
    if (!value) throw Refusal{otherwise};
    return value;
}

// The row of a design table that a request names; the call is refused when there is none.
template <class Table, class... Key>
const Table& Row(const Key&... key) {
    auto row = TableMgr::Get<Table>(key...);
    if (!row) throw Refusal(eResult::invalid_data, fmt::format("{} lacks a row", ClassOf<Table>().name));
    return *row;
}
