// What heroes and butlers wear: weapons and keepsakes, ornaments, the butler's accessories.
#pragma once

#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/core/util/UserStatType.h"

struct tc_equipment {
    int TID = 0;
    eEquipSlotType SLOT_TYPE{};
    ePlayerType PLAYER_TYPE{};
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    eUserStatType EQUIP_STAT_TYPE{};
    float EQUIP_BASE_VALUE = 0;
    float EQUIP_ADD_VALUE = 0;
    eUserStatType HAVE_STAT_TYPE{};
    float HAVE_BASE_VALUE = 0;
    float HAVE_ADD_VALUE = 0;
    std::vector<int> LEVEL_STAT_TYPE;
    std::vector<float> LEVEL_STAT_VALUE;
    std::vector<int> UNLOCK_LEVEL_STAT;
    int ALARM_GET = 0;
    RECORD(tc_equipment, TID, SLOT_TYPE, PLAYER_TYPE, NAME, TIER, GRADE, EQUIP_STAT_TYPE, EQUIP_BASE_VALUE,
           EQUIP_ADD_VALUE, HAVE_STAT_TYPE, HAVE_BASE_VALUE, HAVE_ADD_VALUE, LEVEL_STAT_TYPE, LEVEL_STAT_VALUE,
           UNLOCK_LEVEL_STAT, ALARM_GET)
    TABLE_KEY(TID)
};

struct tc_equipment_enchant {
    eEquipSlotType SLOT_TYPE{};
    int TIER = 0;
    int GRADE = 0;
    int MAX_ENCHANT = 0;
    eSubTypeResource NEED_COST_TYPE{};
    int64_t NEED_BASE_COST = 0;
    int64_t NEED_INCREMENT_COST = 0;
    RECORD(tc_equipment_enchant, SLOT_TYPE, TIER, GRADE, MAX_ENCHANT, NEED_COST_TYPE, NEED_BASE_COST,
           NEED_INCREMENT_COST)
    TABLE_KEY(SLOT_TYPE, TIER, GRADE)
};

struct tc_zirev {
    int TID = 0;
    ePlayerType PLAYER_TYPE{};
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    eUserStatType STAT_TYPE{};
    float BASE_VALUE = 0;
    float ADD_VALUE = 0;
    int PROB = 0;
    int DECREMENT_PROB = 0;
    int MAX_LEVEL = 0;
    RECORD(tc_zirev, TID, PLAYER_TYPE, NAME, TIER, GRADE, STAT_TYPE, BASE_VALUE, ADD_VALUE, PROB, DECREMENT_PROB,
           MAX_LEVEL)
    TABLE_KEY(TID)
};

struct tc_ruzaz_equipment {
    int TID = 0;
    eRuzazEquipmentType TYPE{};
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    eUserStatType EQUIP_STAT_TYPE{};
    float EQUIP_BASE_VALUE = 0;
    float EQUIP_ADD_VALUE = 0;
    eUserStatType HAVE_STAT_TYPE{};
    float HAVE_BASE_VALUE = 0;
    float HAVE_ADD_VALUE = 0;
    std::vector<int> LEVEL_STAT_TYPE;
    std::vector<float> LEVEL_STAT_VALUE;
    std::vector<int> UNLOCK_LEVEL_STAT;
    int ALARM_ENCHANT = 0;
    RECORD(tc_ruzaz_equipment, TID, TYPE, NAME, TIER, GRADE, EQUIP_STAT_TYPE, EQUIP_BASE_VALUE, EQUIP_ADD_VALUE,
           HAVE_STAT_TYPE, HAVE_BASE_VALUE, HAVE_ADD_VALUE, LEVEL_STAT_TYPE, LEVEL_STAT_VALUE, UNLOCK_LEVEL_STAT,
           ALARM_ENCHANT)
    TABLE_KEY(TID)
};

struct tc_ruzaz_equipment_enchant {
    int TIER = 0;
    int ENCHANT = 0;
    int NEED_VALUE = 0;
    RECORD(tc_ruzaz_equipment_enchant, TIER, ENCHANT, NEED_VALUE)
    TABLE_KEY(TIER, ENCHANT)
};

struct tc_ruzaz_equipment_combine {
    int TIER = 0;
    int PROB = 0;
    int RANDOMBOX_1 = 0;
    int RANDOMBOX_2 = 0;
    RECORD(tc_ruzaz_equipment_combine, TIER, PROB, RANDOMBOX_1, RANDOMBOX_2)
    TABLE_KEY(TIER)
};
