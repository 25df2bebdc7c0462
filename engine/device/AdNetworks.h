// The SDKs that show rewarded ads on a phone; a desktop has neither. All their callbacks run on the main thread.
#pragma once

#include <memory>
#include <string>

#include "engine/observe/Callback.h"
#include "engine/time/Task.h"

// Google's network. Each advertisement is loaded ahead and shown once.
struct AdMobService {
    // A loaded ad. Destroying it releases the ad, but doesn't stop one that is already showing.
    struct RewardedAd {
        virtual ~RewardedAd() = default;
        virtual bool CanShow() const = 0;
        // Shows the ad. `earned` is called when the player has watched enough of it.
        virtual void Show(Callback<> earned) = 0;

        Callback<> closed;
        Callback<int> failed;    // with the network's error code
        Callback<int64_t> paid;  // with what the advertiser pays, in millionths
    };

    virtual ~AdMobService() = default;
    // Passes the player's consent on to the mediated ad networks.
    virtual void PassConsentOn() = 0;
    virtual Task<> Start() = 0;
    // The callback gets the ad, or null and an error message.
    virtual void Load(const std::string& unitId, Callback<std::shared_ptr<RewardedAd>, const std::string&> done) = 0;
    // Opens the ad network's debugging page.
    virtual void OpenInspector() = 0;
};

// The network of the ONE store: one video, which is loaded again for each show.
struct RewardVideoService {
    virtual ~RewardVideoService() = default;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void Load(const std::string& placementId) = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;

    Callback<const std::string&> loadFailed, openFailed;  // with an error message
    Callback<> opened, closed;
};
