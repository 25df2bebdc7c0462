#include "game/tables/EventTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_event_random_shop, tc_marble_event_reward, tc_alphabet_event_reward,
                          tc_treasure_event_reward>
    tables;
