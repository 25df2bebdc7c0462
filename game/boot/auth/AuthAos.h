// Signs players in with the accounts that their phone holds.
#pragma once

#include "engine/device/Services.h"
#include "game/boot/auth/AuthService.h"

class AuthAos : public AuthService {
public:
    explicit AuthAos(SignInService& service) : mService(service) {}

    DeviceAuthType GetDeviceAuthType() const override { return DeviceAuthType::AOS; }
    Task<AuthResult> Init() override;
    Task<AuthResult> Login(AuthType authType, bool isAuto) override;
    Task<> LogOut() override;

    bool EnablePush() const override { return mService.IsPushEnabled(); }
    void EnablePush(bool isEnabled) override { mService.EnablePush(isEnabled); }

private:
    // Frames within which the service tells who was signed in when the game last ran.
    static constexpr int AUTO_DELAY_FRAME = 3;

    Task<std::string> LoginUser(SignInService::Account account, bool isAuto);

    SignInService& mService;
};
