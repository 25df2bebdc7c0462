/*
 * Turns a phone's Google or Apple user into the game's account id. Login catches errors of the
 * service and treats them like an empty user id, so callers get a failed result and no exception
 * from that step. LoginUser first looks for the user of the last run and otherwise calls the
 * platform's SignIn.
 */
#include "game/boot/auth/PhoneAuthService.h"

#include <fmt/format.h>

#include "engine/device/Log.h"
#include "engine/time/Failure.h"

Task<AuthResult> PhoneAuthService::Init() {
    std::string status = co_await mService.Start();
    co_return AuthResult(status == "Available", status);
}

Task<LoginResult> PhoneAuthService::Login(AuthType authType, bool isAuto) {
    if (authType == AuthType::Guest) co_return co_await LoginGuest(isAuto);
    if (authType != AuthType::Google && authType != AuthType::Apple) co_return LoginResult();

    bool isGoogle = authType == AuthType::Google;
    std::string user;
    try {
        user = co_await LoginUser(isGoogle ? SignInService::Account::Google : SignInService::Account::Apple, isAuto);
    } catch (const std::exception&) {
        LogFailure("signing in");
    }
    if (user.empty()) co_return LoginResult();
    SetLastLoginAuthType(authType);
    // The suffix keeps equal user ids of the two providers apart: user "abc" becomes "abc_Google"
    // or "abc_Apple".
    co_return LoginResult{LoginOutcome::signedIn, fmt::format("{}_{}", user, isGoogle ? "Google" : "Apple")};
}

Task<std::string> PhoneAuthService::LoginUser(SignInService::Account account, bool isAuto) {
    if (isAuto) {
        // Ends as soon as a user appears. If there is none after these frames, the sign-in below
        // runs even for an automatic login.
        for (int frame = 0; frame < AUTO_DELAY_FRAME && mService.UserId().empty(); ++frame) co_await NextFrame();
        if (!mService.UserId().empty()) co_return mService.UserId();
    }
    co_return co_await SignIn(account);
}

Task<> PhoneAuthService::LogOut() {
    // Read before the type is reset, because a guest has no session at the service to end.
    bool isGuest = LastLoginAuthType() == AuthType::Guest;
    // Done first, so that the next start asks the player even if signing out fails.
    SetLastLoginAuthType(AuthType::Max);
    if (!isGuest) co_await mService.SignOut();
}
