// The shop. Nothing is sold for money here, so every product that a player gets counts as a purchase.
#include "game/records/calls/ShopCalls.h"

#include "engine/reflect/Letters.h"
#include "game/tables/AdTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "server/Calls.h"
#include "server/Mail.h"
#include "server/shop/Offers.h"
#include "server/shop/Seasons.h"

// Dividing a time by this gives the number of its day. Two times fall on the same day if the
// numbers are equal.
static constexpr int64_t day = 24 * 60 * 60;

// ---- Limits ----

static Shared<BuyLimitInfo> CountPurchase(Caller& caller, int shop_tid, const std::string& product_id, int count = 1) {
    // The pair of ids identifies the record. BuyItem passes the shop_tid and leaves the product id
    // empty, while the billing calls pass 0 and the product id.
    auto limit = HeldOrNew<BuyLimitInfo>(caller.user, shop_tid, product_id);
    limit->buy_count += count;
    limit->update_date = caller.realm.Now();
    caller.Count(eQuestActionType::상점구매하기, count);
    return limit;
}

static eBuyLimitType PeriodOf(const BuyLimitInfo& limit) {
    // Goods are looked up first. Records of billing products have shop_tid 0 and are meant to be
    // found through their product id in the second table. An entry found in neither table gives
    // type 0.
    if (auto goods = TableMgr::Get<tc_shop>(limit.shop_tid)) return eBuyLimitType(goods->BUY_LIMIT_TYPE);
    auto product = TableMgr::Get<tc_shop_billing>(limit.product_id);
    return eBuyLimitType(product ? product->BUY_LIMIT_TYPE : 0);
}

// Expired counts are set to 0 but kept, since clients merge the reply and would keep a record that is missing in it.
static const Hook<NewDay> renewLimits{[](Caller& caller, const NewDay& today) {
    for (auto& limit : caller.user.buyLimitInfos) {
        auto period = PeriodOf(*limit);
        // Limits of types other than these three aren't renewed here, so their counts go on
        // growing.
        if (period == eBuyLimitType::day || (period == eBuyLimitType::week && today.isNewWeek) ||
            (period == eBuyLimitType::month && today.isNewMonth)) {
            limit->buy_count = 0;
        }
    }
}};

// ---- Goods ----

// If the buff is still running, it is extended.
static bool GrantBuff(Caller& caller, const RewardInfo& reward) {
    int64_t seconds = Row<tc_ad_buff>(reward.sub_type).BUFF_TIME * reward.GetValue().ToInt64();
    auto buff = HeldOrNew<AdBuffInfo>(caller.user, reward.sub_type);
    // Time is added to whichever is later, the present or the current end. With 600 seconds at
    // time 900, a buff that ends at 1000 is extended to 1600, and one that ended at 500 runs until
    // 1500.
    buff->expire_date = std::max(buff->expire_date, caller.realm.Now()) + seconds;
    // BuyItem copies this list into its reply, so the client learns the new end date.
    Mention(caller.rewardResult.adBuffInfos, buff);
    return false;
}

static const Granting buffs{eRewardMainType::buff, GrantBuff};

static BuyItemRes BuyItem(Caller& caller, const BuyItemReq& request) {
    constexpr int mostAtOnce = 100'000;
    auto& goods = Row<tc_shop>(request.shop_tid);
    auto& limits = caller.user.buyLimitInfos;
    int count = request.buy_count;
    // Has to come before the count is used: it multiplies the price and the rewards and is added
    // to buy_count, so zero and negative numbers mustn't get further.
    Require(count > 0 && count <= mostAtOnce, eResult::invalid_request);
    Require(tc_unlock::IsOpen(goods.CONTENT_TYPE, caller.user), eResult::closed_contents);
    Seasons::RequireOnSale(caller, goods.CATEGORY);
    Require(goods.IsStepOpen(limits), eResult::prev_step_package_not_buyed);
    Require(goods.CanBuy(limits, count), eResult::buylimit_over);
    // Payment comes before the rewards and the counting, so if it is refused with an exception,
    // nothing has been handed out.
    caller.Pay(goods.COST_RESOURCE_TYPE, goods.Cost(count));
    caller.Grant(goods.Rewards(), count);
    return {.buyLimit = CountPurchase(caller, goods.SHOP_TID, "", count),
            .adBuffInfos = caller.rewardResult.adBuffInfos};
}

