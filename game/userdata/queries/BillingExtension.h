// What the signed-in player may buy.
#pragma once

#include "engine/reflect/Type.h"

struct tc_shop_billing;

namespace BillingExtension {

// Whether this package is available. Packages of a group open one after another, each when the one before is sold out.
bool CheckStepPackage(const Shared<const tc_shop_billing>& tc);

}  // namespace BillingExtension
