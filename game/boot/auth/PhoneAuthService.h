// Signs players in with the accounts that their phone holds. The user of the last run is signed in again automatically.
// Derived classes implement the sign-in dialog of each platform.
#pragma once

#include "engine/device/Services.h"
#include "game/boot/auth/AuthService.h"

class PhoneAuthService : public AuthService {
public:
    explicit PhoneAuthService(SignInService& service) : mService(service) {}

    Task<AuthResult> Init() override;
    Task<LoginResult> Login(AuthType authType, bool isAuto) override;
    Task<> LogOut() override;

    bool EnablePush() const override { return mService.IsPushEnabled(); }
    void EnablePush(bool isEnabled) override { mService.EnablePush(isEnabled); }

protected:
    // Shows the sign-in and returns the user's id; empty if it failed or the player cancelled.
    virtual Task<std::string> SignIn(SignInService::Account account) = 0;

    SignInService& mService;

private:
    // How many frames to wait for the service to report the user of the last run.
    static constexpr int AUTO_DELAY_FRAME = 3;

    Task<std::string> LoginUser(SignInService::Account account, bool isAuto);
};
