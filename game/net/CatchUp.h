// Brings the player's state back in line with the server's after a reply was lost. The server may have carried the call
// out, and it never repeats what a reply said; only the login returns the whole player. So the client signs in again,
// without leaving the scene:
//
//   1. It asks for the quests, with pauses, until the server answers.
//   2. It holds new calls back and lets those under way finish, because the login ends the session they carry.
//   3. It sends the login until a reply arrives, and assigns that into the player that scene and screens already hold.
//
// ServerCall starts the catch-up and checks its state; the lost call itself is not repeated. Each Session owns one
// CatchUp.
#pragma once

#include "engine/time/Scope.h"
#include "game/core/ui/GlobalMsg.h"

class CatchUp {
public:
    // Starts catching up, unless that is under way already or nobody is signed in.
    void Begin();
    // Forgets everything; for the end of the session.
    void Reset();

    // Whether the player's state may differ from the server's.
    bool IsBehind() const { return mStep != Step::None; }
    // Whether calls that carry the session have to wait.
    bool HoldsCalls() const { return mStep == Step::SigningIn; }

    // Kept by ServerCall: how many calls await their reply.
    int callsUnderWay = 0;
    // Kept by ServerCall: whether the server has left the latest request without an answer until its time was up.
    bool isServerSilent = false;

private:
    enum class Step { None, WaitingForServer, SigningIn };

    Task<> Run();
    Task<> WaitForServer();
    // False when the server refuses the player.
    Task<bool> SignIn();
    // Waits before the next attempt, and tells the player once the server has been away for long.
    Task<> Pause(int attempt);

    Step mStep = Step::None;
    // When the server last answered, in real seconds of the game's clock.
    double mSilentSince = 0;
    std::optional<MsgHandle> mAwayMessage;
};
