// Projectiles. Their pictures point to the left. They move with the physics steps, so that their hit areas are up to
// date when they land.
#include <numbers>

#include "engine/physics/Collider.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Monster.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/core/app/GlobalEvent.h"

// A projectile of a hero or the butler. It flies to the position that its target had when it was chosen. If the target
// dies, it chooses another, or disappears if there is none. Derived classes define what happens on landing.
class FxShot : public FxBase {
    COMPONENT(FxShot, mMoveSpeed)

public:
    void Play(WorldUnit& unit, int tid) override {
        FxBase::Play(unit, tid);
        Aim(FirstTarget());
    }

protected:
    virtual WorldUnit* FirstTarget() const {
        WorldUnit* target = Hero().LivingTarget();
        return target ? target : NextTarget();
    }
    virtual WorldUnit* NextTarget() const { return Hero().GetTeam()->NearestFoe(Pos()); }
    // Called before each step. Returns false if there is no target left.
    virtual bool Steer() {
        if (!HasLivingTarget()) Aim(NextTarget());
        return bool(mTarget);
    }
    virtual void Arrive() = 0;

    void OnFixedUpdate() override {
        if (!mPlayer || !Steer()) return End();
        Vec2 way = mTargetPos - Pos();
        if (way.Length() <= mArrival) return Arrive();
        Face(way);
        float step = std::min(float(World::physicsStep) * mMoveSpeed, way.Length());
        Host().SetWorldPosition(Pos() + way.Normalized() * step);
    }

    void Aim(WorldUnit* target) {
        mTarget = target;
        if (!target) return;
        mTargetPos = target->GetNearHitPos(Pos());
        Face(mTargetPos - Pos());
    }
    virtual void Face(Vec2 dir) {
        Host().SetAngles({0, 0, std::atan2(dir.y, dir.x) * 180 / std::numbers::pi_v<float> + 180});
    }
    bool HasLivingTarget() const { return mTarget && !mTarget->IsDead(); }
    Vec2 Pos() const { return Host().WorldPosition(); }
    Player& Hero() const { return dynamic_cast<Player&>(*mPlayer); }

    float mMoveSpeed = 40;  // units per second
    float mArrival = 0.2f;
    Lent<WorldUnit> mTarget;
    Vec2 mTargetPos;
};

// Hits all foes around the place where it lands.
class FxBullet : public FxShot {
    COMPONENT(FxBullet)

    WorldUnit* FirstTarget() const override { return Hero().PvpMode() ? FxShot::FirstTarget() : NextTarget(); }
    WorldUnit* NextTarget() const override {
        if (Hero().PvpMode()) return Hero().GetTeam()->FarthestFoe(Pos());
        return Battlefield::Find()->monsters.GetRandomMob();
    }
    void Arrive() override {
        ApplyDamage();
        Land();
    }
};

// Thrown by the butler. It only hits its target.
class FxBulletRuzaz : public FxShot {
    COMPONENT(FxBulletRuzaz)

public:
    FxBulletRuzaz() { mMoveSpeed = 70; }

private:
    void Arrive() override {
        Hit(*mTarget);
        Land();
    }
};

// Quillo's normal attack. It hits one foe at the place where it lands.
class FxMeleeBullet : public FxShot {
    COMPONENT(FxMeleeBullet)

    void Arrive() override {
        if (auto foes = FoesInside(); !foes.empty()) Hit(*foes.front());
        FxManager::I().Play("01_Contents/World/Effect/RES/Bundle/Prefabs/FxMeleeBulletHit", Pos(), *mPlayer, 0);
        End();
    }
};

// Quillo's normal attack during an on-hit buff, whose effect does the damage. It follows the nearest foe.
class FxOnHitBullet : public FxShot {
    COMPONENT(FxOnHitBullet)

public:
    FxOnHitBullet() { mArrival = 0.3f; }
    void Play(WorldUnit& unit, int tid) override {
        FxShot::Play(unit, tid);
        if (!mTarget) End();
    }

private:
    bool Steer() override {
        if (HasLivingTarget()) Aim(NextTarget());
        return true;
    }
    void Arrive() override {
        GlobalEvent::OnHitBuffEffect(Hero().OnHitBuffID, mPlayer.Get(), Pos());
        End();
    }
};

// Flies through its target and far beyond, and hits every foe on the way.
class FxPierceRuzaz : public FxShot {
    COMPONENT(FxPierceRuzaz)

public:
    void Play(WorldUnit& unit, int tid) override {
        constexpr float beyond = 80;
        FxBase::Play(unit, tid);
        if (!Hero().target) return End();
        Vec2 through = Hero().target->GetNearHitPos(unit.Pos());
        mTargetPos = through + (through - Pos()).Normalized() * beyond;
        Face(mTargetPos - Pos());
    }

private:
    bool Steer() override { return true; }
    void Arrive() override { End(); }
    void OnTriggerEnter(Collider& other) override {
        if (auto* unit = WorldUnit::Of(other)) Hit(*unit);
    }
};

// Falls from the sky onto the nearest foe. The effect that follows does the damage.
class FxDrop : public FxShot {
    COMPONENT(FxDrop)

public:
    FxDrop() { mMoveSpeed = 90; }
    void Play(WorldUnit& unit, int tid) override {
        constexpr float sky = -50;
        FxBase::Play(unit, tid);
        Aim(NextTarget());
        mTarget ? Host().SetWorldPosition({mTargetPos.x, sky}) : End();
    }

private:
    bool Steer() override { return true; }
    void Face(Vec2) override {}
    void Arrive() override { Land(); }
};
