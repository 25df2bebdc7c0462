/*
 * Keeps one rewarded ad ready and pays the player for watching it. Init requests the first ad once
 * consent allows it, and the loaded ad passes through Hold, which connects its callbacks before
 * storing it in `rewardedAd`. When that ad closes, fails or reports its value, LoadRewardedAd
 * drops it and asks for the next. A finished ad starts ProcessAdReward, which gives the reward and
 * then counts the view.
 */
#include "game/boot/ads/IGoogleAdsManager.h"

#include "engine/Engine.h"
#include "engine/device/Services.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/UIBase.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

static AdMobService& AdMob() {
    return *Engine::I().services->adMob;
}

Task<> IGoogleAdsManager::Init() {
    // Without consent nothing is started or loaded here.
    if (!Engine::I().services->consent->CanRequestAds()) co_return;
    AdMob().PassConsentOn();
    co_await NextFrame();
    co_await AdMob().Start();
    LoadRewardedAd();
}

void IGoogleAdsManager::OpenAdInspector() {
    AdMob().OpenInspector();
}

void IGoogleAdsManager::ShowAd() {
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    // The callbacks of the running advertisement clear `rewardedAd`, so this local copy keeps it alive.
    if (auto ad = rewardedAd; ad && ad->CanShow()) return ad->Show({this, [this] { life.Run(ProcessAdReward()); }});
    AppManager::I().OpenGlobalFlowUI("광고가 소진되었습니다. 잠시 후 다시 시도해주세요.", 0.5f);
    // The player has to ask again; this request only raises the chance that an ad is ready by
    // then.
    LoadRewardedAd();
}

void IGoogleAdsManager::LoadRewardedAd() {
    // The old ad goes before the request. If the table has no unit or loading fails, none is held,
    // and the next ShowAd is what tries again.
    rewardedAd = nullptr;
    // Only release builds show real advertisements. The others use the unit for tests.
    auto unitId =
        TableMgr::Get<tc_const_string>("googld_ads_unit_id", int(AppVersion::CurDeploy == AppDeploy::Shipping));
    if (!unitId) return Log::Error("the tables name no unit of advertisements");
    auto done = [this](Shared<AdMobService::RewardedAd> ad, const std::string& error) {
        if (!ad || !error.empty()) return Log::Warning("Rewarded ad failed to load an ad with error : {}", error);
        Hold(std::move(ad));
    };
    AdMob().Load(unitId->VALUE, {this, done});
}

void IGoogleAdsManager::Hold(Shared<AdMobService::RewardedAd> ad) {
    ad->closed = {this, &IGoogleAdsManager::LoadRewardedAd};
    ad->failed = {this, [this](int code) {
                      Log::Warning("OnAdFullScreenContentFailed CODE:{}", code);
                      LoadRewardedAd();
                  }};
    ad->paid = {this, [this](int64_t value) {
                    Log::Info("RewardAd : {}", value);
                    LoadRewardedAd();
                }};
    // Stored last, when its callbacks are already connected.
    rewardedAd = std::move(ad);
}

// The reward waits until the game is visible again.
Task<> IGoogleAdsManager::ProcessAdReward() {
    co_await NextFrame();
    AdReward();
    co_await NextFrame();
    CountWatchedAd();
}

void IGoogleAdsManager::CountWatchedAd() {
    auto& user = UserDataManager::I().userInfo;
    // Views are counted for each account, so without a user there is no key to count under.
    if (!user) return;
    auto& settings = *Engine::I().settings;
    std::string key = fmt::format("ShowAdCount:{}", user->uid);
    int64_t count = settings.GetInt(key) + 1;
    settings.SetInt(key, count);
    settings.Save();
    // Only an exact match opens the offer. With a value of 10, the tenth view opens it and the
    // eleventh doesn't, because the stored count keeps growing.
    auto offerAt = TableMgr::Get<tc_const>("ad_package_view_count", 0);
    if (offerAt && count == offerAt->VALUE)
        AppManager::I().OpenLater("01_Contents/UI/Shop/RES/Bundle/RemoveAdPackagePopup");
}
