// Base class of everything that fights on the field: heroes, the butler and monsters. The scene, skills and effects use
// units through this interface. Units are drawn facing left, and are mirrored to face right.
//
// A unit updates once a frame in Tick, not in a task of its own, which one exception would end for good. Frames in
// which no game time passes are skipped, so that the same seed gives the same fight, however long the network took.
#pragma once

#include "engine/object/Object.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Clock.h"
#include "game/battle/stats/UnitStat.h"
#include "game/battle/units/Lent.h"

class Battlefield;
class SpriteRenderer;
class Team;

// Which behaviour a unit has in this fight. With Max it does nothing.
enum class eFSMType { Basic, Damage, Boss, Pvp, EventRuzaz, Tower, Max };

class WorldUnit : public Component {
    COMPONENT(WorldUnit, mHitTF, mHitRandom, mHitDist)

public:
    using Needs = RigidBody;

    // The unit whose body this collider is, or null.
    static WorldUnit* Of(const Collider& collider);

    // ---- Sides ----

    // The unit's team; null for monsters.
    virtual Team* GetTeam() const { return nullptr; }
    // Whether this unit's attacks hurt `other`.
    bool IsFoe(const WorldUnit& other) const { return other.TakesBlows() && GetTeam() != other.GetTeam(); }
    // False while the unit can be neither targeted nor hit.
    bool IsTarget = true;

    // ---- Stats ----

    void SetStat(Shared<UnitStat> stat) { mStat = std::move(stat); }
    UnitStat& GetUnitStat() const { return *mStat; }
    const BigInteger& GetDamage() const { return mStat->attack; }
    int BodyType() const { return bodyType; }
    // Decided by hit points alone, whichever animation is playing.
    bool IsDead() const { return mStat->curHp < 1; }
    virtual void TakeDamage(const BigInteger& damage) = 0;

    // ---- Place ----

    Vec2 Pos() const { return Host().WorldPosition(); }
    // The point of its body that is nearest to, or farthest from, a place.
    Vec2 GetNearHitPos(Vec2 from) const;
    Vec2 GetFarHitPos(Vec2 from) const;
    // Adds a random offset to a hit point, so that hits spread over large bodies.
    Vec2 Scatter(Vec2 point) const;

    // How far a unit at this place would have to go to the side to be seen, because this one stands before it; 0 if it is
    // in sight.
    virtual float HiddenDepth(Vec2 /*place*/) const { return 0; }

    void LookTarget(Vec2 dir);
    // Turns to where it is going, but only after a moment. The nearest foe can be another one every few frames, and the
    // unit would turn to and fro.
    void LookAhead(Vec2 dir);
    // The point within the map's bounds that is nearest to `pos`.
    Vec2 Within(Vec2 pos) const;
    // Moves towards `pos` as far as the map's bounds and fences allow.
    void MoveTo(Vec2 pos);
    Vec2 minPos, maxPos;

    // ---- Skills ----

    bool IsAttack = false, IsSkill = false;
    // Distinguishes this unit's skill events from those of other units with the same skill.
    int SkillUseID = 0;
    // Called when one of the unit's skills has finished its cooldown.
    virtual void PlaySkill(int tid) = 0;
    // Called when a cast has ended.
    virtual void FinishSkill() = 0;

protected:
    // The part of the lacking room that a unit gets at most in one frame. Others step aside too, or stand on its other
    // side, and with all at once it would tremble between them.
    static constexpr float partOfRoom = 0.25f;

    void OnCreate() override;
    void OnHide() override;
    void OnUpdate() override;
    virtual void Tick(float seconds) = 0;

    virtual bool CmpCheckCollider(const Collider& collider) const = 0;
    virtual bool TakesBlows() const { return true; }

    // Flashes the unit's sprites white. A running flash isn't extended.
    void TakeDmged(float strength, float seconds);
    std::vector<Ref<SpriteRenderer>> mSpriteRenderers;

    Ref<Battlefield> mBattlefield;
    Shared<UnitStat> mStat = std::make_shared<UnitStat>();
    int bodyType = 0;

private:
    void FadeFlash(float seconds);
    void SetFlashAmountAll(float amount);

    std::vector<Ref<Object>> mHitTF;
    bool mHitRandom = false;
    float mHitDist = 1;

    Ref<RigidBody> mRigidbody;
    float mLookedBack = 0;  // seconds for which it has gone backwards
    struct Flash {
        float strength, seconds, elapsed = 0;
    };
    std::optional<Flash> mFlash;
};

// co_await NextTick(): goes on in the next frame in which game time passes.
inline Delay NextTick() {
    return Delay(0.001);
}
