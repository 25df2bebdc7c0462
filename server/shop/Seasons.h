// The calendar of this server's events. Time is cut into seasons of two weeks, so that on any date every kind of event
// runs, with rate-up summons of two heroes; what players have reached in them ends with the season.
#pragma once

#include "server/Caller.h"

namespace Seasons {

// The Unix time at which the running season began.
int64_t Start(const Realm& realm);

Records<FixedTimeEventInfo> Events(const Realm& realm);
Records<RateUpSummonEventInfo> RateUps(const Realm& realm);

// Starts the current season for a player who is new to it, and grants the day's coins. Only for calls whose reply
// carries these changes.
void Join(Caller& caller);
// The event of this kind. Refuses the call while the player's client still shows the season before.
FixedTimeEventInfo Joined(Caller& caller, eFixedTimeEventType type);
// Like Joined, for the shop categories that belong to an event. The other categories are always open.
void RequireOnSale(Caller& caller, eShopCategory category);

// The player's points in a rate-up summon; refuses the call unless that runs.
Shared<RateUpSummonEventRewardInfo> RateUpProgress(Caller& caller, int tid);

}  // namespace Seasons
