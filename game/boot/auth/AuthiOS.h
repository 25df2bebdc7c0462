// The sign-in of Apple's devices: the player proves an Apple ID or a Google account, and the proof signs in. Apple only
// sees the hash of a random nonce and the accounts' service the nonce itself, so a token that was overheard is of no use.
#pragma once

#include "game/boot/auth/PhoneAuthService.h"

class AuthiOS : public PhoneAuthService {
public:
    AuthiOS(SignInService& service, AppleSignInService& apple) : PhoneAuthService(service), mApple(apple) {}

    DeviceAuthType GetDeviceAuthType() const override { return DeviceAuthType::iOS; }

private:
    Task<std::string> SignIn(SignInService::Account account) override;
    Task<std::string> LoginGoogle();
    Task<std::string> LoginApple();

    AppleSignInService& mApple;
};
