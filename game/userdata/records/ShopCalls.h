// The calls of the shop: goods, products, packages and summons.
#pragma once

#include "game/userdata/models/UserInfo.h"
#include "game/userdata/records/Call.h"

// ---- Goods and products ----

struct BuyItemReq : DefaultReq {
    // The inherited session_id is not listed in this RECORD. It belongs to DefaultReq's own, so a
    // derived request lists just what it adds.
    static constexpr auto path = "api/v1/Shop/BuyItem";
    int shop_tid = 0;
    int buy_count = 0;
    RECORD(BuyItemReq, shop_tid, buy_count)
};
struct BuyItemRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    Shared<BuyLimitInfo> buyLimit;
    Records<AdBuffInfo> adBuffInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BuyItemRes, resourceInfos, rewardResult, buyLimit, adBuffInfos, questUpdateInfo)
};

// Asks about the limit of one product without buying it: the request has no count or payment
// field, and the reply has no payload to merge.
struct CheckBillingBuyLimitReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/CheckBillingBuyLimit";
    std::string productId;
    RECORD(CheckBillingBuyLimitReq, productId)
};
// The answer lies in the inherited result alone, so a caller has to read that even though nothing
// else comes back.
struct CheckBillingBuyLimitRes : DefaultRes {};

struct FreeInappBillingReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/FreeInappBilling";
    // The spelling of product ids differs between the calls: productId here, product_id and
    // productIDs further down. RECORD is given each as it stands, so making them uniform would
    // change the records.
    std::string productId;
    bool use_ticket = false;
    RECORD(FreeInappBillingReq, productId, use_ticket)
};
struct FreeInappBillingRes : DefaultRes {
    bool sendReward = false;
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
    // Shared here, while MidnightRefreshRes holds its BillingInfo by value. A null one means that
    // the player's billing record stays as it is.
    Shared<BillingInfo> billingInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(PaymentEventRewardRes, rewardResult, billingInfo, questUpdateInfo)
};

// ---- Packages ----

struct RetentionPackageRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/RetentionPackageReward";
    std::string product_id;
    RECORD(RetentionPackageRewardReq, product_id)
};
// Has neither resourceInfos nor questUpdateInfo, unlike BuyItemRes. Code that handles both replies
// can't count on those two.
struct RetentionPackageRewardRes : DefaultRes {
    Shared<BuyLimitInfo> buyLimit;
    Shared<RewardResult> rewardResult;
    RECORD(RetentionPackageRewardRes, buyLimit, rewardResult)
};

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
    // Sends whole reward records, not a step or an index as BuyRelayPackageReq does.
    Records<RewardInfo> rewards;
    RECORD(ChooseChoicePackageRewardReq, rewards)
};
// Brings no rewardResult or other player data, so the choice can't be shown from this reply; the
// caller has to keep what it sent.
struct ChooseChoicePackageRewardRes : DefaultRes {};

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
    std::vector<std::string> productIDs;
    RECORD(UpdateMonthlyPackageOpenDateReq, productIDs)
};
struct UpdateMonthlyPackageOpenDateRes : DefaultRes {};

// ---- Summons ----

struct BuySummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/BuySummon";
    // The empty value is 0, and in eSummonType that is weapon, not a "none". A request whose type
    // was forgotten therefore asks for a weapon summon instead of being recognizably unset.
    eSummonType type{};
    int rate_up_tid = 0;
    int summonCount = 0;
    bool use_ticket = false;
    bool use_ads = false;
    RECORD(BuySummonReq, type, rate_up_tid, summonCount, use_ticket, use_ads)
};
struct BuySummonRes : DefaultRes {
    bool fx_result = false;
    Shared<AdInfo> adInfo;
    // Merged record by record: if the player holds diamonds and gold and just gold comes, the
    // diamonds keep their amount.
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    // Being optional, this list replaces the player's own as a whole. If the player has records
    // for weapon and cherish and a list with weapon alone comes, cherish is gone afterwards; if no
    // list comes, both stay. Dropping the optional would turn the replacement into a merge.
    std::optional<Records<SummonInfo>> summonInfos;
    Shared<RateUpSummonEventRewardInfo> rateUpSummonEventRewardInfo;
    QuestUpdateInfo questUpdateInfo;
    Records<RewardInfo> summon_result;
    Shared<BillingView> newBV;
    RECORD(BuySummonRes, fx_result, adInfo, resourceInfos, rewardResult, summonInfos, rateUpSummonEventRewardInfo,
           questUpdateInfo, summon_result, newBV)
};

// Names just the tutorial step. Count, ticket and ad, which BuySummonReq lets the client choose,
// have no field here.
struct TutorialBuySummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/TutorialBuySummon";
    // Unlike eSummonType, eTutorialType starts at 1, so the empty value 0 matches no member and
    // the sender has to set it.
    eTutorialType type{};
    RECORD(TutorialBuySummonReq, type)
};
// A subset of BuySummonRes: fx_result, adInfo, rateUpSummonEventRewardInfo and newBV are absent,
// so code shared by both replies must do without them.
struct TutorialBuySummonRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    std::optional<Records<SummonInfo>> summonInfos;
    QuestUpdateInfo questUpdateInfo;
    Records<RewardInfo> summon_result;
    RECORD(TutorialBuySummonRes, resourceInfos, rewardResult, summonInfos, questUpdateInfo, summon_result)
};

struct RewardSummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/RewardSummon";
    // As in BuySummonReq, a type left unset means weapon.
    eSummonType type{};
    RECORD(RewardSummonReq, type)
};
struct RewardSummonRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    std::optional<Records<SummonInfo>> summonInfos;
    RECORD(RewardSummonRes, rewardResult, summonInfos)
};

struct RewardRateUpSummonReq : DefaultReq {
    // This path lies under User, although the neighbouring calls go to Shop.
    static constexpr auto path = "api/v1/User/RewardRateUpSummon";
    int tid = 0;
    RECORD(RewardRateUpSummonReq, tid)
};
struct RewardRateUpSummonRes : DefaultRes {
    Shared<RateUpSummonEventRewardInfo> rateUpSummonEventRewardInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardRateUpSummonRes, rateUpSummonEventRewardInfo, rewardResult, questUpdateInfo)
};
