// What the application root, the server clock and the way out of the game ask of parts that are built on top of them: the
// sign-in services, the game server, the badges and the shop. Those parts answer here, so that nothing below has to know
// them. As long as a part doesn't exist, the game goes on without it.
#pragma once

#include "engine/time/Task.h"
#include "game/core/app/Link.h"

struct AppLinks {
    // ---- Sign-in services ----

    // Starts them; tells whether that worked, or else the reason.
    static inline std::function<Task<std::pair<bool, std::string>>()> AuthInit;
    // Signs out, and forgets how the player signed in.
    static inline std::function<Task<>()> AuthLogOut;

    // ---- The game server ----

    // The player leaves: replies to what was asked before count no more, and nobody is signed in again by himself.
    static inline Event<void()> Disconnect;
    // Asks for the new day. Exactly one of the callbacks follows, however often the request has to be repeated.
    static inline Link<void(int64_t unixTime, Callback<> onSuccess, Callback<> onFailed)> SendMidnightRefresh{
        "SendMidnightRefresh"};
    // Asks for what has begun or ended meanwhile.
    static inline Link<void(int timerType)> SendEventCheckTimer{"SendEventCheckTimer"};

    // ---- Badges ----

    static inline Link<void()> CheckExpedition{"CheckExpedition"};
    static inline Link<void()> CheckRoulette{"CheckRoulette"};
    // The next player begins without the badges of the last one.
    static inline Event<void()> ForgetPipmarks;

    // ---- Shop ----

    // Whether the screen of time-limited packages is shown; the back key leaves it alone.
    static inline Link<bool()> IsTimePackageShown{"IsTimePackageShown"};
};
