// How one subject of the server hears of what happens in another, without either knowing the other:
//
//     static const Hook<NewDay> refillTickets{[](Caller& caller, const NewDay&) { ... }};
//
// A hook runs inside the call in which it happens: what it changes is stored or taken back with that call, and what it
// grants or counts goes into that call's reply.
#pragma once

#include <vector>

#include "game/userdata/models/Rewards.h"

class Caller;

template <class Happening>
class Hook {
public:
    using Function = void (*)(Caller&, const Happening&);
    explicit Hook(Function function) { All().push_back(function); }

    static void Raise(Caller& caller, const Happening& happening) {
        for (auto function : All()) function(caller, happening);
    }

private:
    static std::vector<Function>& All() {
        static std::vector<Function> all;
        return all;
    }
};

// The account was just made.
struct Created {};

// The player is here for the first time on this day of the server's clock, the day of the creation included. It comes
// before the call that finds it out; the client learns of the changes by its login or its daily refresh.
struct NewDay {
    int64_t last = 0;        // when the day before began for the player; 0 on the first day
    bool isNewWeek = false;  // weeks begin on Mondays
    bool isNewMonth = false;
};

// The account is about to be deleted for good.
struct Leaving {};

// The player did something that quests may ask for.
struct Counted {
    eQuestActionType action{};
    int64_t amount = 0;
    int64_t target = 0;
};

// The player got something; `isFirst` when it is the first of its kind and id.
struct Granted {
    const RewardInfo& reward;
    bool isFirst = false;
};

// The call has done its work, and its reply is about to be completed: the time to look at what the player has reached.
struct Settling {};

// A reply that several subjects have a part in, as the login's has.
template <class Res>
struct Replying {
    Res& reply;
};
