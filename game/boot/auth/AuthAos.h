// The sign-in of Android phones, whose service asks the player by itself.
#pragma once

#include "game/boot/auth/PhoneAuthService.h"

class AuthAos : public PhoneAuthService {
public:
    using PhoneAuthService::PhoneAuthService;

    DeviceAuthType GetDeviceAuthType() const override { return DeviceAuthType::AOS; }

private:
    Task<std::string> SignIn(SignInService::Account account) override;
};
