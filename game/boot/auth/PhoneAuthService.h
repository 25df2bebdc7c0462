// Signs players in with the accounts that their phone holds. Whoever was signed in when the game last ran is let in again;
// how anybody else is asked differs between the kinds of phones.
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
    // Asks the player and gives the user's id; empty when that failed or the player thought better of it.
    virtual Task<std::string> SignIn(SignInService::Account account) = 0;

    SignInService& mService;

private:
    // Frames within which the service tells who was signed in when the game last ran.
    static constexpr int AUTO_DELAY_FRAME = 3;

    Task<std::string> LoginUser(SignInService::Account account, bool isAuto);
};
