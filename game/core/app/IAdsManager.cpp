/*
 * Turns a request for a reward into a claim: RewardAd checks the daily limit and stores the
 * request, OnShowAd decides whether an advertisement comes first, and AdReward sends the claim
 * from the stored fields.
 */
#include "game/core/app/IAdsManager.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/tables/AdTables.h"
#include "game/tables/TableMgr.h"

Task<> IAdsManager::Init() {
    co_await NextFrame();
}

void IAdsManager::RewardAd(eAdRewardType purpose, int which) {
    auto user = AppLinks::SignedInUser();
    auto row = TableMgr::Get<tc_ad_reward>(purpose);
    if (!user || !row) return;
    if (row->ViewsLeft(user->adInfos) <= 0)
        return AppManager::I().OpenGlobalFlowUI("오늘은 더 이상 광고 보기를 할 수 없습니다.", 0.5f);

    // Stored only after the checks above, so a refused request leaves a pending one untouched.
    type = purpose;
    tid = which;
    if (user->billingInfo.skip_adv) return OnShowAd(true);
    bool hasTicket = std::ranges::any_of(user->resourceInfos, [](auto& resource) {
        return resource->sub_type == eSubTypeResource::ad_ticket && resource->GetValue() > 0;
    });
    if (hasTicket && AskForTicket) return AskForTicket(type, {this, &IAdsManager::OnShowAd});
    OnShowAd(false);
}

void IAdsManager::OnShowAd(bool skip_ad) {
    // Set before the branch, because ShowAd may call AdReward at once, which reads it.
    use_ticket = skip_ad;
    skip_ad ? AdReward() : ShowAd();
}

void IAdsManager::AdReward() {
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    Claim(type, tid, use_ticket);
}
