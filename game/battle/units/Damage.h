// Every hit, whether from an animation event, an effect or a skill, goes through here: its damage is computed, shown
// and reported. The arithmetic is in integers: a bonus in per cent counts to three decimals, the factors of a step are
// multiplied first, and what is left after dividing is dropped.
#pragma once

#include "game/battle/stats/UnitStat.h"

class WorldUnit;

namespace Damage {

// Applies a hit. Does nothing if `taker` is an ally, dead or untargetable.
void Apply(const AtkData& atk, WorldUnit& attacker, WorldUnit& taker);
// The attack data of one hit of this unit's skill.
AtkData OfSkill(const WorldUnit& attacker, int skillTid);

// ---- The steps ----

BigInteger WithBonus(const BigInteger& value, float percent);
// A hero's blow with its bonuses for skills, for this content and against this type of body.
BigInteger ComputeDamage(const AtkData& atk, const UnitStat& stat, eContentType content, int bodyType);
// Applies the critical bonuses of all tiers up to `tier`.
BigInteger ComputeCriticalDamage(int tier, const UnitStat& stat, BigInteger damage);
// The penalty for having less pierce or defence than a monster requires: twice the missing fraction, at most 0.5.
float Shortfall(const BigInteger& own, const BigInteger& needed);

}  // namespace Damage
