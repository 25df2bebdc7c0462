// The signed-in player's open server calls. When a player signs in or out, or the connection is given up, all earlier
// calls and retries are cancelled, since their replies would change another player's state.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/net/CatchUp.h"
#include "game/net/ReplyLine.h"
#include "game/net/Sent.h"
#include "game/util/DateTime.h"

class Session : public MonoSingleton<Session> {
    COMPONENT(Session)

public:
    // Owns the calls of this session.
    Scope calls{[] { return std::string("a server call"); }};
    // Cancels all calls. Their replies are ignored, and the loading cover is hidden.
    void Renew();

    // The guarded calls that aren't over yet, the latest last. ServerCall recognises double taps by them.
    struct Asked {
        std::string path, request;
        bool background, isForReward;
        Network::SentCall sent;
    };
    std::vector<Asked> asked;
    // The requests under way.
    ReplyLine replies;

    CatchUp catchUp;
    // The latest call that makes another preset the active one. See Network::IsPresetChanging.
    std::optional<Network::SentCall> presetChange;
    // The server's time at the latest login or daily refresh: the player's daily and weekly fields are of that day.
    DateTime refreshedAt;
    // The step of the main quest up to which its story and introductions have been started.
    int announcedStep = 0;

    // Set while the game is already leaving the session, so that it isn't disconnected twice. It blocks no request.
    bool isDisconnect = false;

    // The id of an account that was just created, so that its first login can set IsCreate.
    std::string createdId;

private:
    void Init() override;
    void OnUpdate() override { replies.HandOver(); }
};
