// What is for sale, for currencies and for money.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

struct tc_shop {
    int SHOP_TID = 0;
    eShopCategory CATEGORY{};
    std::string NAME;
    int NOTICE_BAND = 0;
    int GROUP_ID = 0;
    int STEP = 0;
    eSubTypeResource COST_RESOURCE_TYPE{};
    int64_t COST_RESOURCE_VALUE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BUY_LIMIT_TYPE = 0;
    int BUY_LIMIT = 0;
    std::string DESC;
    int SLOT_IMG = 0;
    eLimitContentsType CONTENT_TYPE{};
    int SALE = 0;
    int WORTH = 0;
    RECORD(tc_shop, SHOP_TID, CATEGORY, NAME, NOTICE_BAND, GROUP_ID, STEP, COST_RESOURCE_TYPE, COST_RESOURCE_VALUE,
           REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT_TYPE, BUY_LIMIT, DESC, SLOT_IMG, CONTENT_TYPE, SALE,
           WORTH)
    TABLE_KEY(SHOP_TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_shop_billing {
    std::string PRODUCT_ID;
    eShopCategory CATEGORY{};
    int DISPLAY_ORDER = 0;
    std::string NAME;
    int ORDER = 0;
    int NOTICE_BAND = 0;
    int PRICE = 0;
    bool IS_FREE = false;
    eBillingType BILLING_TYPE{};
    int GROUP_ID = 0;
    int STEP = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<int64_t> REWARD_VALUE;
    int BUY_LIMIT_TYPE = 0;
    int BUY_LIMIT = 0;
    std::string DESC;
    int BG_IMG = 0;
    int SLOT_IMG = 0;
    int NEED_STAGE_ID = 0;
    int SALE = 0;
    int WORTH = 0;
    int RECOMMEND = 0;
    bool IS_PERIOD = false;
    RECORD(tc_shop_billing, PRODUCT_ID, CATEGORY, DISPLAY_ORDER, NAME, ORDER, NOTICE_BAND, PRICE, IS_FREE, BILLING_TYPE,
           GROUP_ID, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BUY_LIMIT_TYPE, BUY_LIMIT, DESC, BG_IMG,
           SLOT_IMG, NEED_STAGE_ID, SALE, WORTH, RECOMMEND, IS_PERIOD)
    TABLE_KEY(PRODUCT_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_subscription_reward {
    std::string PRODUCT_ID;
    int SUBS_DAY = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    int BUFF_TID = 0;
    std::string MAIL_TITLE;
    std::string MAIL_DESC;
    int UI_REWARD_TYPE_1 = 0;
    int UI_REWARD_SUB_TYPE_1 = 0;
    int64_t UI_REWARD_VALUE_1 = 0;
    int UI_REWARD_TYPE_2 = 0;
    int UI_REWARD_SUB_TYPE_2 = 0;
    int64_t UI_REWARD_VALUE_2 = 0;
    RECORD(tc_subscription_reward, PRODUCT_ID, SUBS_DAY, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, STAT_TYPE,
           STAT_VALUE, BUFF_TID, MAIL_TITLE, MAIL_DESC, UI_REWARD_TYPE_1, UI_REWARD_SUB_TYPE_1, UI_REWARD_VALUE_1,
           UI_REWARD_TYPE_2, UI_REWARD_SUB_TYPE_2, UI_REWARD_VALUE_2)
    TABLE_KEY(PRODUCT_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_shop_special_banner {
    int IMAGE_IDX = 0;
    std::string PRODUCT_ID;
    RECORD(tc_shop_special_banner, IMAGE_IDX, PRODUCT_ID)
    TABLE_KEY(IMAGE_IDX)
};

struct tc_relay_package {
    int STEP = 0;
    int INDEX = 0;
    std::string PRODUCT_ID;
    int FREE = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::string NAME;
    RECORD(tc_relay_package, STEP, INDEX, PRODUCT_ID, FREE, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, NAME)
    TABLE_KEY(STEP, INDEX)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_choice_package {
    std::string PRODUCT_ID;
    int REWARD_GROUP_ID = 0;
    int CHOICE_COUNT = 0;
    RECORD(tc_choice_package, PRODUCT_ID, REWARD_GROUP_ID, CHOICE_COUNT)
    TABLE_KEY(PRODUCT_ID)
};

struct tc_choice_package_reward {
    int GROUP_ID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int REWARD_VALUE = 0;
    RECORD(tc_choice_package_reward, GROUP_ID, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_LIST_KEY(GROUP_ID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_payment_event {
    int STEP = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_payment_event, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_retention_package {
    std::string PRODUCT_ID;
    int FREE_HOUR = 0;
    int BG_IMG = 0;
    RECORD(tc_retention_package, PRODUCT_ID, FREE_HOUR, BG_IMG)
    TABLE_KEY(PRODUCT_ID)
};

struct tc_hidden_stage_bm {
    int LEVEL = 0;
    std::string PRODUCT_ID;
    int NEED_COUNT = 0;
    RECORD(tc_hidden_stage_bm, LEVEL, PRODUCT_ID, NEED_COUNT)
    TABLE_KEY(LEVEL)
};
