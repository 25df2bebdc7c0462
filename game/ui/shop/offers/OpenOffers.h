// What is offered to the signed-in player just now. The lobby's buttons and the popups behind them both ask here.
#pragma once

#include "game/tables/ShopTables.h"

namespace OpenOffers {

// Whether a time-limited offer still runs, has a product and isn't sold out.
bool IsLive(const BillingView& offer);
// The live offers, sorted by their end, latest first.
Records<BillingView> TimePackages();

// The retention packages that the player hasn't got yet, in table order; none before the offer has begun.
std::vector<Shared<const tc_retention_package>> RetentionPackages();
// Whether the package's waiting time is over.
bool IsFree(const tc_retention_package& package);

// Whether the player has bought the package since the offer was last renewed.
bool IsBought(const tc_choice_package& package);

// The level of the piggy bank that is on offer, or null.
Shared<const tc_hidden_stage_bm> PiggyBank();
// The index of the piggy bank's picture for this level. A level beyond `iconCount` gets the first picture.
size_t IconIndex(const tc_hidden_stage_bm& level, size_t iconCount);

}  // namespace OpenOffers
