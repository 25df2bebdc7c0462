// The smallest request and the smallest reply; nearly all others build on them. A request that is sent names its path, so
// that both sides take it from there. A reply's payload counts only if its result says so.
//
// In a reply a single record is `Shared`, and one that is missing changes nothing. A list is merged record by record,
// unless it is optional: then it takes the place of the player's own, if it came.
#pragma once

#include "game/userdata/models/Records.h"
#include "game/userdata/models/Result.h"
#include "game/userdata/models/Rewards.h"
#include "game/userdata/models/Servers.h"

struct DefaultReq {
    std::string session_id;
    RECORD(DefaultReq, session_id)
};

// A request around a fight. It names the client's build, so that an outdated client is stopped before it fights.
struct StageReq {
    ClientVersionInfo clientVer;
    std::string session_id;
    RECORD(StageReq, clientVer, session_id)
};

struct DefaultRes {
    eResult result{};
    RECORD(DefaultRes, result)
};

// What a call cost. It travels in the form of a ResourceInfo, but that is what the player has, and this is taken from it.
struct Spent {
    eSubTypeResource sub_type{};
    BigInteger strValue;
    RECORD(Spent, sub_type, strValue)
};