// ---- Special kinds of products ----

static bool IsChoiceOpen(const Caller& caller, const tc_choice_package& package) {
    auto& choice = caller.user.billingInfo.choicePackageInfo;
    // A package is open from the required step on until the end date, and only as long as this
    // player hasn't bought it. Other packages stay open after one is bought.
    return Offers::HasReachedStep(caller, "choice_package_open_mainquest_step") &&
           caller.realm.Now() < choice.buy_end_date && !std::ranges::count(choice.buyPackageIds, package.PRODUCT_ID);
}

// A product can open several passes or none. The pointers don't own the rows and are valid only
// while the table keeps them, so use them at once, as the two callers do.
static std::vector<const tc_season_pass*> PassesOf(const tc_shop_billing& product) {
    std::vector<const tc_season_pass*> passes;
    for (auto& pass : TableMgr::GetAllList<tc_season_pass>()) {
        if (pass->PRODUCT_ID == product.PRODUCT_ID) passes.push_back(pass.get());
    }
    return passes;
}

// Tests the conditions of special products without changing anything; TakeFamily later applies
// what was bought. A product can match several of these kinds, so the checks follow one another
// and don't exclude each other.
static void CheckFamily(Caller& caller, const tc_shop_billing& product) {
    auto& billing = caller.user.billingInfo;
    // These packages have their own call, BuyRelayPackage, which also keeps track of the step.
    if (product.BILLING_TYPE == eBillingType::relay_package) throw Refusal{eResult::cant_buy_relay_package};
    if (TableMgr::Get<tc_time_package>(product.PRODUCT_ID)) {
        auto offer = FindHeld<BillingView>(caller.user, product.PRODUCT_ID);
        // The last second of the offer still counts here, whereas the choice packages and the
        // hidden_bm product end exactly at their end date.
        Require(offer && caller.realm.Now() <= offer->view_end_date, eResult::closed_contents);
    }
    if (auto package = TableMgr::Get<tc_choice_package>(product.PRODUCT_ID)) {
        Require(IsChoiceOpen(caller, *package), eResult::closed_contents);
        // ChooseChoicePackageReward must have stored a choice before. It accepts one that fits any
        // open package, so the choice has to be tested again for the package that is really
        // bought.
        Require(package->IsChoice(billing.choicePackageInfo.choosenRewards), eResult::invalid_request);
    }
    if (product.BILLING_TYPE == eBillingType::hidden_bm) {
        auto& bank = billing.hiddenBMInfo;
        // The offer holds for one product at a time. TakeFamily clears product_id after the
        // purchase, and this check then fails until a new offer is set.
        Require(bank.product_id == product.PRODUCT_ID && caller.realm.Now() < bank.end_date, eResult::closed_contents);
        Require(Row<tc_hidden_stage_bm>(bank.package_lv).IsFull(bank), eResult::invalid_request);
    }
    auto isActive = [&](int pass_tid) { return std::ranges::count(billing.active_season_pass_tids, pass_tid) > 0; };
    for (auto* pass : PassesOf(product)) {
        Require(!isActive(pass->PASS_TID), eResult::already_active_season_pass);
        // A NEED_PASS_TID below 1 means that no other pass is needed. Otherwise the needed pass
        // must already be active; one that comes with the same product doesn't count.
        Require(pass->NEED_PASS_TID < 1 || isActive(pass->NEED_PASS_TID), eResult::not_have_need_pass_tid);
    }
}

