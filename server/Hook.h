// Events through which one part of the server reacts to another without either including the other:
//
//     static const Hook<NewDay> refillTickets{[](Caller& caller, const NewDay&) { ... }};
//
// A hook runs inside the call in which it happens: what it changes is stored or rolled back with that call, and what it
// grants or counts goes into that call's reply.
#pragma once

#include <vector>

#include "game/records/Rewards.h"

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

// Raised on the player's first call of each day by the server's clock, including the day of creation. It runs before
// that call; the client learns of the changes through its login or its daily refresh.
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

// Raised after a call has done its work and before its reply is completed. Hooks check here what the player has
// reached.
struct Settling {};

// Raised for a reply that several parts of the server fill in, such as the login's.
template <class Res>
struct Replying {
    Res& reply;
};
