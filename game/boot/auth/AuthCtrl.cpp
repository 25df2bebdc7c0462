#include "game/boot/auth/AuthCtrl.h"

#include "engine/Engine.h"
#include "game/boot/auth/AuthAos.h"
#include "game/core/app/AppLinks.h"

void AuthCtrl::Init() {
    if (auto& phone = Engine::I().services->signIn) {
        mAuthService = std::make_unique<AuthAos>(*phone);
    } else {
        mAuthService = std::make_unique<AuthService>();
    }
}

[[maybe_unused]] static const bool joined = [] {
    AppLinks::AuthInit = [] { return AuthCtrl::I().AuthInit(); };
    AppLinks::AuthLogOut = [] { return AuthCtrl::I().LogOut(); };
    return true;
}();
