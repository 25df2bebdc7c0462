// Callbacks through which the application root, the server clock and the logout call higher layers without including
// them: the player's data, the sign-in services, the game server, the badges and the shop. A call that has no handler
// does nothing.
#pragma once

#include "engine/time/Task.h"
#include "game/core/app/Link.h"
#include "game/records/UserInfoClient.h"

struct AppLinks {
    // The signed-in player; null before the first login.
    static inline Link<Shared<UserInfoClient>()> SignedInUser{"SignedInUser"};

    // ---- Sign-in services ----

    // Starts the sign-in services. Returns whether that worked, and the reason if it didn't.
    static inline std::function<Task<std::pair<bool, std::string>>()> AuthInit;
    // Signs out, and forgets how the player signed in.
    static inline std::function<Task<>()> AuthLogOut;

    // ---- The game server ----

    // Raised when the player leaves. Replies to earlier requests are ignored, and there is no automatic re-login.
    static inline Event<void()> Disconnect;
    // Requests the daily reset from the server. Exactly one of the callbacks is called, however often the request has
    // to be repeated.
    static inline Link<void(int64_t unixTime, Callback<> onSuccess, Callback<> onFailed)> SendMidnightRefresh{
        "SendMidnightRefresh"};
    // Asks the server which timed events have begun or ended.
    static inline Link<void(int timerType)> SendEventCheckTimer{"SendEventCheckTimer"};

    // Whether the player has asked the server for a reward and has no reply yet.
    static inline Event<bool()> IsRewardAwaited;

    // ---- The battle ----

    // True during a change of content, and in every mode but the basic stage.
    static inline Event<bool()> IsBattlefieldBusy;

    // ---- Badges ----

    static inline Link<void()> CheckExpedition{"CheckExpedition"};
    static inline Link<void()> CheckRoulette{"CheckRoulette"};
    // Clears the notification badges, so that the next account doesn't inherit them.
    static inline Event<void()> ForgetPipmarks;

    // ---- Shop ----

    // Whether the screen of time-limited packages is shown; the back key leaves it alone.
    static inline Event<bool()> IsTimePackageShown;
    // Whether the lobby announces such a package. Other screens that open by themselves wait for its end.
    static inline Event<bool()> IsTimePackageAnnounced;
    // The back key closes the announcement when no screen is in front of it.
    static inline Event<void()> CloseAnnouncement;
};
