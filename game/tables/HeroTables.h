// The heroes and the butlers, and what their growth costs.
#pragma once

#include "game/tables/CombineOdds.h"
#include "game/tables/LevelPrice.h"
#include "game/tables/StatGain.h"
#include "game/tables/TableKey.h"

// A card: one version of a hero. The one in the party fights, and every owned one adds its stats.
struct tc_player {
    int TID = 0;
    ePlayerType TYPE{};
    int TIER = 0;
    int MAX_LEVEL = 0;      // before any break limit
    int MAX_LEVEL_ADD = 0;  // added with each break limit
    std::vector<int> ACTIVE_SKILL_TID;
    std::vector<int> HAVE_STAT_TYPE;
    std::vector<float> HAVE_STAT_VALUE;
    std::vector<float> HAVE_STAT_ADD_LEVELUP;
    std::vector<float> HAVE_STAT_ADD_BREAKLIMIT;
    std::vector<int> UNLOCK_HAVE_STAT;  // the break limit from which each of the owned stats counts
    std::vector<int> EQUIP_STAT_TYPE;   // this and the next three columns are unused
    std::vector<float> EQUIP_STAT_VALUE;
    std::vector<float> EQUIP_STAT_ADD_LEVELUP;
    std::vector<float> EQUIP_STAT_ADD_BREAKLIMIT;
    int64_t BASE_ATK = 0;
    int64_t BASE_ATK_ADD_LEVELUP = 0;
    int64_t BASE_ATK_ADD_BREAKLIMIT = 0;
    int64_t BASE_HP = 0;
    int64_t BASE_HP_ADD_LEVELUP = 0;
    int64_t BASE_HP_ADD_BREAKLIMIT = 0;
    eSubTypeResource LEVELUP_COST_TYPE{};
    int64_t LEVELUP_COST_BASE = 0;
    int64_t LEVELUP_COST_ADD = 0;
    std::string PATH;  // the template of its view, in the hero's folder
    std::string NAME;
    std::string DESC;
    int ALARM_BREAKLIMIT = 0;     // above 0, the chat announces its last break limit
    std::string NORMAL_ATTACK_1;  // states of the view
    std::string NORMAL_ATTACK_2;
    std::string NORMAL_ATTACK_3;
    RECORD(tc_player, TID, TYPE, TIER, MAX_LEVEL, MAX_LEVEL_ADD, ACTIVE_SKILL_TID, HAVE_STAT_TYPE, HAVE_STAT_VALUE,
           HAVE_STAT_ADD_LEVELUP, HAVE_STAT_ADD_BREAKLIMIT, UNLOCK_HAVE_STAT, EQUIP_STAT_TYPE, EQUIP_STAT_VALUE,
           EQUIP_STAT_ADD_LEVELUP, EQUIP_STAT_ADD_BREAKLIMIT, BASE_ATK, BASE_ATK_ADD_LEVELUP, BASE_ATK_ADD_BREAKLIMIT,
           BASE_HP, BASE_HP_ADD_LEVELUP, BASE_HP_ADD_BREAKLIMIT, LEVELUP_COST_TYPE, LEVELUP_COST_BASE, LEVELUP_COST_ADD,
           PATH, NAME, DESC, ALARM_BREAKLIMIT, NORMAL_ATTACK_1, NORMAL_ATTACK_2, NORMAL_ATTACK_3)
    TABLE_KEY(TID)

    LevelPrice Price(int breaklimit) const;
    // The copies that the next break limit takes; none after the last.
    std::optional<int> BreakLimitCopies(int breaklimit) const;
    // The hero's stats while this card is in the party.
    int64_t Attack(int level, int breaklimit) const;
    int64_t Hp(int level, int breaklimit) const;
    // One of the stats for owning it, unlocked or not; and all that are unlocked.
    StatGain HaveStat(size_t index, int level, int breaklimit) const;
    StatGains OwnedStats(int level, int breaklimit) const;
};

struct tc_player_breaklimit {
    int TIER = 0;
    int BREAKLIMIT = 0;  // the break limit that is reached
    int COST_VALUE = 0;  // copies of the card
    RECORD(tc_player_breaklimit, TIER, BREAKLIMIT, COST_VALUE)
    TABLE_KEY(TIER, BREAKLIMIT)
};

// A butler. One follows the party, and every owned one adds his stats.
struct tc_ruzaz {
    int TID = 0;
    std::string NAME;
    int TIER = 0;
    int GRADE = 0;
    eUserStatType STAT_TYPE{};
    float STAT_VALUE = 0;
    float STAT_ADD_VALUE = 0;
    std::vector<int> UNLOCK_BREAKLIMIT_STAT;  // unused
    std::vector<int> BREAKLIMIT_STAT_TYPE;    // each break limit unlocks the next of these
    std::vector<float> BREAKLIMIT_STAT_VALUE;
    std::vector<int> SKILL;
    float MOVE_SPEED = 0;
    std::string PATH;   // the template of his view
    int ALARM_GET = 0;  // above 0, the chat announces who gets him, and his last break limit
    RECORD(tc_ruzaz, TID, NAME, TIER, GRADE, STAT_TYPE, STAT_VALUE, STAT_ADD_VALUE, UNLOCK_BREAKLIMIT_STAT,
           BREAKLIMIT_STAT_TYPE, BREAKLIMIT_STAT_VALUE, SKILL, MOVE_SPEED, PATH, ALARM_GET)
    TABLE_KEY(TID)

    LevelPrice Price() const;
    // The copies that the next break limit takes; none after the last.
    std::optional<int> BreakLimitCopies(int breaklimit) const;
    StatGain Stat(int enchant) const { return {STAT_TYPE, STAT_VALUE + STAT_ADD_VALUE * float(enchant)}; }
    // The stat for owning this butler, and those unlocked by his break limits.
    StatGains OwnedStats(int enchant, int breaklimit) const;
};

// What the levels of the butlers of a tier cost.
struct tc_ruzaz_enchant {
    int TIER = 0;
    int MAX_ENCHANT = 0;
    eSubTypeResource NEED_COST_TYPE{};
    BigInteger NEED_BASE_COST;
    BigInteger NEED_INCREMENT_COST;
    RECORD(tc_ruzaz_enchant, TIER, MAX_ENCHANT, NEED_COST_TYPE, NEED_BASE_COST, NEED_INCREMENT_COST)
    TABLE_KEY(TIER)
};

struct tc_ruzaz_breaklimit {
    int TIER = 0;
    int BREAKLIMIT = 0;  // the break limit that is reached
    int COST_VALUE = 0;  // copies of the butler
    RECORD(tc_ruzaz_breaklimit, TIER, BREAKLIMIT, COST_VALUE)
    TABLE_KEY(TIER, BREAKLIMIT)
};

// What comes of combining butlers of a tier.
struct tc_ruzaz_combine : CombineOdds {
    RECORD(tc_ruzaz_combine)
};
