/*
 * Adds up the per cent by which a player has raised one stat, from the player's attributes,
 * unexpired subscriptions and the hot time, and applies such a per cent to an amount.
 */
#include "server/RewardBonus.h"

#include "game/battle/stats/AttributeController.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StatGain.h"
#include "server/HotTime.h"

static float SubscriptionBonus(const UserInfo& user, int64_t now, eUserStatType stat) {
    float percent = 0;
    for (auto& subscription : user.billingInfo.subscriptionInfos) {
        auto row = TableMgr::Get<tc_subscription_reward>(subscription->product_id);
        // A subscription no longer counts in the very second of its expire_date.
        if (!row || subscription->expire_date <= now) continue;
        for (StatGain gain : StatList(row->STAT_TYPE, row->STAT_VALUE)) percent += gain.type == stat ? gain.value : 0;
    }
    return percent;
}

float RewardBonus(Caller& caller, eUserStatType stat) {
    int64_t now = caller.realm.Now();
    return AttributeController(caller.user, now).GetStatTypeSum(stat, true) +
           SubscriptionBonus(caller.user, now, stat) + HotTimeBonus(caller.realm.Today(), stat);
}

BigInteger WithBonus(const BigInteger& amount, float percent) {
    // Whole hundredths of a per cent keep the sum in integers: 12.5 becomes 1250, so 200 grows to
    // 200 * 11250 / 10000 = 225.
    return amount * (10'000 + std::llround(percent * 100)) / 10'000;
}
