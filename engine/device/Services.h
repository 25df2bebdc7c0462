// What only a phone, its store and its networks offer: the player's consent to advertisements, the counting of what
// players reach, the store's rating dialog, the player's accounts at Google and Apple, and a few facts about the device.
// The game speaks to these small interfaces; their desktop forms do the sensible thing and write to the log.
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
    // Brings it up to date; gives what went wrong, or nothing.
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
    // Lets it read the consent that the player gave to advertisements.
    virtual void EnableTcfDataCollection() = 0;
    virtual void SendEvent(const std::string& name, const std::map<std::string, std::string>& values) = 0;
};

// The store's own dialog in which players rate the game. Whether it really shows is the store's secret.
struct ReviewService {
    virtual ~ReviewService() = default;
    // Both give the store's error code, or 0. The dialog opens only after a request that went well.
    virtual Task<int> Request() = 0;
    virtual Task<int> Launch() = 0;
};

// The player's accounts at Google and Apple, and the messages that reach the player while the game is closed.
struct SignInService {
    enum class Account { Google, Apple };

    virtual ~SignInService() = default;
    // Gets ready; gives "Available", or the name of what stands against it.
    virtual Task<std::string> Start() = 0;
    // Who is signed in; empty when nobody is. Whoever was in an earlier run shows up a few frames after the start.
    virtual std::string UserId() const = 0;
    // Lets the player sign in and gives the user's id; empty when that failed or the player thought better of it.
    virtual Task<std::string> SignIn(Account account) = 0;
    virtual Task<> SignOut() = 0;

    virtual bool IsPushEnabled() const = 0;
    // Whether this device gets messages; asks the player for the permission where one is needed.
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
    // Both give nothing when that failed or the player thought better of it. Apple is asked for name and mail address,
    // and writes the nonce into its token.
    virtual Task<std::optional<AppleId>> AskAppleId(std::string hashedNonce) = 0;
    virtual Task<std::optional<std::string>> AskGoogleIdToken() = 0;

    // Gives the user's id, who is then the one that SignInService knows; empty when the proof isn't accepted.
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
    // Null too on phones that have no such thing.
    std::unique_ptr<AppleSignInService> appleSignIn;
    std::unique_ptr<AdMobService> adMob;
    std::unique_ptr<RewardVideoService> rewardVideo;

    static std::unique_ptr<Services> Desktop();
};
