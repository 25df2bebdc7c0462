// Interfaces to the services that only a phone offers: ad consent, marketing attribution, the store's rating dialog,
// Google and Apple sign-in, and a few facts about the device. The desktop implementations return a sensible default and
// write to the log.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/device/AdNetworks.h"
#include "engine/time/Task.h"

// Whether the player lets advertisements use data, as the law of the country asks.
struct ConsentService {
    virtual ~ConsentService() = default;
    // Refreshes the consent status. Returns an error message, or an empty string on success.
    virtual Task<std::string> Update(bool underAgeOfConsent) = 0;
    // Asks the player where that is required.
    virtual void ShowFormIfRequired() = 0;
    virtual bool CanRequestAds() const = 0;
};

// Tells the marketing service which players an advertisement has won, and how far they come.
struct AttributionService {
    virtual ~AttributionService() = default;
    virtual void Start() = 0;
    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SetConsent(bool dataUsage, bool adsPersonalization) = 0;
    // Lets the service read the player's ad consent.
    virtual void EnableTcfDataCollection() = 0;
    virtual void SendEvent(const std::string& name, const std::map<std::string, std::string>& values) = 0;
};

// The store's own dialog in which players rate the game. The store doesn't say whether it was really shown.
struct ReviewService {
    virtual ~ReviewService() = default;
    // Both return the store's error code, or 0. The dialog opens only after a successful request.
    virtual Task<int> Request() = 0;
    virtual Task<int> Launch() = 0;
};

// Sign-in with Google and Apple accounts, and push notifications.
struct SignInService {
    enum class Account { Google, Apple };

    virtual ~SignInService() = default;
    // Initialises the service. Returns "Available", or the name of the problem.
    virtual Task<std::string> Start() = 0;
    // The id of the signed-in user, or empty. A user from an earlier run appears a few frames after the start.
    virtual std::string UserId() const = 0;
    // Shows the sign-in and returns the user's id; empty if it failed or the player cancelled.
    virtual Task<std::string> SignIn(Account account) = 0;
    virtual Task<> SignOut() = 0;

    virtual bool IsPushEnabled() const = 0;
    // Turns push notifications on or off for this device, asking for permission where needed.
    virtual void EnablePush(bool isEnabled) = 0;
};

// Signing in on Apple's devices takes two steps: the player proves who they are, and the proof is shown to the service
// that keeps the accounts.
struct AppleSignInService {
    struct AppleId {
        std::string identityToken, authorizationCode;
        std::optional<std::string> fullName;  // as the player's language writes names
    };
    struct Credential {
        SignInService::Account account;
        std::string idToken, rawNonce, accessToken;
    };

    virtual ~AppleSignInService() = default;
    // Both return nothing on failure or if the player cancelled. Apple is asked for name and mail address, and writes
    // the nonce into its token.
    virtual Task<std::optional<AppleId>> AskAppleId(std::string hashedNonce) = 0;
    virtual Task<std::optional<std::string>> AskGoogleIdToken() = 0;

    // Returns the user's id, which SignInService then reports too; empty if the credential is rejected.
    virtual Task<std::string> SignIn(Credential credential) = 0;
    virtual Task<> SetDisplayName(std::string name) = 0;
};

// The phone itself.
struct PhoneService {
    virtual ~PhoneService() = default;
    virtual void ShowToast(const std::string& text) = 0;
    // Two letters; empty when unknown.
    virtual std::string GetCountryCode() = 0;
    // The package of the store that installed the game, or nothing when none did.
    virtual std::optional<std::string> InstallerPackageName() = 0;
};

struct Services {
    std::unique_ptr<ConsentService> consent;
    std::unique_ptr<AttributionService> attribution;
    std::unique_ptr<ReviewService> review;
    // Null on a desktop.
    std::unique_ptr<SignInService> signIn;
    std::unique_ptr<PhoneService> phone;
    // Also null on phones without Apple sign-in.
    std::unique_ptr<AppleSignInService> appleSignIn;
    std::unique_ptr<AdMobService> adMob;
    std::unique_ptr<RewardVideoService> rewardVideo;

    static std::unique_ptr<Services> Desktop();
};
