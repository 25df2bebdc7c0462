// Gives the client one account id before it talks to the servers. This base class is used on devices without platform
// accounts: players sign in as guests, whose id the device keeps.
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
    declined,   // the player cancelled
    notStored,  // the device can't keep a new guest's id, so the account would be lost with the next start
};

struct LoginResult {
    LoginOutcome outcome = LoginOutcome::failed;
    std::string id;  // the account id
};

class AuthService {
public:
    virtual ~AuthService() = default;

    virtual DeviceAuthType GetDeviceAuthType() const { return DeviceAuthType::Editor; }
    // Initialises the service. Returns whether that worked, and the reason.
    virtual Task<AuthResult> Init();
    // With `isAuto`, the last account is signed in without asking the player.
    virtual Task<LoginResult> Login(AuthType authType, bool isAuto);
    // Forgets how the player signed in.
    virtual Task<> LogOut();

    // Whether push notifications are enabled. Without a push service, the choice is only stored on the device.
    virtual bool EnablePush() const;
    virtual void EnablePush(bool isEnabled);

    // How the player signed in last time.
    static AuthType LastLoginAuthType();
    static void SetLastLoginAuthType(AuthType authType);
    // Whether this id came from a real sign-in and wasn't typed by a developer. Such an id alone gives access to the
    // account, so it is never shown.
    static bool IsPlayersId(std::string_view id);

protected:
    // Warns the player first. A device keeps one guest account for as long as its settings last.
    static Task<LoginResult> LoginGuest(bool isAuto);
};
