/*
 * Keeps a table of gains for each source and sums them into two totals, one with and one without
 * the buffs of skills. Construction reads every source; after that a subclass can reread a single
 * one, which replaces its table and rebuilds both totals. The stat queries look in these totals,
 * StatOf turns them into the numbers for a fight, and PowerOf condenses those into a rating.
 */
#include "game/battle/stats/AttributeController.h"

#include "game/core/app/InGameEnvironmentValue.h"
#include "game/util/UtilBigInteger.h"

using enum eUserStatType;

// ---- Sums ----

void AttributeController::ReadAll(const auto& user, int64_t now) {
    // No lineup is passed here, so the active presets count. A source that can't be read starts as
    // an empty table and adds 0.
    for (size_t i = 0; i < mSources.size(); ++i)
        mSources[i] = ReadStatSource(eStatSource(i), user, now).value_or(StatTable());
    AddUp();
}

AttributeController::AttributeController(const UserInfo& user, int64_t now) {
    ReadAll(user, now);
}

AttributeController::AttributeController(const UserInfoClient& user, int64_t now) {
    ReadAll(user, now);
}

bool AttributeController::Reread(eStatSource source, const UserInfoClient& user, int64_t now, const Lineup* lineup) {
    auto table = ReadStatSource(source, user, now, lineup);
    if (!table || *table == Attrs(source)) return false;
    mSources[size_t(source)] = std::move(*table);
    // Subtracting the old gains and adding the new ones could leave float remainders, so both sums
    // are rebuilt from all sources.
    AddUp();
    return true;
}

// Always adds up all sources in the same order, since the rounding of float sums depends on the order.
void AttributeController::AddUp() {
    mSums.clear();
    mSumsWithoutBuffs.clear();
    for (size_t i = 0; i < mSources.size(); ++i) {
        for (auto [type, value] : mSources[i]) {
            mSums[type] += value;
            if (eStatSource(i) != eStatSource::TimedBuffs) mSumsWithoutBuffs[type] += value;
        }
    }
}

float AttributeController::GetStatTypeSum(eUserStatType type, bool callByViewer) const {
    const StatTable& sums = callByViewer ? mSumsWithoutBuffs : mSums;
    auto sum = sums.find(type);
    return sum == sums.end() ? 0 : sum->second;
}

float AttributeController::GetStatTypeSum(ePlayerType hero, eUserStatType type, bool callByViewer) const {
    float common = GetStatTypeSum(type, callByViewer);
    // The comparison relies on `heroes` being in ascending order of their enum values. A type
    // outside that range gets just the common sum.
    bool isHero = hero >= heroes.front() && hero <= heroes.back();
    return isHero ? common + GetStatTypeSum(HeroStat(hero, type), callByViewer) : common;
}

// ---- A hero's stats ----

static eUserStatType After(eUserStatType first, size_t steps) {
    return eUserStatType(size_t(first) + steps);
}

// Percentages within a group are added, and the groups are multiplied. Only the final result is rounded.
static BigInteger Multiplied(auto sum, eUserStatType base, eUserStatType firstGroup, eUserStatType lastGroup) {
    constexpr int whole = InGameEnvironmentValue::DAMAGE_COMPUTE_FACTOR;
    BigInteger product(sum(base)), divisor = 1;
    // A group with the sum g contributes the factor (whole + 1000 * g) / whole. Gains of 10 and 20
    // in one group add 30000 to `whole`, while in two groups they give two separate factors. The
    // loop steps through enum values, so the groups of a stat must be consecutive.
    for (auto group = firstGroup; group <= lastGroup; group = After(group, 1)) {
        float thousandths = sum(group) * 1000;
        product *= BigInteger(float(whole) + thousandths);
        divisor *= whole;
    }
    return product / divisor;
}

UnitStat AttributeController::StatOf(ePlayerType hero, bool callByViewer) const {
    auto sum = [&](eUserStatType type) { return GetStatTypeSum(hero, type, callByViewer); };
    // Element i comes from the i-th enum value after `first`, so the stats of one row must stay
    // consecutive in the enum.
    auto fill = [&](std::span<float> row, eUserStatType first) {
        for (size_t i = 0; i < row.size(); ++i) row[i] = sum(After(first, i));
    };
    UnitStat stat{.maxHp = Multiplied(sum, hp, hp_a, hp_h),
                  .attack = Multiplied(sum, attack, attack_a, attack_k),
                  .attackContent = {{eContentType::PvpStage, sum(attack_pvp_a)}},
                  .hpContent = {{eContentType::PvpStage, sum(hp_pvp_a)}},
                  .attackSpeed = sum(attack_speed),
                  .moveSpeed = sum(move_speed),
                  .hit = BigInteger(sum(hit)),
                  .pierce = BigInteger(sum(pierce)),
                  .defence = BigInteger(sum(defence)),
                  .addSkillDamage = sum(add_skill_damage)};
    fill(stat.criticalProb, critical_prob_1);
    fill(stat.criticalDamage, critical_damage_1);
    fill(stat.addDamage_content, attack_content_1);

    // The common stats for the body types 1 to 5 also apply to the types 6 to 10. The heroes' own stats distinguish all
    // ten.
    constexpr size_t commonBodyTypes = 5;
    for (size_t i = 0; i < stat.addDamage_bodyType.size(); ++i) {
        // Index 6, body type 7, takes the common stat of type 2 and the hero's own stat of type 7.
        // `sum` can't do this, because it reads the common and the hero's part from the same type.
        stat.addDamage_bodyType[i] = GetStatTypeSum(After(add_damage_bodytype1, i % commonBodyTypes), callByViewer) +
                                     GetStatTypeSum(HeroStat(hero, After(add_damage_bodytype1, i)), callByViewer);
    }
    return stat;
}

// ---- Power ----

static float PerTenThousand(const BigInteger& value) {
    // A pierce of 500 gives 0.05, which PowerOf turns into the factor 1.05.
    return float(value.ToDouble()) * 0.0001f;
}

BigInteger AttributeController::PowerOf(ePlayerType hero) const {
    constexpr size_t countedTiers = 4;
    UnitStat stat = StatOf(hero, true);
    BigInteger offence = stat.attack, endurance = stat.maxHp;
    auto raiseOffence = [&](float factor) {
        offence = UtilBigInteger::BigIntegerMultiplyByFloat(offence, factor, 1'000'000'000);
    };
    auto raiseEndurance = [&](float factor) {
        endurance = UtilBigInteger::BigIntegerMultiplyByFloat(endurance, factor, 10'000'000);
    };
    // Critical damage of 150 at a chance of 20 gives 1 + 50 * 20 * 0.0001 = 1.1. Tiers above the
    // fourth don't count in the power.
    for (size_t tier = 0; tier < countedTiers; ++tier)
        raiseOffence(1 + (stat.criticalDamage[tier] - 100) * stat.criticalProb[tier] * 0.0001f);
    raiseOffence(1 + stat.addSkillDamage * 0.01f);
    // Speeds are factors in themselves, without the 1 that the bonuses add to: 100 changes nothing
    // and 120 gives 1.2.
    raiseOffence(stat.attackSpeed * 0.01f);
    raiseOffence(1 + PerTenThousand(stat.pierce));
    raiseEndurance(1 + PerTenThousand(stat.defence));
    raiseEndurance(stat.moveSpeed * 0.01f);
    return offence + endurance;
}

BigInteger AttributeController::TotalPower() const {
    BigInteger total;
    for (ePlayerType hero : heroes) total += PowerOf(hero);
    return total;
}
