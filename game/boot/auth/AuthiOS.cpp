/*
 * Obtains proof of identity from Google or Apple and exchanges it for a user id at the accounts'
 * service. Both paths return an empty id if the player gives no proof, which
 * PhoneAuthService::Login reports as a failed login.
 */
#include "game/boot/auth/AuthiOS.h"

#include "engine/device/Bytes.h"

using Account = SignInService::Account;

// Returns cryptographically random characters. The alphabet has 64 of them, so that all are equally likely.
static std::string GenerateRandomString(size_t length) {
    constexpr std::string_view alphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
    // Each character comes from exactly 256 / 64 = 4 byte values. With 60 characters, the first 16
    // would come up more often than the others.
    static_assert(256 % alphabet.size() == 0);
    std::string text = RandomBytes(length);
    // The cast keeps the index from becoming negative where char is signed.
    for (char& letter : text) letter = alphabet[uint8_t(letter) % alphabet.size()];
    return text;
}

Task<std::string> AuthiOS::SignIn(Account account) {
    return account == Account::Google ? LoginGoogle() : LoginApple();
}

Task<std::string> AuthiOS::LoginGoogle() {
    auto idToken = co_await mApple.AskGoogleIdToken();
    if (!idToken) co_return "";
    co_return co_await mApple.SignIn({.account = Account::Google, .idToken = *idToken});
}

Task<std::string> AuthiOS::LoginApple() {
    // The same nonce must be used in both calls below: hashed for Apple, and in plain form for the
    // sign-in that checks the token.
    std::string rawNonce = GenerateRandomString(32);
    auto appleId = co_await mApple.AskAppleId(ToHex(Sha256(rawNonce)));
    if (!appleId) co_return "";
    std::string user =
        co_await mApple.SignIn({Account::Apple, appleId->identityToken, rawNonce, appleId->authorizationCode});
    // Apple only sends the name with the first sign-in.
    if (!user.empty() && appleId->fullName) co_await mApple.SetDisplayName(*appleId->fullName);
    co_return user;
}
