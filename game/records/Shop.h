// What the player has bought and is offered.
#pragma once

#include "game/records/Rewards.h"

// How often one row of the shop, or else one product, was bought within its limit's period.
struct BuyLimitInfo {
    int shop_tid = 0;
    std::string product_id;
    int buy_count = 0;
    int64_t update_date = 0;
    RECORD(BuyLimitInfo, shop_tid, product_id, buy_count, update_date)
};

// Packages that are bought one after another: at each position of the chain, the index of its package.
struct RelayPackageInfo {
    int step = 0;
    std::vector<int> packages;
    int64_t last_update_date = 0;
    int64_t buy_end_date = 0;
    RECORD(RelayPackageInfo, step, packages, last_update_date, buy_end_date)
};

// Packages whose contents the player chooses.
struct ChoicePackageInfo {
    std::vector<std::string> buyPackageIds;
    Records<RewardInfo> choosenRewards;
    int64_t last_update_date = 0;
    int64_t buy_end_date = 0;
    RECORD(ChoicePackageInfo, buyPackageIds, choosenRewards, last_update_date, buy_end_date)
};

struct SubscriptionInfo {
    std::string product_id;
    int64_t expire_date = 0;
    int count = 0;
    int64_t last_reward_date = 0;
    RECORD(SubscriptionInfo, product_id, expire_date, count, last_reward_date)
};

// An offer that the player earns step by step; without a product there is none.
struct HiddenBMInfo {
    int active_count = 0;
    int condition_count = 0;
    int package_lv = 1;
    std::string product_id;
    int64_t end_date = 0;
    RECORD(HiddenBMInfo, active_count, condition_count, package_lv, product_id, end_date)
};

// An offer that closes after a while.
struct BillingView {
    std::string product_id;
    int64_t view_end_date = 0;
    RECORD(BillingView, product_id, view_end_date)
};

struct BillingInfo {
    int64_t last_purchasing_unixtime = 0;
    bool skip_adv = false;  // ad rewards are granted without showing the ad
    Records<SubscriptionInfo> subscriptionInfos;
    Records<BuyLimitInfo> monthly_double_reward_infos;
    std::vector<int> active_season_pass_tids;  // passes whose paid rewards are open
    bool first_billing = false;
    int payment_event_reward_step = 0;
    int daily_payment_count = 0;
    int64_t last_payment_unixtime = 0;
    int64_t retention_package_free_start_time = 0;
    HiddenBMInfo hiddenBMInfo;
    ChoicePackageInfo choicePackageInfo;
    RECORD(BillingInfo, last_purchasing_unixtime, skip_adv, subscriptionInfos, monthly_double_reward_infos,
           active_season_pass_tids, first_billing, payment_event_reward_step, daily_payment_count,
           last_payment_unixtime, retention_package_free_start_time, hiddenBMInfo, choicePackageInfo)
};
