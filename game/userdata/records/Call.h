// The smallest request and the smallest reply; nearly all others build on them. A request that is sent names its path, so
// that both sides take it from there. A reply's payload counts only if its result says so.
#pragma once

#include "game/userdata/models/Records.h"
#include "game/userdata/models/Result.h"

struct DefaultReq {
    std::string session_id;
    RECORD(DefaultReq, session_id)
};

struct DefaultRes {
    eResult result{};
    RECORD(DefaultRes, result)
};
