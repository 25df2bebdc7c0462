// Sign-in on Android phones, where the service shows its own dialog.
#pragma once

#include "game/boot/auth/PhoneAuthService.h"

class AuthAos : public PhoneAuthService {
public:
    using PhoneAuthService::PhoneAuthService;

    DeviceAuthType GetDeviceAuthType() const override { return DeviceAuthType::AOS; }

private:
    Task<std::string> SignIn(SignInService::Account account) override;
};
