// The smallest request and the smallest reply; nearly all others build on them. A request that is sent names its path, so
// that both sides take it from there. A reply's payload counts only if its result says so.
//
// In a reply a single record is `Shared`, and a missing one changes nothing. A list is merged record by record. An
// optional list, if present, replaces the player's list instead.
#pragma once

#include "game/records/Records.h"
#include "game/records/Result.h"
#include "game/records/Rewards.h"
#include "game/records/Servers.h"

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

// The cost of a call. It has the JSON form of a ResourceInfo, but its amount is subtracted from the player's instead of
// replacing it.
struct Spent {
    eSubTypeResource sub_type{};
    BigInteger strValue;
    RECORD(Spent, sub_type, strValue)
};