// Pays for each day since the last payment, also for those on which the player was away.
static void PaySubscription(Caller& caller, SubscriptionInfo& subscription) {
    // The expiry second itself is no longer covered, so the last day that can be paid is the one
    // containing expire_date - 1.
    int64_t now = caller.realm.Now(), last = std::min(now, subscription.expire_date - 1);
    auto row = TableMgr::Get<tc_subscription_reward>(subscription.product_id);
    // With the last payment on day 100 and expiry at the start of day 130, a login on day 103 pays
    // 3 days, and one on day 140 pays 29, up to day 129.
    int64_t days = last / day - subscription.last_reward_date / day;
    if (!row || days < 1) return;
    // After expiry this lies beyond the last covered day, so the next calculation gives fewer than
    // 1 day and nothing more is paid.
    subscription.last_reward_date = now;
    auto rewards = row->Rewards();
    // Several missed days are put together into one mail with multiplied amounts.
    for (auto& reward : rewards) reward.SetValue(reward.GetValue() * days);
    SendMail(caller, row->MAIL_TITLE, row->MAIL_DESC, rewards);
}

static const Hook<NewDay> paySubscriptions{[](Caller& caller, const NewDay&) {
    for (auto& subscription : caller.user.billingInfo.subscriptionInfos) PaySubscription(caller, *subscription);
}};

// The subscription includes the day of purchase. If it is still running, it is extended.
static void Subscribe(Caller& caller, const tc_subscription_reward& row) {
    auto isIt = [&](auto& held) { return held->product_id == row.PRODUCT_ID; };
    auto subscription = FindOrAdd(caller.user.billingInfo.subscriptionInfos, isIt, {row.PRODUCT_ID});
    int64_t today = caller.realm.Now() / day * day;
    // A new or ended subscription is treated as last paid yesterday, so the call below pays for
    // today. One that is still running keeps its date, and a day that was already paid isn't paid
    // twice.
    if (subscription->expire_date <= today) subscription->last_reward_date = today - day;
    // Counting from the start of the day makes the day of purchase a full one. Bought on day 100
    // for 30 days, it covers days 100 to 129; bought again while running, it ends 30 days later
    // than before.
    subscription->expire_date = std::max(subscription->expire_date, today) + row.SUBS_DAY * day;
    ++subscription->count;
    PaySubscription(caller, *subscription);
}

// Applies everything that a product includes. Returns the rewards, which are sent by mail.
static std::vector<RewardInfo> TakeFamily(Caller& caller, const tc_shop_billing& product) {
    auto& billing = caller.user.billingInfo;
    auto rewards = product.Rewards();
    // The daily rewards go out in a mail of their own from PaySubscription and aren't part of the
    // list returned here.
    if (auto row = TableMgr::Get<tc_subscription_reward>(product.PRODUCT_ID)) Subscribe(caller, *row);
    if (TableMgr::Get<tc_choice_package>(product.PRODUCT_ID)) {
        auto& choice = billing.choicePackageInfo;
        choice.buyPackageIds.push_back(product.PRODUCT_ID);
        // Taking the choice out leaves it empty, so the next choice package needs a new one.
        for (auto& chosen : std::exchange(choice.choosenRewards, {})) rewards.push_back(*chosen);
    }
    if (product.BILLING_TYPE == eBillingType::hidden_bm) {
        billing.hiddenBMInfo.product_id.clear();
        // The next offer is checked against the row of the next level in tc_hidden_stage_bm.
        ++billing.hiddenBMInfo.package_lv;
    }
    for (auto* pass : PassesOf(product)) billing.active_season_pass_tids.push_back(pass->PASS_TID);
    return rewards;
}

// ---- Products ----

static const tc_shop_billing& Obtainable(Caller& caller, const std::string& productId) {
    auto& product = Row<tc_shop_billing>(productId);
    auto& user = caller.user;
    // Every check here refuses by throwing, before anything has changed. CheckBillingBuyLimit and
    // FreeInappBilling both go through this method, so the client gets the same answer when it
    // asks and when it takes the product.
    Require(!product.IsForMoney(), eResult::invalid_request);
    Seasons::RequireOnSale(caller, product.CATEGORY);
    Require(!product.IsStageLocked(user.userStageInfo.clear_stage_id), eResult::not_clear_need_stage_id);
    Require(product.IsStepOpen(user.buyLimitInfos), eResult::prev_step_package_not_buyed);
    Require(!product.IsSoldOut(user.buyLimitInfos), eResult::buylimit_over);
    CheckFamily(caller, product);
    return product;
}

