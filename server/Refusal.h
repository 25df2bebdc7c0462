// The exception by which a call is refused. All its changes are rolled back, so a call may check its conditions as it
// goes.
#pragma once

#include "game/records/Result.h"
#include "game/tables/TableMgr.h"

struct Refusal {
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
    return *Require(TableMgr::Get<Table>(key...), eResult::invalid_data);
}
