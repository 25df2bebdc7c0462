/*
 * Plays one rewarded video at a time through the shared video service. OnCreate connects the
 * callbacks, ShowAd starts ShowAdMax, and that task loads a video if none is ready, waits frame by
 * frame and shows it. The reward comes from the closed callback.
 */
#include "game/boot/ads/IOneAdsManager.h"

#include "engine/Engine.h"
#include "engine/device/Services.h"
#include "game/userdata/client/UserDataManager.h"

static constexpr const char* placementId = "Q7mZr2Kx9pLw4Tb";

static RewardVideoService& Video() {
    return *Engine::I().services->rewardVideo;
}

void IOneAdsManager::OnCreate() {
    auto& video = Video();
    video.loadFailed = {this, [this](const std::string& error) {
                            // Ends the wait in ShowAdMax, which then shows nothing.
                            mIsBeginAd = false;
                            Log::Error("Reward video ad failed to load an ad with error : {}", error);
                        }};
    video.openFailed = [](const std::string& error) {
        Log::Error("Reward video ad failed to open an ad with error : {}", error);
    };
    // The next video is requested while this one plays, which shortens the next wait.
    video.opened = {this, [] { Video().Load(placementId); }};
    video.closed = {this, &IOneAdsManager::AdReward};
}

void IOneAdsManager::ShowAd() {
    // Repeated requests are dropped while one is still waiting.
    if (mIsBeginAd) return;
    Video().SetUserId(std::to_string(User().uid));
    life.Run(ShowAdMax());
}

Task<> IOneAdsManager::ShowAdMax() {
    mIsBeginAd = true;
    if (!Video().IsLoaded()) Video().Load(placementId);
    while (mIsBeginAd && !Video().IsLoaded()) co_await NextFrame();
    if (std::exchange(mIsBeginAd, false)) Video().Show();
}
