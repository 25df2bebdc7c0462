// What is for sale, for currencies and for money.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/records/Shop.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// Goods that cost a currency of the game. The shops of events add the event's shop_category to their CATEGORY.
struct tc_shop {
    int SHOP_TID = 0;
    eShopCategory CATEGORY{};
    std::string NAME;
    int NOTICE_BAND = 0;  // the picture of its band; 0 for none
    int GROUP_ID = 0;     // above 0, its steps are sold one after the other
    int STEP = 0;
    eSubTypeResource COST_RESOURCE_TYPE{};
    int64_t COST_RESOURCE_VALUE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BUY_LIMIT_TYPE = 0;  // eBuyLimitType
    int BUY_LIMIT = 0;       // in each such period; 0 for no limit
    std::string DESC;
    int SLOT_IMG = 0;
    eLimitContentsType CONTENT_TYPE{};  // the content that must be unlocked
    int SALE = 0;                       // above 0, marked as reduced
    int WORTH = 0;                      // percent of its price; 0 shows none
    RECORD(tc_shop, SHOP_TID, CATEGORY, NAME, NOTICE_BAND, GROUP_ID, STEP, COST_RESOURCE_TYPE, COST_RESOURCE_VALUE,
           REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT_TYPE, BUY_LIMIT, DESC, SLOT_IMG, CONTENT_TYPE, SALE,
           WORTH)
    TABLE_KEY(SHOP_TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    BigInteger Cost(int count) const { return BigInteger(COST_RESOURCE_VALUE) * count; }
    // How often the player has bought it in this period, and whether the limit leaves room for more.
    int Bought(const Records<BuyLimitInfo>& limits) const;
    bool CanBuy(const Records<BuyLimitInfo>& limits, int count = 1) const;
    // A later step is sold once the one before has been bought.
    bool IsStepOpen(const Records<BuyLimitInfo>& limits) const;
};

// A product of the store. One without a price is a gift or the reward of an advertisement. Other tables make a product a
// subscription, a step of the relay, an offer and so on; categories are as in tc_shop.
struct tc_shop_billing {
    std::string PRODUCT_ID;
    eShopCategory CATEGORY{};
    int DISPLAY_ORDER = 0;
    std::string NAME;
    int ORDER = 0;  // within its tab
    int NOTICE_BAND = 0;
    int PRICE = 0;         // in Korean won
    bool IS_FREE = false;  // without a price: a gift, not an advertisement's reward
    eBillingType BILLING_TYPE{};
    int GROUP_ID = 0;  // this and what follows: as in tc_shop
    int STEP = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<int64_t> REWARD_VALUE;
    int BUY_LIMIT_TYPE = 0;
    int BUY_LIMIT = 0;
    std::string DESC;
    int BG_IMG = 0;         // the card's background
    int SLOT_IMG = 0;       // its picture in the diamond shop
    int NEED_STAGE_ID = 0;  // locked until the player reaches this stage
    int SALE = 0;
    int WORTH = 0;
    int RECOMMEND = 0;  // above 0, the server recommends it
    bool IS_PERIOD = false;
    RECORD(tc_shop_billing, PRODUCT_ID, CATEGORY, DISPLAY_ORDER, NAME, ORDER, NOTICE_BAND, PRICE, IS_FREE, BILLING_TYPE,
           GROUP_ID, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT_TYPE, BUY_LIMIT, DESC, BG_IMG,
           SLOT_IMG, NEED_STAGE_ID, SALE, WORTH, RECOMMEND, IS_PERIOD)
    TABLE_KEY(PRODUCT_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    bool IsForMoney() const { return PRICE > 0; }
    bool IsForAdvertisement() const { return !IsForMoney() && !IS_FREE; }
    bool IsStageLocked(int clear_stage_id) const { return clear_stage_id + 1 < NEED_STAGE_ID; }
    // The mileage that a diamond purchase gives: a tenth of the price, rounded half to even.
    int Mileage() const;
    // How often the player has bought it in this period, and whether it is sold out.
    int Bought(const Records<BuyLimitInfo>& limits) const;
    bool IsSoldOut(const Records<BuyLimitInfo>& limits) const { return BUY_LIMIT > 0 && Bought(limits) >= BUY_LIMIT; }
    // A later step is sold once the one before is sold out.
    bool IsStepOpen(const Records<BuyLimitInfo>& limits) const;
};

// What a subscription gives while it runs: the rewards every day by mail, the stats all the time.
struct tc_subscription_reward {
    std::string PRODUCT_ID;
    int SUBS_DAY = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    int BUFF_TID = 0;  // how it shows among the buffs
    std::string MAIL_TITLE;
    std::string MAIL_DESC;
    int UI_REWARD_TYPE_1 = 0;  // shown as paid at once
    int UI_REWARD_SUB_TYPE_1 = 0;
    int64_t UI_REWARD_VALUE_1 = 0;
    int UI_REWARD_TYPE_2 = 0;  // shown as paid daily
    int UI_REWARD_SUB_TYPE_2 = 0;
    int64_t UI_REWARD_VALUE_2 = 0;
    RECORD(tc_subscription_reward, PRODUCT_ID, SUBS_DAY, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, STAT_TYPE,
           STAT_VALUE, BUFF_TID, MAIL_TITLE, MAIL_DESC, UI_REWARD_TYPE_1, UI_REWARD_SUB_TYPE_1, UI_REWARD_VALUE_1,
           UI_REWARD_TYPE_2, UI_REWARD_SUB_TYPE_2, UI_REWARD_VALUE_2)
    TABLE_KEY(PRODUCT_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A product that the special shop features: 0, 1, 2 and on are its pages, 100 and 101 stand left and right of them.
struct tc_shop_special_banner {
    int IMAGE_IDX = 0;
    std::string PRODUCT_ID;
    RECORD(tc_shop_special_banner, IMAGE_IDX, PRODUCT_ID)
    TABLE_KEY(IMAGE_IDX)
};

// One of the packages that can stand at a place of the relay, whose packages are taken one after the other.
struct tc_relay_package {
    int STEP = 0;  // the place, from 0
    int INDEX = 0;
    std::string PRODUCT_ID;
    int FREE = 0;  // above 0, it is taken without a product
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::string NAME;
    RECORD(tc_relay_package, STEP, INDEX, PRODUCT_ID, FREE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, NAME)
    TABLE_KEY(STEP, INDEX)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A product to whose rewards the player adds some of a group.
struct tc_choice_package {
    std::string PRODUCT_ID;
    int REWARD_GROUP_ID = 0;
    int CHOICE_COUNT = 0;
    RECORD(tc_choice_package, PRODUCT_ID, REWARD_GROUP_ID, CHOICE_COUNT)
    TABLE_KEY(PRODUCT_ID)

    // Whether these are as many rewards of its group as are to be chosen, none of them twice.
    bool IsChoice(const Records<RewardInfo>& chosen) const;
};

// One reward to choose.
struct tc_choice_package_reward {
    int GROUP_ID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int REWARD_VALUE = 0;
    RECORD(tc_choice_package_reward, GROUP_ID, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(GROUP_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The reward for having bought something on this many days.
struct tc_payment_event {
    int STEP = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_payment_event, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    // Days are claimed in their order.
    bool IsReady(const BillingInfo& billing) const {
        return STEP == billing.payment_event_reward_step + 1 && STEP <= billing.daily_payment_count;
    }
};

// A product that becomes free after a waiting time.
struct tc_retention_package {
    std::string PRODUCT_ID;
    int FREE_HOUR = 0;  // after the offer began
    int BG_IMG = 0;
    RECORD(tc_retention_package, PRODUCT_ID, FREE_HOUR, BG_IMG)
    TABLE_KEY(PRODUCT_ID)

    // The Unix time from which it is free, for a player to whom it is offered.
    int64_t FreeTime(const BillingInfo& billing) const {
        return billing.retention_package_free_start_time + FREE_HOUR * 3600ll;
    }
};

// A level of the piggy bank: a product that can be had once stages have filled it.
struct tc_hidden_stage_bm {
    int LEVEL = 0;
    std::string PRODUCT_ID;
    int NEED_COUNT = 0;  // stages to fight
    RECORD(tc_hidden_stage_bm, LEVEL, PRODUCT_ID, NEED_COUNT)
    TABLE_KEY(LEVEL)

    bool IsFull(const HiddenBMInfo& bank) const { return bank.condition_count >= NEED_COUNT; }
};

// A product that is offered for some hours once the player has reached something. The server opens the offers.
struct tc_time_package {
    eTimePackageActionType ACTION_TYPE{};
    int CONDITION = 0;  // the hero, butler, quest step, level or tier
    std::string PRODUCT_ID;
    int EXPIRE_HOUR = 0;
    RECORD(tc_time_package, ACTION_TYPE, CONDITION, PRODUCT_ID, EXPIRE_HOUR)
    TABLE_KEY(PRODUCT_ID)
};

// The bonus rewards of the first purchase, from three lists in tc_const_string.
std::vector<RewardInfo> FirstBillingRewards();
