// What only a phone, its store and its networks offer: the player's consent to advertisements, the counting of what
// players reach, the store's rating dialog and a few facts about the device. The game speaks to these small interfaces;
// their desktop forms do the sensible thing and write to the log.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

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
    std::unique_ptr<PhoneService> phone;  // null on a desktop

    static std::unique_ptr<Services> Desktop();
};
