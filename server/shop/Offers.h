// Which offers open when. Each opens in a call whose reply can tell the client of it:
//
//     offers for some hours    with any reply that has `newBV`, once the player has reached what tc_time_package says
//     the retention package    with a quest's reward, from a step of the main quest on
//     the piggy bank           with a stage's reward, from a stage on; every fight fills it
//     the choice package       with each new week
//     the relay                with the first login of each week
#pragma once

#include "server/Caller.h"

namespace Offers {

// Opens the next time-limited offer that the player has earned and never had; null if there is none.
Shared<BillingView> OpenNext(Caller& caller);

// Whether the player's main quest has come to the step that this constant names.
bool HasReachedStep(const Caller& caller, const char* constant);

}  // namespace Offers
