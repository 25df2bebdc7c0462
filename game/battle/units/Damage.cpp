/*
 * Turns one attack into lost hit points. Apply drops hits that must not count and picks a path by
 * who strikes whom: hero against monster, hero against hero, or monster against hero. Both hero
 * paths draw a critical tier, compute the damage with its bonuses, add the criticals, scale by one
 * last float factor and end in Land, which shows, deals and reports it. The monster's path has
 * neither criticals nor a report. Percentages travel as integers scaled by `whole`, so a product
 * with n factors must be divided by `whole` n times.
 */
#include "game/battle/units/Damage.h"

#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Player.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/InGameEnvironmentValue.h"
#include "game/tables/ArenaTables.h"
#include "game/userdata/queries/SkillIfoExtension.h"
#include "game/util/UtilBigInteger.h"

namespace {

constexpr int64_t whole = InGameEnvironmentValue::DAMAGE_COMPUTE_FACTOR;

// Computed in single precision on purpose, because its rounding is part of the rules. So the damage is the same on
// every device.
BigInteger Thousandths(float percent) {
    float product = percent * 1000;
    return BigInteger(double(product));
}

// A bonus of 12.5 per cent becomes `whole` + 12500. The sum is taken in single precision too,
// whereas FactorAmong adds `whole` in double, so merging the two could change results.
BigInteger Factor(float percent) {
    float product = percent * 1000;
    return BigInteger(double(float(whole) + product));
}

// The factor of a bonus, where `number` counts from 1. Without such a bonus it is 1.
BigInteger FactorAmong(std::span<const float> bonuses, int number) {
    // An unknown number yields `whole`, not 1, because the caller divides by `whole` for this
    // factor in any case. Number 1 reads the first entry.
    if (number < 1 || number > std::ssize(bonuses)) return whole;
    float product = bonuses[size_t(number - 1)] * 1000;
    return BigInteger(double(product) + whole);
}

BigInteger Times(const BigInteger& value, float factor) {
    return UtilBigInteger::BigIntegerMultiplyByFloat(value, factor, 1000);
}

// In the arena, damage grows with every skill that a team uses.
float ArenaCorrection(const Team& team) {
    return tc_pvp_correct::Factor(team.MyTeam() ? 0 : 1, team.UseSkill);
}

// The reported damage is the full blow, even if the taker had fewer hit points left.
void Land(Battlefield& scene, Player& attacker, WorldUnit& taker, const BigInteger& damage, eDamageType kind) {
    Vec2 point = taker.GetNearHitPos(attacker.Pos());
    // Above a hero's head: his face tells who he is.
    const Vec2 above{0, taker.GetTeam() ? 1.7f : 0};
    scene.effects.ShowEnemyDamage(damage, point + above, kind, attacker.playerType);
    scene.effects.ShowHitEffect(taker, point, attacker.Pos(), kind);
    taker.TakeDamage(damage);
    GlobalEvent::AddContentDamage(attacker.playerType, damage, attacker.MyTeam());
}

void HeroHitsMonster(Battlefield& scene, const AtkData& atk, Player& attacker, WorldUnit& taker) {
    const UnitStat& stat = attacker.GetUnitStat();
    const BigInteger& needed = taker.GetUnitStat().pierce;
    int tier = GlobalFunces::GetHighestCritical(stat.criticalProb);
    BigInteger damage = Damage::ComputeDamage(atk, stat, scene.CurContent(), taker.BodyType());
    // With 80 pierce against a needed 100 the shortfall is 0.4, so 60% of the damage remains.
    damage = Times(Damage::ComputeCriticalDamage(tier, stat, damage), 1 - Damage::Shortfall(stat.pierce, needed));
    // Too little pierce takes precedence in the display: the hit is then marked Need_Stat,
    // although the critical tier has still been applied to the number.
    Land(scene, attacker, taker, damage, stat.pierce < needed ? eDamageType::Need_Stat : eDamageType(tier));
}

void ApplyDamagePvp(Battlefield& scene, const AtkData& atk, Player& attacker, WorldUnit& taker) {
    const UnitStat& stat = attacker.GetUnitStat();
    int tier = GlobalFunces::GetHighestCritical(stat.criticalProb);
    BigInteger damage = Damage::ComputeDamage(atk, stat, scene.CurContent(), taker.BodyType());
    if (auto bonus = stat.attackContent.find(eContentType::PvpStage); bonus != stat.attackContent.end())
        damage = Damage::WithBonus(damage, bonus->second);
    damage = Times(Damage::ComputeCriticalDamage(tier, stat, damage), ArenaCorrection(*attacker.GetTeam()));
    // An arena hit takes at least 1, even if the correction has rounded it down to 0.
    Land(scene, attacker, taker, std::max(damage, BigInteger(1)), eDamageType(tier));
    taker.GetTeam()->RefreshHpGauge();
}

void ApplyDamagePlayer(Battlefield& scene, const AtkData& atk, WorldUnit& attacker, WorldUnit& taker) {
    BigInteger damage = atk.AtkStat;
    // Here the skill's rate is the entire factor and not a bonus on top of 1, so Thousandths is
    // used instead of Factor.
    if (atk.SkillTid != AtkData::NORMAL_ATTACK) damage = damage * Thousandths(atk.SkillDamage) / whole;
    // The shortfall raises the damage here: 80 defence against a needed 100 gives a factor of 1.4,
    // and the cap of 0.5 limits it to 1.5.
    damage = Times(damage, 1 + Damage::Shortfall(taker.GetUnitStat().defence, attacker.GetUnitStat().defence));
    scene.effects.ShowTeamDamage(damage, taker.Pos(), eDamageType::Enemy);
    taker.TakeDamage(damage);
}

}  // namespace

