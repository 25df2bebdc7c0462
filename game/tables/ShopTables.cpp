/*
 * Works out what a player can still buy, from the table rows and the purchase records that the
 * caller passes in. Goods for currency and store products share IsPastStepBefore for groups sold
 * in steps, but differ in what completes a step: one purchase for the former, selling out for the
 * latter. Rewards chosen for a package are checked against its group, and the first purchase's
 * bonus is put together from text lists.
 */
#include "game/tables/ShopTables.h"

#include <cmath>

#include "engine/reflect/Text.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

static const DesignTables<tc_shop, tc_shop_billing, tc_subscription_reward, tc_shop_special_banner, tc_relay_package,
                          tc_choice_package, tc_choice_package_reward, tc_payment_event, tc_retention_package,
                          tc_hidden_stage_bm, tc_time_package>
    tables;

// Whether a row is a first step, or `done` holds for the step before it.
template <class Row>
static bool IsPastStepBefore(const Row& row, auto done) {
    if (row.GROUP_ID < 1 || row.STEP < 2) return true;
    for (auto& other : TableMgr::GetAllList<Row>()) {
        if (other->GROUP_ID == row.GROUP_ID && other->STEP == row.STEP - 1) return done(*other);
    }
    // A gap closes what follows it: step 3 isn't sold if its group has no step 2.
    return false;
}

int tc_shop::Bought(const Records<BuyLimitInfo>& limits) const {
    auto found = std::ranges::find(limits, SHOP_TID, &BuyLimitInfo::shop_tid);
    return found == limits.end() ? 0 : (*found)->buy_count;
}

bool tc_shop::CanBuy(const Records<BuyLimitInfo>& limits, int count) const {
    // With a limit of 5 and 3 bought, a count of 2 fits and 3 doesn't.
    return BUY_LIMIT < 1 || count <= BUY_LIMIT - Bought(limits);
}

bool tc_shop::IsStepOpen(const Records<BuyLimitInfo>& limits) const {
    return IsPastStepBefore(*this, [&](auto& before) { return before.Bought(limits) > 0; });
}

int tc_shop_billing::Mileage() const {
    // Under the default rounding mode a price of 25 gives 2 and 35 gives 4; std::round would give
    // 3 for the first.
    return int(std::nearbyint(float(PRICE) * 0.1f));
}

int tc_shop_billing::Bought(const Records<BuyLimitInfo>& limits) const {
    auto found = std::ranges::find(limits, PRODUCT_ID, &BuyLimitInfo::product_id);
    return found == limits.end() ? 0 : (*found)->buy_count;
}

bool tc_shop_billing::IsStepOpen(const Records<BuyLimitInfo>& limits) const {
    // A product without a limit has BUY_LIMIT 0, which zero purchases would already meet. The
    // minimum of 1 makes it count as done only after a purchase.
    return IsPastStepBefore(*this,
                            [&](auto& before) { return before.Bought(limits) >= std::max(before.BUY_LIMIT, 1); });
}

bool tc_choice_package::IsChoice(const Records<RewardInfo>& chosen) const {
    // With the counts equal, it is enough to match each chosen reward to an offered one.
    if (std::ssize(chosen) != CHOICE_COUNT) return false;
    std::vector<RewardInfo> left;
    // The first element exists, since these rows use the single-reward form of RewardList.
    for (auto& row : TableMgr::GetList<tc_choice_package_reward>(REWARD_GROUP_ID)) left.push_back(row->Rewards()[0]);
    for (auto& reward : chosen) {
        auto found = std::ranges::find_if(left, [&](auto& offered) {
            // A null entry matches nothing and so fails the whole choice. The amount has to agree
            // as well as the kind.
            return reward && offered.main_type == reward->main_type && offered.sub_type == reward->sub_type &&
                   offered.strValue == reward->strValue;
        });
        if (found == left.end()) return false;
        // Each offer can be used once, so a repeated reward fails unless the group lists it as
        // often.
        left.erase(found);
    }
    return true;
}

std::vector<RewardInfo> FirstBillingRewards() {
    auto parts = [](const char* key) {
        std::vector<std::string> list;
        // A missing row leaves its list empty, and then there are no rewards at all, because the
        // shortest list sets the count.
        if (auto row = TableMgr::Get<tc_const_string>(key, 0)) ReadText(row->VALUE, list);
        return list;
    };
    auto types = parts("first_billing_main_type"), subTypes = parts("first_billing_sub_type"),
         values = parts("first_billing_value");
    // The same position in each list makes up one reward. Positions with an empty entry have none.
    std::vector<RewardInfo> rewards;
    for (size_t i = 0; i < std::min({types.size(), subTypes.size(), values.size()}); ++i) {
        int type = 0, subType = 0;
        BigInteger value;
        // Numbers are parsed only here, so an unreadable entry costs its own position and the
        // later ones stay aligned.
        if (ReadText(types[i], type) && ReadText(subTypes[i], subType) && ReadText(values[i], value))
            rewards.push_back({type, subType, value});
    }
    return rewards;
}
