/*
 * Sends the shop's purchases and claims, and merges what their replies bring into the player's
 * data. Plain claims go through SendForReward, which also opens the reward popup; the others set
 * up a Call with handlers of their own, or with none. GetFreeProduct chains two calls, the limit
 * check and then the purchase, and keeps the handle of the current one in `purchases`, where
 * IsBuying looks it up.
 */
#include "game/net/ShopCalls.h"

#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"
#include "game/net/RewardCalls.h"
#include "game/net/SendForReward.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

// The reply's rewards and quests are merged by SendForReward, so only the rest is merged here. The
// retry applies to `tran_error_retry` alone: the request goes out again after 300 ms, while
// another refusal ends the call.
Sent<BuyItemRes> SendBuyItem(int shop_tid, int buy_count) {
    return SendForReward<BuyItemRes>(BuyItemReq{.shop_tid = shop_tid, .buy_count = buy_count},
                                     [](auto& res) { Merge(res.resourceInfos, res.buyLimit, res.adBuffInfos); },
                                     {.retry = 300ms});
}

// ---- Products ----

// By product, the call for which its latest purchase waits.
static std::map<std::string, SentCall> purchases;

// A call that was cut off with its session counts as over, so an old entry doesn't block the
// product after a new login.
bool IsBuying(const std::string& productId) {
    return !purchases[productId].IsOver();
}

void GetFreeProduct(const std::string& productId, bool use_ticket) {
    auto product = TableMgr::Get<tc_shop_billing>(productId);
    if (!product) return;
    if (product->IsForMoney()) {
        AppManager::I().OpenMsgBox("이 버전에서는 유료 상품을 판매하지 않습니다.");
        return;
    }
    if (IsBuying(productId)) return;
    // Copies the id, because the caller's string may be gone when the check is over.
    auto buy = [=] { purchases[productId] = SendFreeInappBilling(productId, use_ticket); };
    purchases[productId] = SendCheckBillingBuyLimit(productId);
    // The purchase replaces the check in the map as soon as the check succeeds, so a second tap is
    // ignored throughout both calls. If the check fails, nothing is bought and the product can be
    // tried again.
    purchases[productId].Then(buy);
}

// Merges nothing: only the outcome matters, and a refusal is shown on the common path.
Sent<CheckBillingBuyLimitRes> SendCheckBillingBuyLimit(const std::string& productId) {
    Call<CheckBillingBuyLimitReq, CheckBillingBuyLimitRes> call({.productId = productId}, {.retry = 300ms});
    return call.Send();
}

static void TellOfMail() {
    User().haveMail = true;
    auto openMailbox = [] {
        NetLinks::OpenMailbox();
        AppManager::I().CloseGlobalMsg();
    };
    AppManager::I().OpenResult("a delivered purchase", [=] {
        AppManager::I().OpenGlobalUI_BtnMsg2("결제상품이 우편으로 지급되었습니다.", "우편으로 가기", openMailbox,
                                             "확인", {});
    });
}

Sent<FreeInappBillingRes> SendFreeInappBilling(const std::string& productId, bool use_ticket) {
    Call<FreeInappBillingReq, FreeInappBillingRes> call({.productId = productId, .use_ticket = use_ticket},
                                                        {.retry = 300ms});
    // Opens no reward popup, unlike SendForReward; if the reply says that the goods were sent, the
    // player is pointed to the mailbox instead.
    call.success = [=](auto& res) {
        Merge(res.resourceInfos, res.questUpdateInfo, res.buyLimit);
        auto product = TableMgr::Get<tc_shop_billing>(productId);
        if (product && product->IsForAdvertisement()) CountAdWatched(eAdRewardType::daily_package);
        // A purchase changes the billing record, and only this call returns it.
        SendGetSeasonPassInfo();
        if (res.sendReward) TellOfMail();
    };
    return call.Send();
}

Sent<PaymentEventRewardRes> SendPaymentEventReward(int reward_step) {
    return SendForReward<PaymentEventRewardRes>(PaymentEventRewardReq{.step = reward_step},
                                                [](auto& res) { Merge(res.billingInfo); }, {.retry = 300ms});
}

// ---- Packages ----

Sent<RetentionPackageRewardRes> SendRetentionPackageReward(const std::string& product_id) {
    return SendForReward<RetentionPackageRewardRes>(RetentionPackageRewardReq{.product_id = product_id},
                                                    [](auto& res) { Merge(res.buyLimit); }, {.retry = 300ms});
}

// Has no retry, so even `tran_error_retry` ends the call as refused.
Sent<BuyRelayPackageRes> SendBuyRelayPackage(int step, int index) {
    Call<BuyRelayPackageReq, BuyRelayPackageRes> call({.step = step, .index = index});
    call.success = [](auto& res) {
        Merge(res.relayPackageInfo, res.rewardResult);
        // The hook is read when the reply arrives. If none is set then, the popup opens at once;
        // otherwise the rewards are handed to the hook.
        auto& show = NetLinks::PlayRelayPackageAni;
        show ? show(res.rewardResult) : NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

// No handler is set, so a caller that needs the reply must take it from the handle.
Sent<ChooseChoicePackageRewardRes> SendChooseChoicePackageReward(Records<RewardInfo> rewards) {
    return Call<ChooseChoicePackageRewardReq, ChooseChoicePackageRewardRes>({.rewards = std::move(rewards)}).Send();
}

Sent<PackagePipmarkRes> SendPackagePipmark(std::vector<std::string> productIds) {
    Call<PackagePipmarkReq, PackagePipmarkRes> call({.productIDs = std::move(productIds)});
    // Keeps the call off the loading cover, and a lost reply shows no message. It also doesn't
    // count as a tap between two equal purchases.
    call.background = true;
    return call.Send();
}

Sent<UpdateMonthlyPackageOpenDateRes> SendUpdateMonthlyPackageOpenDate() {
    return Call<UpdateMonthlyPackageOpenDateReq, UpdateMonthlyPackageOpenDateRes>().Send();
}

// The reply has nothing to merge beyond the rewards and quests that SendForReward handles.
Sent<UseCouponRes> SendUseCoupon(const std::string& coupon) {
    return SendForReward<UseCouponRes>(UseCouponReq{.coupon = coupon}, [](auto&) {});
}

}  // namespace Network
