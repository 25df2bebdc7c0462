// Hands over the replies of the servers in the order of their requests. Calls to different paths run side by side, and each
// reply is merged as the newest state of the player: one that comes late would undo what a later call has changed.
//
// A lost reply must not hold up the others for long. They wait for it for `patience` seconds; if it comes after that, it
// counts as overtaken, and the caller has to find out what it has undone.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <random>

#include "engine/net/Http.h"

class ReplyLine {
public:
    static constexpr double patience = 1;
    // For played runs: how many milliseconds of game time each reply comes late. The requests aren't delayed.
    struct Delay {
        int least, most;
    };
    static inline Delay delay;

    using Take = std::function<void(const HttpResult& reply, bool isOvertaken)>;
    // Takes the place of a request that is sent now. Call the result with the reply.
    std::function<void(const HttpResult&)> Join(Take take);
    // Hands over what is due. Call it every frame.
    void HandOver();
    // Forgets the requests that are under way.
    void Clear() { mPlaces.clear(); }

private:
    struct Place {
        Take take;
        double due;  // not handed over before this moment, in real seconds of the game's clock
        std::optional<HttpResult> reply = {};
        bool isOvertaken = false;
    };
    // Removes the place whose reply is to be handed over now; null if there is none.
    std::shared_ptr<Place> TakeNext();

    // In the order of the requests.
    std::deque<std::shared_ptr<Place>> mPlaces;
    std::mt19937 mDice;
};