void Damage::Apply(const AtkData& atk, WorldUnit& attacker, WorldUnit& taker) {
    auto* scene = Battlefield::Find();
    if (!scene || !attacker.IsFoe(taker) || taker.IsDead() || !taker.IsTarget) return;
    auto* hero = dynamic_cast<Player*>(&attacker);
    if (!hero) return ApplyDamagePlayer(*scene, atk, attacker, taker);
    taker.GetTeam() ? ApplyDamagePvp(*scene, atk, *hero, taker) : HeroHitsMonster(*scene, atk, *hero, taker);
}

AtkData Damage::OfSkill(const WorldUnit& attacker, int skillTid) {
    return {attacker.GetDamage(), SkillIfoExtension::GetSkillDamageRate(skillTid), skillTid};
}

// ---- The steps ----

BigInteger Damage::WithBonus(const BigInteger& value, float percent) {
    return value * Factor(percent) / whole;
}

BigInteger Damage::ComputeDamage(const AtkData& atk, const UnitStat& stat, eContentType content, int bodyType) {
    BigInteger base = atk.AtkStat;
    // Both factors are multiplied before the single division by `whole` squared. Dividing after
    // each would drop a fraction twice and give lower results.
    if (atk.SkillTid != AtkData::NORMAL_ATTACK)
        base = base * Thousandths(atk.SkillDamage) * Factor(stat.addSkillDamage) / (whole * whole);
    return base * FactorAmong(stat.addDamage_bodyType, bodyType) * FactorAmong(stat.addDamage_content, int(content)) /
           (whole * whole);
}

BigInteger Damage::ComputeCriticalDamage(int tier, const UnitStat& stat, BigInteger damage) {
    BigInteger divisor = 1;
    // Tier 0 takes no bonus and divides by 1; tier 2 multiplies by the first two and divides by
    // `whole` squared. `tier` must not exceed the number of entries in criticalDamage.
    for (float bonus : std::span(stat.criticalDamage).first(size_t(tier))) {
        damage *= Factor(bonus);
        divisor *= whole;
    }
    return damage / divisor;
}

float Damage::Shortfall(const BigInteger& own, const BigInteger& needed) {
    // Returning here also keeps a requirement of 0 away from the division. Otherwise own / needed
    // is the fraction that is met: 90 of 100 gives 0.2, and 75 of 100 or less gives 0.5.
    if (own >= needed) return 0;
    return std::min(0.5f, 2 * (1 - float(UtilBigInteger::BitintegerDivide(needed, own))));
}
