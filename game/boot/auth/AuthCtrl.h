// The access point to this device's sign-in service.
#pragma once

#include "game/boot/auth/AuthService.h"
#include "game/core/app/MonoSingleton.h"

// Forwards each call to the one service that Init chose. The callers needn't know whether it is a
// phone's or the plain guest service.
class AuthCtrl : public MonoSingleton<AuthCtrl> {
    COMPONENT(AuthCtrl)

public:
    Task<AuthResult> AuthInit() { return mAuthService->Init(); }
    DeviceAuthType GetDeviceAuthType() const { return mAuthService->GetDeviceAuthType(); }
    Task<LoginResult> Login(AuthType authType, bool isAuto) { return mAuthService->Login(authType, isAuto); }
    Task<> LogOut() { return mAuthService->LogOut(); }

    // Whether push notifications are enabled.
    bool PushEnable() const { return mAuthService->EnablePush(); }
    // Depending on the service, this changes the phone's push service or only a stored setting.
    void SetPushEnable(bool isEnabled) { mAuthService->EnablePush(isEnabled); }

private:
    void Init() override;

    // Set by Init and used without a check, so no call may come before it.
    std::unique_ptr<AuthService> mAuthService;
};
