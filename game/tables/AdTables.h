// What watching an advertisement is good for.
#pragma once

#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/core/util/UserStatType.h"

struct tc_ad_buff {
    int BUFF_TID = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    int BUFF_TIME = 0;
    std::string NAME;
    std::string DESC;
    int ICON = 0;
    RECORD(tc_ad_buff, BUFF_TID, STAT_TYPE, STAT_VALUE, BUFF_TIME, NAME, DESC, ICON)
    TABLE_KEY(BUFF_TID)
};

struct tc_ad_reward {
    eAdRewardType TYPE{};
    int DAILY_COUNT = 0;
    std::string VALUE;
    std::string DESC;
    RECORD(tc_ad_reward, TYPE, DAILY_COUNT, VALUE, DESC)
    TABLE_KEY(TYPE)
};
