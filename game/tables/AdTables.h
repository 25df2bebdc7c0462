// What watching an advertisement is good for.
#pragma once

#include "game/records/Progress.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"
#include "game/util/UserStatType.h"

// A stat that is raised for a time. Those up to the id 99 come from advertisements, and end in the same way for players
// who bought the removal of advertisements.
struct tc_ad_buff {
    int BUFF_TID = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    int BUFF_TIME = 0;  // seconds
    std::string NAME;
    std::string DESC;
    int ICON = 0;
    RECORD(tc_ad_buff, BUFF_TID, STAT_TYPE, STAT_VALUE, BUFF_TIME, NAME, DESC, ICON)
    TABLE_KEY(BUFF_TID)
};

// One purpose for which advertisements are watched. For a purpose without a row none is shown.
struct tc_ad_reward {
    eAdRewardType TYPE{};
    int DAILY_COUNT = 0;
    std::string VALUE;  // for daily_package, the product that it pays for
    std::string DESC;   // a note for designers
    RECORD(tc_ad_reward, TYPE, DAILY_COUNT, VALUE, DESC)
    TABLE_KEY(TYPE)

    // How many of these ads the player has watched today, and how many are left.
    int Views(const Records<AdInfo>& adInfos) const;
    int ViewsLeft(const Records<AdInfo>& adInfos) const { return std::max(DAILY_COUNT - Views(adInfos), 0); }
};
