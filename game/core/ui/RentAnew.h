// Rents a pooled copy that begins anew, also when it has to be taken away from where it still shows.
#pragma once

#include "game/core/assets/MonoPoolMgr.h"

inline Object* RentAnew(const std::string& key) {
    auto rent = [&] { return MonoPoolMgr::I().Rent(key, eMonoPoolGenType::useOldest); };
    Object* copy = rent();
    if (!copy || !copy->IsActiveSelf()) return copy;
    copy->SetActive(false);
    // It is the copy that came back last.
    return rent();
}
