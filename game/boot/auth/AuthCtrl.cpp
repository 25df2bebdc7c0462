/*
 * Chooses the sign-in service from what the device offers, and hands start and logout to AppLinks,
 * so that the application root can call them without including this layer.
 */
#include "game/boot/auth/AuthCtrl.h"

#include "engine/Engine.h"
#include "game/boot/auth/AuthAos.h"
#include "game/boot/auth/AuthiOS.h"
#include "game/core/app/AppLinks.h"

void AuthCtrl::Init() {
    auto& services = *Engine::I().services;
    // The order matters: a device with both services must not fall into the branch for `signIn`
    // alone.
    if (services.signIn && services.appleSignIn) {
        mAuthService = std::make_unique<AuthiOS>(*services.signIn, *services.appleSignIn);
    } else if (services.signIn) {
        mAuthService = std::make_unique<AuthAos>(*services.signIn);
    } else {
        mAuthService = std::make_unique<AuthService>();
    }
}

// Its initialiser runs before any sign-in is requested and only stores the handlers; AuthCtrl::I()
// is called when they are.
[[maybe_unused]] static const bool joined = [] {
    AppLinks::AuthInit = [] { return AuthCtrl::I().AuthInit(); };
    AppLinks::AuthLogOut = [] { return AuthCtrl::I().LogOut(); };
    return true;
}();
