/*
 * Counts the living SkippedOpening objects and, while there are any, has a hook on the creation of
 * accounts move new players past the opening.
 */
#include "tests/support/SkippedOpening.h"

#include <atomic>

#include "game/userdata/Held.h"
#include "game/util/Const.h"
#include "server/Caller.h"

// A count and not a flag, so that the end of one object doesn't end the effect of another.
static std::atomic<int> living = 0;

SkippedOpening::SkippedOpening() {
    ++living;
}

SkippedOpening::~SkippedOpening() {
    --living;
}

static const Hook<Created> skipping{[](Caller& caller, const Created&) {
    if (living == 0) return;
    FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = 3;
    caller.user.synopsis = true;
    caller.user.scenario = INT_MAX;
}};
