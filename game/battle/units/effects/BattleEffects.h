// What the field shows of hits and deaths: numbers, sparks, bursts and drops. None of it changes the fight, so the
// player may switch it off.
#pragma once

#include <vector>

#include "engine/math/BigInteger.h"
#include "engine/math/Math.h"
#include "game/battle/units/effects/BattleOptions.h"
#include "game/util/Enums.h"

class WorldUnit;
struct tc_stage;

class BattleEffects {
public:
    // Reads the options and fills the effect pools that a fight needs from its start.
    void Prepare();
    // Takes everything off the field, the effects of skills too.
    void Clear();

    BattleOptions& Options() { return mOptions.value(); }
    // While the sleep screen covers the field, hits show nothing.
    bool IsSleeping = false;

    // The outline of the number tells which hero has struck.
    void ShowEnemyDamage(const BigInteger& value, Vec2 at, eDamageType kind, ePlayerType attacker);
    void ShowTeamDamage(const BigInteger& value, Vec2 at, eDamageType kind);
    void ShowHitEffect(const WorldUnit& target, Vec2 at, Vec2 from, eDamageType kind);
    void ShowDeathEffect(Vec2 at);

    // Prepares the drops of a stage: one per monster, of which as many are diamonds as the stage pays.
    void SetDropList(const tc_stage& stage);
    void ShowDropItem(Vec2 at);
    // Whether the drops fly to the butler.
    bool IsPickUp = false;

private:
    std::optional<BattleOptions> mOptions;
    // The kinds of the drops still to come; no value outside the basic stage.
    std::optional<std::vector<int>> mLstDropList;
};