static CheckBillingBuyLimitRes CheckBillingBuyLimit(Caller& caller, const CheckBillingBuyLimitReq& request) {
    // The product itself isn't needed: an empty reply says that all checks passed.
    Obtainable(caller, request.productId);
    return {};
}

static void Deliver(Caller& caller, const std::string& title, const std::vector<RewardInfo>& rewards) {
    SendMail(caller, title, "상품이 도착했습니다.", rewards, Const::billing_mail_expire_time);
}

// Counts the day for the payment event. Returns whether this was the player's first purchase, whose rewards are sent by
// mail.
static bool NotePurchase(Caller& caller) {
    auto& billing = caller.user.billingInfo;
    int64_t now = caller.realm.Now();
    // Counts days with a purchase, not purchases: two on the same day add 1. It must come before
    // the next line, which overwrites the date compared here.
    if (billing.last_payment_unixtime / day < now / day) ++billing.daily_payment_count;
    billing.last_payment_unixtime = billing.last_purchasing_unixtime = now;
    // std::exchange sets the mark and returns its old value, so the rewards below are sent once.
    if (std::exchange(billing.first_billing, true)) return false;
    Deliver(caller, "첫 구매 보상", FirstBillingRewards());
    return true;
}

static FreeInappBillingRes FreeInappBilling(Caller& caller, const FreeInappBillingReq& request) {
    auto& product = Obtainable(caller, request.productId);
    // Comes after the checks, so a refused product doesn't use up an advertisement, and before
    // TakeFamily, so nothing is applied if watching is refused.
    if (product.IsForAdvertisement()) caller.WatchAd(eAdRewardType::daily_package, request.use_ticket);
    auto rewards = TakeFamily(caller, product);
    // A product may consist only of a pass or a subscription. Its list of rewards can then be
    // empty, and no mail is sent for it.
    if (!rewards.empty()) Deliver(caller, product.NAME, rewards);
    bool isFirst = NotePurchase(caller);
    return {.sendReward = !rewards.empty() || isFirst, .buyLimit = CountPurchase(caller, 0, product.PRODUCT_ID)};
}

static PaymentEventRewardRes PaymentEventReward(Caller& caller, const PaymentEventRewardReq& request) {
    auto& billing = caller.user.billingInfo;
    auto& row = Row<tc_payment_event>(request.step);
    Require(row.IsReady(billing), eResult::not_have_reward);
    billing.payment_event_reward_step = row.STEP;
    caller.Grant(row.Rewards());
    // The copy is made after the step was stored, so the reply shows the new state.
    return {.billingInfo = std::make_shared<BillingInfo>(billing)};
}

// ---- Packages ----

static RetentionPackageRewardRes RetentionPackageReward(Caller& caller, const RetentionPackageRewardReq& request) {
    auto& billing = caller.user.billingInfo;
    auto& package = Row<tc_retention_package>(request.product_id);
    // The mere existence of the record bars a second claim, whatever its count. renewLimits can
    // set counts to 0 but keeps the records. CountPurchase below creates the record.
    Require(!FindHeld<BuyLimitInfo>(caller.user, 0, request.product_id), eResult::billing_already_rewarded);
    Require(billing.retention_package_free_start_time > 0 && caller.realm.Now() >= package.FreeTime(billing),
            eResult::not_have_reward);
    caller.Grant(Row<tc_shop_billing>(request.product_id).Rewards());
    return {.buyLimit = CountPurchase(caller, 0, request.product_id)};
}

