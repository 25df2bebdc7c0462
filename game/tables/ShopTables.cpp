#include "game/tables/ShopTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_shop, tc_shop_billing, tc_subscription_reward, tc_shop_special_banner, tc_relay_package,
                          tc_choice_package, tc_choice_package_reward, tc_payment_event, tc_retention_package,
                          tc_hidden_stage_bm>
    tables;
