/*
 * Works out what is on offer by comparing the player's data with the table rows and the server's
 * clock. Nothing is kept between calls, so a result is only as current as the call that made it,
 * and callers ask again when the player's state changes.
 */
#include "game/ui/shop/offers/OpenOffers.h"

#include "game/core/app/TimeManager.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"

namespace OpenOffers {

static int64_t Now() {
    return TimeManager::I().GetUnixServerTime();
}

bool IsLive(const BillingView& offer) {
    auto product = TableMgr::Get<tc_shop_billing>(offer.product_id);
    return product && Now() < offer.view_end_date && !product->IsSoldOut(User().buyLimitInfos);
}

Records<BillingView> TimePackages() {
    Records<BillingView> live;
    for (auto& offer : User().billingViews) {
        if (IsLive(*offer)) live.push_back(offer);
    }
    // The front is the offer that ends last, and the lobby button takes its countdown from there.
    // Offers with the same end keep their order from the player's data.
    std::ranges::stable_sort(live, std::greater(), [](auto& offer) { return offer->view_end_date; });
    return live;
}

std::vector<Shared<const tc_retention_package>> RetentionPackages() {
    std::vector<Shared<const tc_retention_package>> left;
    if (User().billingInfo.retention_package_free_start_time <= 0) return left;
    for (auto& package : TableMgr::GetAllList<tc_retention_package>()) {
        auto isIt = [&](auto& limit) { return limit->product_id == package->PRODUCT_ID; };
        // A purchase record with the product's id is enough, whatever count it holds.
        if (!Exists(User().buyLimitInfos, isIt)) left.push_back(package);
    }
    return left;
}

bool IsFree(const tc_retention_package& package) {
    return package.FreeTime(User().billingInfo) <= Now();
}

bool IsBought(const tc_choice_package& package) {
    return std::ranges::count(User().billingInfo.choicePackageInfo.buyPackageIds, package.PRODUCT_ID) > 0;
}

Shared<const tc_hidden_stage_bm> PiggyBank() {
    auto& bank = User().billingInfo.hiddenBMInfo;
    // The end is exclusive: with an end of 1000, the bank is gone at 1000. The product is checked
    // too, because the popup uses it without a test of its own.
    if (Now() >= bank.end_date || !TableMgr::Get<tc_shop_billing>(bank.product_id)) return nullptr;
    return TableMgr::Get<tc_hidden_stage_bm>(bank.package_lv);
}

size_t IconIndex(const tc_hidden_stage_bm& level, size_t iconCount) {
    // Levels count from 1 and pictures from 0. With 5 pictures, level 3 gives 2, while levels 0
    // and 6 both give 0.
    return level.LEVEL >= 1 && size_t(level.LEVEL) <= iconCount ? size_t(level.LEVEL - 1) : 0;
}

}  // namespace OpenOffers
