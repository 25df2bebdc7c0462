// The shop: goods for currencies, products that cost no money, packages and coupons.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/ShopCalls.h"

namespace Network {

Sent<BuyItemRes> SendBuyItem(int shop_tid, int buy_count);

// Gets a product without a price, if the server says that the player may have it. Of a product for money the
// player is told that nothing is sold here.
void GetFreeProduct(const std::string& productId, bool use_ticket);
// Its two steps. The rewards come by mail; `use_ticket` tells that the product's advertisement was skipped.
Sent<CheckBillingBuyLimitRes> SendCheckBillingBuyLimit(const std::string& productId);
Sent<FreeInappBillingRes> SendFreeInappBilling(const std::string& productId, bool use_ticket);

// The reward for having bought something on this many days.
Sent<PaymentEventRewardRes> SendPaymentEventReward(int reward_step);
// Takes a package that has become free by waiting.
Sent<RetentionPackageRewardRes> SendRetentionPackageReward(const std::string& product_id);
// Takes the relay's next step, if that is a free one.
Sent<BuyRelayPackageRes> SendBuyRelayPackage(int step, int index);
// Tells what is to be in the choice package that the player gets next.
Sent<ChooseChoicePackageRewardRes> SendChooseChoicePackageReward(Records<RewardInfo> rewards);

// These packages have had their badge.
Sent<PackagePipmarkRes> SendPackagePipmark(std::vector<std::string> productIds);
// The player has looked at the monthly packages.
Sent<UpdateMonthlyPackageOpenDateRes> SendUpdateMonthlyPackageOpenDate();

Sent<UseCouponRes> SendUseCoupon(const std::string& coupon);

}  // namespace Network
