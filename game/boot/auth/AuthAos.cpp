#include "game/boot/auth/AuthAos.h"

Task<std::string> AuthAos::SignIn(SignInService::Account account) {
    // Somebody who is signed in with another account would stay.
    if (account == SignInService::Account::Google && !mService.UserId().empty()) co_await mService.SignOut();
    co_return co_await mService.SignIn(account);
}
