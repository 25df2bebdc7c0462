/*
 * Hands the player's purchase limits to the package's own step check; without a package or a
 * player the answer is false.
 */
#include "game/userdata/queries/BillingExtension.h"

#include "game/tables/ShopTables.h"
#include "game/userdata/client/UserDataManager.h"

namespace BillingExtension {

bool CheckStepPackage(const Shared<const tc_shop_billing>& tc) {
    auto user = UserDataManager::I().userInfo;
    return tc && user && tc->IsStepOpen(user->buyLimitInfos);
}

}  // namespace BillingExtension
