// What is under way between this client and the server for the player who is signed in. When somebody signs in or out,
// or the connection is given up, the replies and retries of before end with it: they would change another player's state.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/core/util/DateTime.h"
#include "game/net/CatchUp.h"

class Session : public MonoSingleton<Session> {
    COMPONENT(Session)

public:
    // Owns the calls of this session.
    Scope calls{[] { return std::string("a server call"); }};
    // Ends them. Their replies change nothing any more, and what they covered the screen with goes.
    void Renew();

    CatchUp catchUp;
    // The server's time at the latest login or daily refresh: the player's daily and weekly fields are of that day.
    DateTime refreshedAt;
    // The step of the main quest up to which its story and introductions have been started.
    int announcedStep = 0;

    // The game is on its way out of the session, so nobody needs to throw the player out again. It stops no request.
    bool isDisconnect = false;

    // The account that was created here; its first login is told of that.
    std::string createdId;

private:
    void Init() override;
};
