/*
 * Shows hits, deaths and drops with pooled copies from FxManager. Prepare must run before hits are
 * shown, since it reads the options that they ask for. Numbers and sparks depend on those options
 * and on IsSleeping; death effects and drops don't. SetDropList deals out a stage's drops in
 * advance, ShowDropItem takes one for each call, and Clear ends the supply.
 */
#include "game/battle/units/effects/BattleEffects.h"

#include "engine/math/Random.h"
#include "game/battle/units/effects/FxDropItem.h"
#include "game/battle/units/effects/SmallEffects.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/StageTables.h"

namespace {

const std::string hitEffect = "01_Contents/World/Effect/RES/Bundle/Prefabs/HIT_EFFECT";
const std::string deathEffect = "01_Contents/World/Effect/RES/Bundle/Prefabs/DeathEffect";
const std::string dropItem = "01_Contents/World/Effect/RES/Bundle/Prefabs/DeathItem";
const std::string enemyDamageHud = "01_Contents/World/DamageNumbers/RES/Bundle/EnemyDamageHud";
const std::string myDamageHud = "01_Contents/World/DamageNumbers/RES/Bundle/MyDamageHud";

enum DropKind { Ordinary = 1, Diamond = 2, OtherOrdinary = 3 };

}  // namespace

void BattleEffects::Prepare() {
    // Reads the settings anew on each call. Options() throws if this has never run.
    mOptions.emplace();
    auto& fx = FxManager::I();
    fx.RegistPool(hitEffect, 8);
    fx.RegistPool(deathEffect, 20);
    fx.RegistPool(dropItem, 20);
    fx.RegistPool(enemyDamageHud, 1);
    fx.RegistPool(myDamageHud, 1);
}

void BattleEffects::Clear() {
    FxManager::I().DisableAll();
    // From here on ShowDropItem does nothing until SetDropList is called again.
    mLstDropList.reset();
    IsPickUp = false;
}

// ---- Hits ----

void BattleEffects::ShowEnemyDamage(const BigInteger& value, Vec2 at, eDamageType kind, ePlayerType attacker) {
    if (IsSleeping || !Options().IsShowEnemyDamage) return;
    FxManager::I().Show<DamageHud>(enemyDamageHud, at).SetInfo(kind, UICommonMethod::GetResourceUnit(value), attacker);
}

void BattleEffects::ShowTeamDamage(const BigInteger& value, Vec2 at, eDamageType kind) {
    if (IsSleeping || !Options().IsShowTeamDamage) return;
    const char* sign = kind == eDamageType::Heal ? "+" : "-";
    FxManager::I().Show<DamageHud>(myDamageHud, at).SetInfo(kind, sign + UICommonMethod::GetResourceUnit(value));
}

void BattleEffects::ShowHitEffect(const WorldUnit& target, Vec2 at, Vec2 from, eDamageType kind) {
    if (IsSleeping || !Options().IsShowHitEffect) return;
    auto& spark = FxManager::I().Show<HitEffect>(hitEffect, target.Scatter(at));
    // A hit from the left, or from straight above or below, mirrors the spark. The random roll
    // makes repeated hits look different.
    spark.Host().SetAngles({0, at.x >= from.x ? 180.f : 0.f, float(Random::Range(0, 360))});
    spark.Play(kind);
}

// ---- Deaths ----

void BattleEffects::ShowDeathEffect(Vec2 at) {
    FxManager::I().Show(deathEffect, at);
}

void BattleEffects::SetDropList(const tc_stage& stage) {
    auto& kinds = mLstDropList.emplace();
    // Waves with an even index give Ordinary, the others OtherOrdinary. With waves of 3 and 2
    // monsters and 2 diamonds, the list is 1, 1, 1, 3, 3 and then 2, 2, 1, 3, 3 before it is
    // shuffled.
    for (size_t wave = 0; wave < stage.WAVE.size(); ++wave)
        kinds.insert(kinds.end(), size_t(std::max(stage.WAVE[wave], 0)), wave % 2 ? OtherOrdinary : Ordinary);
    for (size_t i = 0; i < kinds.size() && i < stage.REWARD_DIA; ++i) kinds[i] = Diamond;
    // Diamonds were written to the front and drops are taken from the back, so unshuffled they
    // would all come last.
    std::ranges::shuffle(kinds, Random::Generator());
}

void BattleEffects::ShowDropItem(Vec2 at) {
    if (!mLstDropList) return;
    auto& kinds = *mLstDropList;
    // A list that is used up still yields ordinary drops; only a missing list yields none.
    FxManager::I().Show<FxDropItem>(dropItem, at).Play(kinds.empty() ? Ordinary : kinds.back());
    if (!kinds.empty()) kinds.pop_back();
}
