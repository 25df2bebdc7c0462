#include "game/boot/auth/AuthAos.h"

Task<std::string> AuthAos::SignIn(SignInService::Account account) {
    // Without signing out first, Google would silently choose the previous account again.
    if (account == SignInService::Account::Google && !mService.UserId().empty()) co_await mService.SignOut();
    co_return co_await mService.SignIn(account);
}
