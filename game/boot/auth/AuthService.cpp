/*
 * Signs guests in and keeps the sign-in choices in the device's settings. Login passes guests to
 * LoginGuest, which reuses the stored id or creates one after the player has confirmed a warning.
 * The last account type is recorded only after a successful sign-in, and logging out resets it to
 * AuthType::Max.
 */
#include "game/boot/auth/AuthService.h"

#include "engine/Engine.h"
#include "engine/device/Bytes.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/util/TextPattern.h"

static constexpr const char* guestKey = "vg_GuestUid";
static constexpr const char* typeKey = "scLastLoginAuthType";
static constexpr const char* pushKey = "scPushAgree";

AuthType AuthService::LastLoginAuthType() {
    // AuthType::Max stands for no previous sign-in, and is also the default when nothing is
    // stored.
    return AuthType(Engine::I().settings->GetInt(typeKey, int(AuthType::Max)));
}

void AuthService::SetLastLoginAuthType(AuthType authType) {
    Engine::I().settings->SetInt(typeKey, int(authType));
    Engine::I().settings->Save();
}

bool AuthService::IsPlayersId(std::string_view id) {
    // These marks must match the ids that NewGuestId and PhoneAuthService::Login build.
    return id.starts_with("Guest_") || id.ends_with("_Google") || id.ends_with("_Apple");
}

Task<AuthResult> AuthService::Init() {
    co_return AuthResult(true, "");
}

Task<LoginResult> AuthService::Login(AuthType authType, bool isAuto) {
    if (authType == AuthType::Guest) co_return co_await LoginGuest(isAuto);
    // Other account types need a platform service, so the default result reports a failure.
    co_return LoginResult();
}

Task<> AuthService::LogOut() {
    // The guest id itself stays stored, so the same guest account can be entered again.
    SetLastLoginAuthType(AuthType::Max);
    co_return;
}

bool AuthService::EnablePush() const {
    return Engine::I().settings->GetInt(pushKey) != 0;
}

void AuthService::EnablePush(bool isEnabled) {
    Engine::I().settings->SetInt(pushKey, isEnabled);
}

// The id is the only protection of a guest's account, so it contains random bytes.
static std::string NewGuestId() {
    // The 16 random bytes become 32 hexadecimal digits behind the local time.
    return TextPattern::Format("Guest_{0:yyyyMMddHHmmss}_{1}", DateTime::Local(Clock::I().Date()),
                               ToHex(RandomBytes(16)));
}

static Task<bool> ConfirmGuest() {
    return AppManager::I().Confirm(
        "게스트 로그인은 앱을 지우거나 다른 기기에서 접속 시 플레이 데이터 전체가 사라질 수 있습니다.");
}

Task<LoginResult> AuthService::LoginGuest(bool isAuto) {
    auto& settings = *Engine::I().settings;
    std::string id = settings.GetString(guestKey);
    // An automatic login without a stored id goes on to the warning, as a new account is about to
    // be created.
    if (isAuto && !id.empty()) co_return LoginResult{LoginOutcome::signedIn, id};
    if (!co_await ConfirmGuest()) co_return LoginResult{LoginOutcome::declined};
    if (id.empty()) {
        id = NewGuestId();
        settings.SetString(guestKey, id);
        if (!settings.Save()) {
            // Otherwise the next attempt would find an id that was never written to the device,
            // and would sign in with it.
            settings.Delete(guestKey);
            co_return LoginResult{LoginOutcome::notStored};
        }
    }
    SetLastLoginAuthType(AuthType::Guest);
    co_return LoginResult{LoginOutcome::signedIn, id};
}
