// The shop: goods for currencies, products that cost no money, packages and coupons.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/ShopCalls.h"

namespace Network {

Sent<BuyItemRes> SendBuyItem(int shop_tid, int buy_count);

// Gets a free product, if the server allows it. For a product that costs money, the player is told that purchases
// aren't available. Does nothing while the same product is on its way.
void GetFreeProduct(const std::string& productId, bool use_ticket);
bool IsBuying(const std::string& productId);
// The two steps of GetFreeProduct. The rewards come by mail; `use_ticket` means that the product's ad was skipped.
Sent<CheckBillingBuyLimitRes> SendCheckBillingBuyLimit(const std::string& productId);
Sent<FreeInappBillingRes> SendFreeInappBilling(const std::string& productId, bool use_ticket);

// The reward for having bought something on this many days.
Sent<PaymentEventRewardRes> SendPaymentEventReward(int reward_step);
// Takes a package that has become free by waiting.
Sent<RetentionPackageRewardRes> SendRetentionPackageReward(const std::string& product_id);
// Takes the relay's next step, if that is a free one.
Sent<BuyRelayPackageRes> SendBuyRelayPackage(int step, int index);
// Stores the rewards that the player has chosen for the next choice package.
Sent<ChooseChoicePackageRewardRes> SendChooseChoicePackageReward(Records<RewardInfo> rewards);

// Reports that the player has seen these packages, so that they get no badge again.
Sent<PackagePipmarkRes> SendPackagePipmark(std::vector<std::string> productIds);
// The player has looked at the monthly packages.
Sent<UpdateMonthlyPackageOpenDateRes> SendUpdateMonthlyPackageOpenDate();

Sent<UseCouponRes> SendUseCoupon(const std::string& coupon);

}  // namespace Network
