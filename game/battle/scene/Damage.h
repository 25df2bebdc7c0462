// The one way of every blow, from a clip's event, an effect or a skill to the one who takes it: what it is worth, what
// is seen of it, and who hears of it. Everything is whole numbers: a bonus in per cent counts to three decimals, the
// factors of a step are multiplied first, and what is left after dividing is dropped.
#pragma once

#include "game/battle/units/UnitStat.h"

class WorldUnit;

namespace Damage {

// Deals the blow. One on a friend, on the dead or on somebody who may not be aimed at does nothing.
void Apply(const AtkData& atk, WorldUnit& attacker, WorldUnit& taker);
// A blow of this unit's skill.
AtkData OfSkill(const WorldUnit& attacker, int skillTid);

// ---- The steps ----

BigInteger WithBonus(const BigInteger& value, float percent);
// A hero's blow with its bonuses for skills, for this content and against this type of body.
BigInteger ComputeDamage(const AtkData& atk, const UnitStat& stat, eContentType content, int bodyType);
// With the bonuses of all tiers up to this one.
BigInteger ComputeCriticalDamage(int tier, const UnitStat& stat, BigInteger damage);
// What it costs a hero to have less pierce or defence than a monster needs: twice the part that he lacks, at most 0.5.
float Shortfall(const BigInteger& own, const BigInteger& needed);

}  // namespace Damage
