// The badges of the season passes, the shop and the summons.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/AttendanceTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/userdata/Held.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace {

using namespace badges;
using ResourceInfoExtension::GetAmount;

bool SeasonPass(const Facts& f) {
    return Exists(f.user.userSeasonPassInfos, [&](auto& info) {
        auto pass = TableMgr::Get<tc_season_pass>(info->pass_tid);
        auto isIt = [&](auto& running) { return running.pass_tid == info->pass_tid; };
        // Passes of type fixed_date must be running now; for other types the dates aren't checked.
        // CheckSeasonPass stands last, so its walk through the rewards is spared for passes that
        // have already failed.
        return pass && (pass->PASS_TYPE != eSeasonPassType::fixed_date || Running(f, f.data.seasonPassInfos, isIt)) &&
               PipmarkRules::CheckSeasonPass(info->pass_tid);
    });
}

bool FreePackage(const Facts& f) {
    auto id = TableMgr::Get<tc_const_string>("free_package_product_id", 0);
    // The constant holds the product's ID as a string. Without the constant or the product's row,
    // the badge stays off.
    auto package = id ? TableMgr::Get<tc_shop_billing>(id->VALUE) : nullptr;
    return package && package->Bought(f.user.buyLimitInfos) == 0;
}

bool UnseenStagePackage(const Facts& f) {
    return Exists(TableMgr::GetAllList<tc_shop_billing>(), [&](auto& package) {
        // A NEED_STAGE_ID of 0 means that the package isn't tied to a stage, and it is left out.
        // The others count from the moment their stage lock is gone until their ID is in
        // pipmarkProductIds.
        return package->NEED_STAGE_ID > 0 && !package->IsStageLocked(f.user.userStageInfo.clear_stage_id) &&
               !Has(f.user.pipmarkProductIds, package->PRODUCT_ID);
    });
}

bool UnseenMonthlyPackages(const Facts& f) {
    std::chrono::seconds seen(f.user.monthlyPackageCategoryOpenDate);
    // A date of 0 or less counts as never opened. Otherwise a change of month lights the badge:
    // last opened on 31 May, it is lit on 1 June.
    return seen.count() <= 0 || DateTime(seen).YearMonthDay().month() != f.now.YearMonthDay().month();
}

bool AdShopGoods(const Facts& f) {
    return Exists(TableMgr::GetAllList<tc_shop>(), [&](auto& goods) {
        // Each condition must hold for the same goods, so the badge promises something that can be
        // bought right now. With a BUY_LIMIT of 3, two purchases leave it lit and the third puts
        // it out for these goods.
        return goods->CATEGORY == eShopCategory::ad_shop && tc_unlock::IsOpen(goods->CONTENT_TYPE, f.user) &&
               goods->Bought(f.user.buyLimitInfos) < goods->BUY_LIMIT && goods->IsStepOpen(f.user.buyLimitInfos) &&
               GetAmount(goods->COST_RESOURCE_TYPE) >= goods->Cost(1);
    });
}

Question SummonReward(eSummonType type) {
    return [=](const Facts& f) {
        auto summons = FindHeld<SummonInfo>(f.user, type);
        // level_reward trails behind level: at level 5 with level_reward 4 a reward is waiting, at
        // 5 and 5 none is. Without a record the badge stays off.
        return summons && summons->level_reward < summons->level;
    };
}

const Rules rules{
    {season_pass, SeasonPass},
    {active_free_package, FreePackage},
    {shop_stage_lock_package, UnseenStagePackage},
    {monthly_package, UnseenMonthlyPackages},
    {ad_shop, AdShopGoods},

    {summon_player, SummonReward(eSummonType::player)},
    {summon_weapon, SummonReward(eSummonType::weapon)},
    {summon_cherish, SummonReward(eSummonType::cherish)},
    {summon_zirev, SummonReward(eSummonType::zirev)},
    {summon_ruzaz, SummonReward(eSummonType::ruzaz)},
    {summon_ruzaz_equipment, SummonReward(eSummonType::ruzaz_equipment)},
};

}  // namespace

// Looks at the rewards alone. Whether a fixed_date pass is running is tested by SeasonPass before
// it calls this, so other callers must check that themselves.
bool PipmarkRules::CheckSeasonPass(int pass_tid) {
    auto& user = User();
    auto info = FindHeld<UserSeasonPassInfo>(user, pass_tid);
    if (!info) return false;
    // Steps must be numbered from 1 without gaps, because the loop ends at the first missing row:
    // with steps 1, 2 and 4, the fourth would not be looked at.
    for (int step = 1; auto row = TableMgr::Get<tc_season_pass_reward>(pass_tid, step); ++step) {
        // Each step is asked twice, once with each value of the last argument; one that can be
        // claimed is enough.
        if (row->CanClaim(*info, user.billingInfo, true) || row->CanClaim(*info, user.billingInfo, false)) return true;
    }
    return false;
}
