// The calls of the shop: goods, products, packages and coupons.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Goods and products ----

struct BuyItemReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/BuyItem";
    int shop_tid = 0;
    // Starts at 1, not 0, so a request that sets only shop_tid buys a single piece.
    int buy_count = 1;
    RECORD(BuyItemReq, shop_tid, buy_count)
};
struct BuyItemRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    // One record for the goods just bought. MidnightRefreshRes brings the limits as a list, so
    // merge this one and replace them with that.
    Shared<BuyLimitInfo> buyLimit;
    // A purchase can change advertisement buffs too; ActiveAdBuffRes is the other answer that
    // carries them.
    Records<AdBuffInfo> adBuffInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BuyItemRes, resourceInfos, rewardResult, buyLimit, adBuffInfos, questUpdateInfo)
};

// Asks about a store product by its text id, while BuyItemReq names its goods by a numeric tid.
// The two ids are not interchangeable.
struct CheckBillingBuyLimitReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/CheckBillingBuyLimit";
    std::string productId;
    RECORD(CheckBillingBuyLimitReq, productId)
};
// Adds nothing to DefaultRes: the outcome of the check has to be read from the base, as there is
// no flag or count here.
struct CheckBillingBuyLimitRes : DefaultRes {};

struct FreeInappBillingReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/FreeInappBilling";
    std::string productId;
    bool use_ticket = false;  // the product's advertisement was skipped
    RECORD(FreeInappBillingReq, productId, use_ticket)
};
// Rewards can arrive in two ways. With sendReward they wait in a mail, which GetMailInfoReq can
// fetch; rewardResult is the place for those in the answer itself.
struct FreeInappBillingRes : DefaultRes {
    bool sendReward = false;  // a mail holds the rewards
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    Shared<BuyLimitInfo> buyLimit;
    QuestUpdateInfo questUpdateInfo;
    RECORD(FreeInappBillingRes, sendReward, rewardResult, resourceInfos, buyLimit, questUpdateInfo)
};

struct PaymentEventRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/PaymentEventReward";
    int step = 0;
    RECORD(PaymentEventRewardReq, step)
};
struct PaymentEventRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    // Brings the billing state along with the reward, so the step just claimed can be shown
    // without another call.
    Shared<BillingInfo> billingInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(PaymentEventRewardRes, rewardResult, billingInfo, questUpdateInfo)
};

// ---- Packages ----

struct RetentionPackageRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/RetentionPackageReward";
    // Spelled product_id here and productId in the two billing requests above. Keep each spelling
    // as it is, since RECORD is given the field names.
    std::string product_id;
    RECORD(RetentionPackageRewardReq, product_id)
};
struct RetentionPackageRewardRes : DefaultRes {
    Shared<BuyLimitInfo> buyLimit;
    Shared<RewardResult> rewardResult;
    RECORD(RetentionPackageRewardRes, buyLimit, rewardResult)
};

// Needs two numbers, the step and an index, and both start at 0. A caller that sets one and
// forgets the other still sends a well-formed request.
struct BuyRelayPackageReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/BuyRelayPackage";
    int step = 0;
    int index = 0;
    RECORD(BuyRelayPackageReq, step, index)
};
struct BuyRelayPackageRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Shared<RelayPackageInfo> relayPackageInfo;
    RECORD(BuyRelayPackageRes, rewardResult, relayPackageInfo)
};

struct ChooseChoicePackageRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/ChooseChoicePackageReward";
    // The client sends the chosen rewards themselves, as full records and not as indexes. The
    // answer adds no fields, so it does not repeat the choice.
    Records<RewardInfo> rewards;
    RECORD(ChooseChoicePackageRewardReq, rewards)
};
struct ChooseChoicePackageRewardRes : DefaultRes {};

// Asks about several products at once. The answer is a list of ids and not of flags, so match by
// id and not by position.
struct PackagePipmarkReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/PackagePipmark";
    std::vector<std::string> productIDs;
    RECORD(PackagePipmarkReq, productIDs)
};
struct PackagePipmarkRes : DefaultRes {
    std::vector<std::string> pipmarkProductIds;
    RECORD(PackagePipmarkRes, pipmarkProductIds)
};

struct UpdateMonthlyPackageOpenDateReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/UpdateMonthlyPackageOpenDate";
    std::optional<std::vector<std::string>> productIDs;  // always null
    RECORD(UpdateMonthlyPackageOpenDateReq, productIDs)
};
// Has no fields of its own, so new dates cannot be read from this answer.
struct UpdateMonthlyPackageOpenDateRes : DefaultRes {};

// ---- Coupons ----

struct UseCouponReq : DefaultReq {
    // Lies under Item, unlike the other calls of this header, which lie under Shop.
    static constexpr auto path = "api/v1/Item/UseCoupon";
    std::string coupon;
    RECORD(UseCouponReq, coupon)
};
struct UseCouponRes : DefaultRes {
    Shared<CouponInfo> useCouponInfo;
    // The rewards come in the answer itself, next to the record of the coupon.
    Shared<RewardResult> rewardResult;
    RECORD(UseCouponRes, useCouponInfo, rewardResult)
};
