// The advertisements of the builds for Google's and Apple's stores. It always tries to hold one that is loaded, counts
// those that the player has watched on this device, and offers their removal once.
#pragma once

#include "engine/device/AdNetworks.h"
#include "game/core/app/IAdsManager.h"

class IGoogleAdsManager : public IAdsManager {
    COMPONENT(IGoogleAdsManager)

public:
    Task<> Init() override;
    void OpenAdInspector() override;

private:
    void ShowAd() override;
    // Releases the loaded ad and requests the next one.
    void LoadRewardedAd();
    void Hold(Shared<AdMobService::RewardedAd> ad);
    Task<> ProcessAdReward();
    static void CountWatchedAd();

    Shared<AdMobService::RewardedAd> rewardedAd;
};
