// What the skills of big bosses are made of: a marker that warns, perhaps a thing that falls, and a hit area, which is
// a plain FxBase. Sizes, times and speeds stand in their templates.
#pragma once

#include "game/battle/units/effects/FxBase.h"

// Marks where an attack will land, and triggers the attack on its clip's Strike event.
class FxBossMarker : public FxBase {
    COMPONENT(FxBossMarker)
    ACTIONS(FxBossMarker, Strike)

public:
    void Play(WorldUnit& unit, int tid) override;
    // Makes the marker follow this hero until it strikes.
    void SetTarget(WorldUnit& hero) { mTarget = &hero; }
    void Strike();

protected:
    void OnLateUpdate() override;

private:
    Lent<WorldUnit> mTarget;
};

// Falls from above onto the place where it was shown, and hurts nobody itself.
class FxBossFall : public FxBase {
    COMPONENT(FxBossFall, mHeight, mMoveSpeed)

public:
    void Play(WorldUnit& unit, int tid) override;

private:
    void OnFixedUpdate() override;

    float mHeight = 50;
    float mMoveSpeed = 40;  // units a second
    float mGround = 0;
};

// The hit area of the card event: it stuns the butler, and leaves heroes alone.
class FxEventMeteorHit : public FxBase {
    COMPONENT(FxEventMeteorHit)

public:
    void Play(WorldUnit& unit, int tid) override;

private:
    bool Hits(const WorldUnit& unit) const override;
    void Hit(WorldUnit& taker) override { taker.TakeDamage(0); }
};
