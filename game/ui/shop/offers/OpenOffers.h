// What is offered to the signed-in player just now. The lobby's buttons and the popups behind them both ask here.
#pragma once

#include "game/tables/ShopTables.h"

namespace OpenOffers {

// Whether a time-limited offer still runs, has a product and isn't sold out.
bool IsLive(const BillingView& offer);
// The live ones, the one that ends last first.
Records<BillingView> TimePackages();

// The retention packages that the player hasn't got yet, in table order; none before the offer has begun.
std::vector<Shared<const tc_retention_package>> RetentionPackages();
bool IsFree(const tc_retention_package& package);

bool IsBought(const tc_choice_package& package);

// The level of the piggy bank that is on offer, or null.
Shared<const tc_hidden_stage_bm> PiggyBank();

}  // namespace OpenOffers
