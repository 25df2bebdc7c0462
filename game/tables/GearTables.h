// What heroes and butlers wear: weapons and keepsakes, ornaments, the butler's accessories.
#pragma once

#include "game/tables/CombineOdds.h"
#include "game/tables/LevelPrice.h"
#include "game/tables/StatGain.h"
#include "game/tables/TableKey.h"

// The columns that the heroes' gear and the butler's accessories share: a stat while the piece is worn, one for owning
// it, and more for owning it at certain enchant levels.
struct GearStats {
    eUserStatType EQUIP_STAT_TYPE{};
    float EQUIP_BASE_VALUE = 0;
    float EQUIP_ADD_VALUE = 0;
    eUserStatType HAVE_STAT_TYPE{};
    float HAVE_BASE_VALUE = 0;
    float HAVE_ADD_VALUE = 0;
    std::vector<int> LEVEL_STAT_TYPE;
    std::vector<float> LEVEL_STAT_VALUE;
    std::vector<int> UNLOCK_LEVEL_STAT;
    RECORD(GearStats, EQUIP_STAT_TYPE, EQUIP_BASE_VALUE, EQUIP_ADD_VALUE, HAVE_STAT_TYPE, HAVE_BASE_VALUE,
           HAVE_ADD_VALUE, LEVEL_STAT_TYPE, LEVEL_STAT_VALUE, UNLOCK_LEVEL_STAT)

    StatGain EquipStat(int enchant) const {
        return {EQUIP_STAT_TYPE, EQUIP_BASE_VALUE + EQUIP_ADD_VALUE * float(enchant)};
    }
    StatGain HaveStat(int enchant) const { return {HAVE_STAT_TYPE, HAVE_BASE_VALUE + HAVE_ADD_VALUE * float(enchant)}; }
    // The stat for owning it, and those of the levels that it has reached.
    StatGains OwnedStats(int enchant) const;
};

// A weapon or a keepsake of one hero.
struct tc_equipment : GearStats {
    int TID = 0;
    eEquipSlotType SLOT_TYPE{};
    ePlayerType PLAYER_TYPE{};
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    int ALARM_GET = 0;  // above 0, the chat announces who gets it
    RECORD(tc_equipment, TID, SLOT_TYPE, PLAYER_TYPE, NAME, TIER, GRADE, ALARM_GET)
    TABLE_KEY(TID)

    LevelPrice Price() const;
    // What its copies combine into: the piece of the next id, if that is for the same hero and slot.
    Shared<const tc_equipment> CombinesInto() const;
    // How many copies one combination takes; none if it combines into nothing.
    std::optional<int> CombineCopies() const;
};

// What the levels of gear cost: reaching level L takes NEED_BASE_COST + L × NEED_INCREMENT_COST.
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

// An ornament. Each try for its next level uses up copies and may fail.
struct tc_zirev {
    int TID = 0;
    ePlayerType PLAYER_TYPE{};  // unused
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

    StatGain Stat(int enchant) const { return {STAT_TYPE, BASE_VALUE + ADD_VALUE * float(enchant)}; }
    // The chance of success from this level, out of 10,000.
    int Chance(int enchant) const { return PROB - enchant * DECREMENT_PROB; }
    // The diamonds paid for spare copies once the ornament is at its maximum level.
    BigInteger ExchangeValue(int64_t copies) const;
};

// An accessory of the butler.
struct tc_ruzaz_equipment : GearStats {
    int TID = 0;
    eRuzazEquipmentType TYPE{};  // he can wear only one of each type
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    int ALARM_ENCHANT = 0;  // above 0, the chat announces its last level
    RECORD(tc_ruzaz_equipment, TID, TYPE, NAME, TIER, GRADE, ALARM_ENCHANT)
    TABLE_KEY(TID)

    // The copies that the next level takes; none at the top.
    std::optional<int> EnchantCopies(int enchant) const;
};

struct tc_ruzaz_equipment_enchant {
    int TIER = 0;
    int ENCHANT = 0;     // the level that is reached
    int NEED_VALUE = 0;  // copies of the accessory
    RECORD(tc_ruzaz_equipment_enchant, TIER, ENCHANT, NEED_VALUE)
    TABLE_KEY(TIER, ENCHANT)
};

// What comes of combining accessories of a tier.
struct tc_ruzaz_equipment_combine : CombineOdds {
    RECORD(tc_ruzaz_equipment_combine)
};
