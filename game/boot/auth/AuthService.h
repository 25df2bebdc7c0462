// Gives the client one account id before it talks to the servers. This form serves wherever the device holds no accounts
// of its own: players sign in as guests, whose id the device keeps.
#pragma once

#include <string>
#include <utility>

#include "engine/time/Task.h"
#include "game/boot/LoginStep.h"

// Whether the service is ready, and the reason.
using AuthResult = std::pair<bool, std::string>;

enum class LoginOutcome {
    signedIn,
    failed,
    declined,   // the player thought better of it
    notStored,  // the device can't keep a new guest's id, so the account would be lost with the next start
};

struct LoginResult {
    LoginOutcome outcome = LoginOutcome::failed;
    std::string id;  // of the account
};

class AuthService {
public:
    virtual ~AuthService() = default;

    virtual DeviceAuthType GetDeviceAuthType() const { return DeviceAuthType::Editor; }
    // Gets ready; tells whether that worked, and the reason.
    virtual Task<AuthResult> Init();
    // With `isAuto` whoever signed in last time is let in without being asked.
    virtual Task<LoginResult> Login(AuthType authType, bool isAuto);
    // Forgets how the player signed in.
    virtual Task<> LogOut();

    // Whether messages reach the player while the game is closed. Without a service for them, the device keeps the choice.
    virtual bool EnablePush() const;
    virtual void EnablePush(bool isEnabled);

    // How the player signed in last time.
    static AuthType LastLoginAuthType();
    static void SetLastLoginAuthType(AuthType authType);
    // Whether a sign-in gave this id, rather than a developer typed it. It is the whole key to the account, so it is
    // never shown.
    static bool IsPlayersId(std::string_view id);

protected:
    // Warns the player first. A device keeps one guest account for as long as its settings last.
    static Task<LoginResult> LoginGuest(bool isAuto);
};
