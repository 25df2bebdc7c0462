// Boxes that hold a random reward, or one that the player picks.
#pragma once

#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"

// One possible content of a box.
struct tc_randombox {
    int BOX_TID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t VALUE = 0;
    int PROB = 0;  // a weight: its chance is its part of the sum over the box
    int NEW = 0;   // above 0, marked as new
    RECORD(tc_randombox, BOX_TID, REWARD_TYPE, REWARD_SUB_TYPE, VALUE, PROB, NEW)
    TABLE_LIST_KEY(BOX_TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, VALUE); }
};

struct tc_selectbox {
    int BOX_TID = 0;
    int REWARD_TYPE = 0;
    int REWARD_SUB_TYPE = 0;
    int64_t VALUE = 0;
    RECORD(tc_selectbox, BOX_TID, REWARD_TYPE, REWARD_SUB_TYPE, VALUE)
    TABLE_LIST_KEY(BOX_TID)
};

// How a box looks where it is a reward.
struct tc_randombox_description {
    int BOX_TID = 0;
    int TIER = 0;
    int ICON_LINK = 0;
    std::string NAME;
    std::string DESC;
    RECORD(tc_randombox_description, BOX_TID, TIER, ICON_LINK, NAME, DESC)
    TABLE_KEY(BOX_TID)
};
