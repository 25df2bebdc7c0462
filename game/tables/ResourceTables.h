// How resources and other rewards are shown, and where a player who lacks one is sent.
#pragma once

#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// The icon of a resource is found by the resource's number.
struct tc_resource_icon {
    eSubTypeResource SUB_TYPE{};
    int TIER = 0;
    std::string NAME;
    std::string DESC;
    RECORD(tc_resource_icon, SUB_TYPE, TIER, NAME, DESC)
    TABLE_KEY(SUB_TYPE)
};

// One button of the window that says that a resource is short.
struct tc_resource_shortcut {
    eSubTypeResource RESOURCE_TYPE{};
    eLimitContentsType LIMIT_CONTENT_TYPE{};
    int SHORTCUT = 0;  // the tab or entry there; -1 is any
    std::string NAME;
    std::string MEMO;  // a note for designers
    RECORD(tc_resource_shortcut, RESOURCE_TYPE, LIMIT_CONTENT_TYPE, SHORTCUT, NAME, MEMO)
    TABLE_LIST_KEY(RESOURCE_TYPE)
};

// Describes a product's reward that isn't a countable item.
struct tc_reward_desc {
    int TID = 0;
    int TIER = 0;
    std::string NAME;
    std::string DESC;
    int ICON = 0;
    RECORD(tc_reward_desc, TID, TIER, NAME, DESC, ICON)
    TABLE_KEY(TID)
};
