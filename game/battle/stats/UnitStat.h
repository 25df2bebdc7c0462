// The numbers that a unit fights with, and those of one blow. Bonuses and chances are in per cent.
#pragma once

#include <array>
#include <map>

#include "engine/math/BigInteger.h"
#include "game/util/Enums.h"

// A hero's UnitStat is shared with PlayerAttributeController, so upgrades apply at once. A monster gets a new one on
// every spawn. Units themselves change only the hit points.
struct UnitStat {
    BigInteger curHp;  // below 1 the unit is dead
    BigInteger maxHp;
    BigInteger viewMaxHp;  // hit points at the start of the fight, with the arena's bonus; the full length of the bar
    BigInteger attack;
    // Bonuses that count in one content; only the arena has any.
    std::map<eContentType, float> attackContent, hpContent;

    float attackSpeed = 0;  // 100 is normal
    float moveSpeed = 0;    // for heroes 100 is normal; for monsters, units a second

    BigInteger hit;
    // For a monster: the pierce and defence that a hero needs against it.
    BigInteger pierce, defence;

    // For the tiers 1 to 8, the first at index 0. A tier is reached only through those below, and has their bonuses
    // too.
    std::array<float, 8> criticalProb{}, criticalDamage{};
    float addSkillDamage = 0;
    // Damage bonuses in the contents 1 to 6 and against the body types 1 to 10; the first is at index 0.
    std::array<float, 6> addDamage_content{};
    std::array<float, 10> addDamage_bodyType{};

    bool invincible = false;  // hits count for scores, but take no hit points
    bool boss = false;

    BigInteger totalPower;

    // What the unit deals on average in the time of one normal blow, with skills and critical hits.
    double AverageDamage() const {
        double factor = 1;
        // A tier is only rolled when the one below it has hit.
        for (size_t tier = criticalProb.size(); tier-- > 0;) {
            double chance = std::min(criticalProb[tier] / 100.0, 1.0);
            factor = 1 - chance + chance * (1 + criticalDamage[tier] / 100) * factor;
        }
        return factor * attack.ToDouble() * (attackSpeed + 100 + addSkillDamage) / 200;
    }
};

struct AtkData {
    static constexpr int NORMAL_ATTACK = -1;

    BigInteger AtkStat;
    float SkillDamage = 0;  // the skill's rate
    int SkillTid = NORMAL_ATTACK;
};
