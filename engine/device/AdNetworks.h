// The networks that show advertisements for a reward on a phone. A desktop has neither. Whatever they tell, they tell on
// the main thread.
#pragma once

#include <memory>
#include <string>

#include "engine/observe/Callback.h"
#include "engine/time/Task.h"

// Google's network. Each advertisement is loaded ahead and shown once.
struct AdMobService {
    // Letting go of it releases it, but doesn't end a show that has begun.
    struct RewardedAd {
        virtual ~RewardedAd() = default;
        virtual bool CanShow() const = 0;
        // `earned` follows when the player has watched enough of it.
        virtual void Show(Callback<> earned) = 0;

        Callback<> closed;
        Callback<int> failed;    // with the network's error code
        Callback<int64_t> paid;  // with what the advertiser pays, in millionths
    };

    virtual ~AdMobService() = default;
    // Tells the networks that it mediates for that the player consents.
    virtual void PassConsentOn() = 0;
    virtual Task<> Start() = 0;
    // Hands over the advertisement, or null and what went wrong.
    virtual void Load(const std::string& unitId, Callback<std::shared_ptr<RewardedAd>, const std::string&> done) = 0;
    // The network's own page for those who test.
    virtual void OpenInspector() = 0;
};

// The network of the ONE store: one video, which is loaded again for each show.
struct RewardVideoService {
    virtual ~RewardVideoService() = default;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void Load(const std::string& placementId) = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;

    Callback<const std::string&> loadFailed, openFailed;  // with what went wrong
    Callback<> opened, closed;
};