static BuyRelayPackageRes BuyRelayPackage(Caller& caller, const BuyRelayPackageReq& request) {
    auto& relay = caller.user.relayPackageInfo;
    // The comparison with the number of packages also keeps the access to packages[relay.step]
    // below within bounds.
    Require(Offers::HasReachedStep(caller, "relay_package_open_mainquest_step") &&
                caller.realm.Now() < relay.buy_end_date && relay.step < std::ssize(relay.packages),
            eResult::cant_buy_relay_package);
    // The request must name the current step and the option stored for it. If it is sent twice,
    // the second one names a step that has passed and is refused.
    Require(request.step == relay.step && request.index == relay.packages[size_t(relay.step)],
            eResult::invalid_relay_package_info);
    auto& package = Row<tc_relay_package>(request.step, request.index);
    Require(package.FREE > 0, eResult::cant_buy_relay_package);
    ++relay.step;
    caller.Grant(package.Rewards());
    return {.relayPackageInfo = std::make_shared<RelayPackageInfo>(relay)};
}

// The request doesn't name the package, so the choice must be valid for one that is still available.
static ChooseChoicePackageRewardRes ChooseChoicePackageReward(Caller& caller,
                                                              const ChooseChoicePackageRewardReq& request) {
    auto fits = [&](auto& package) { return IsChoiceOpen(caller, *package) && package->IsChoice(request.rewards); };
    Require(Exists(TableMgr::GetAllList<tc_choice_package>(), fits), eResult::invalid_request);
    // A later choice replaces this one. It stays stored until TakeFamily uses it up.
    caller.user.billingInfo.choicePackageInfo.choosenRewards = request.rewards;
    return {};
}

static PackagePipmarkRes PackagePipmark(Caller& caller, const PackagePipmarkReq& request) {
    auto& seen = caller.user.pipmarkProductIds;
    for (auto& id : request.productIDs) {
        Require(TableMgr::Get<tc_shop_billing>(id), eResult::invalid_request_not_show_popup);
        // The list grows during the loop, so an id that appears twice in the request is still
        // added once.
        if (!std::ranges::count(seen, id)) seen.push_back(id);
    }
    return {.pipmarkProductIds = seen};
}

static UpdateMonthlyPackageOpenDateRes UpdateMonthlyPackageOpenDate(Caller& caller,
                                                                    const UpdateMonthlyPackageOpenDateReq&) {
    caller.user.monthlyPackageCategoryOpenDate = caller.realm.Now();
    return {};
}

// ---- Coupons ----

// Coupons are not in a design table because every client can read those. Each player can use each of them once;
// capitals don't matter.
static const std::map<std::string, std::vector<ResourceInfo>> coupons{
    {"WELCOME", {{eSubTypeResource::diamond, 1000}, {eSubTypeResource::ad_ticket, 5}}},
    {"BUTLER", {{eSubTypeResource::ticket_summon_ruzaz, 10}}},
};

static UseCouponRes UseCoupon(Caller& caller, const UseCouponReq& request) {
    // The keys of coupons have to be written in capitals, or this search can't find them. Used
    // codes are stored in capitals too, so welcome and WELCOME count as the same coupon.
    std::string code = UpperCase(request.coupon);
    auto coupon = coupons.find(code);
    Require(coupon != coupons.end(), eResult::invalid_coupon);
    Require(!std::ranges::count(caller.user.useCouponKeys, code), eResult::already_coupon);
    caller.user.useCouponKeys.push_back(code);
    for (auto& reward : coupon->second) caller.Grant(reward.sub_type, reward.GetValue());
    // The reply repeats the code as the player typed it, not the stored form.
    return {.useCouponInfo = std::make_shared<CouponInfo>(CouponInfo{.key = request.coupon, .isUse = true})};
}

static const Calls calls{
    BuyItem,         CheckBillingBuyLimit,      FreeInappBilling, PaymentEventReward,           RetentionPackageReward,
    BuyRelayPackage, ChooseChoicePackageReward, PackagePipmark,   UpdateMonthlyPackageOpenDate, UseCoupon};
