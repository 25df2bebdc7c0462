// Whatever fights on the field: a hero, the butler, a monster. Through this the scene, skills and effects speak to any
// of them without knowing which. Units are drawn facing left, and face right by half a turn.
//
// A unit thinks once a frame in Tick, not in a task of its own, which one exception would end for good. Frames in which
// no game time passes are left out, so that with the same seed the same fight repeats, however long the network took.
#pragma once

#include "engine/object/Object.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Clock.h"
#include "game/battle/units/Lent.h"
#include "game/battle/units/UnitStat.h"

class GameSceneManager;
class SpriteRenderer;
class Team;

// Which ways of behaving a unit has in this fight. With Max it does nothing.
enum class eFSMType { Basic, Damage, Boss, Pvp, EventRuzaz, Tower, Max };

class WorldUnit : public Component {
    COMPONENT(WorldUnit, mHitTF, mHitRandom, mHitDist)

public:
    using Needs = RigidBody;

    // The unit whose body this collider is, or null.
    static WorldUnit* Of(const Collider& collider);

    // ---- Sides ----

    // Monsters have none.
    virtual Team* GetTeam() const { return nullptr; }
    // Whether its blows hurt the other one.
    bool IsFoe(const WorldUnit& other) const { return other.TakesBlows() && GetTeam() != other.GetTeam(); }
    // Off while it may be neither aimed at nor hit.
    bool IsTarget = true;

    // ---- Stats ----

    void SetStat(Shared<UnitStat> stat) { mStat = std::move(stat); }
    UnitStat& GetUnitStat() const { return *mStat; }
    const BigInteger& GetDamage() const { return mStat->attack; }
    int BodyType() const { return bodyType; }
    // By its hit points, whatever it shows.
    bool IsDead() const { return mStat->curHp < 1; }
    virtual void TakeDamage(const BigInteger& damage) = 0;

    // ---- Place ----

    Vec2 Pos() const { return Host().WorldPosition(); }
    // The point of its body that is nearest to, or farthest from, a place.
    Vec2 GetNearHitPos(Vec2 from) const;
    Vec2 GetFarHitPos(Vec2 from) const;
    // A point near this one: hits on large bodies are scattered.
    Vec2 Scatter(Vec2 point) const;

    void LookTarget(Vec2 dir);
    // Goes there as far as the map and its fences allow.
    void MoveTo(Vec2 pos);
    Vec2 minPos, maxPos;

    // ---- Skills ----

    bool IsAttack = false, IsSkill = false;
    // Tells its skills' events from those of the same skills of other units.
    int SkillUseID = 0;
    // A skill of its has cooled down.
    virtual void PlaySkill(int tid) = 0;
    // The cast is over.
    virtual void FinishSkill() = 0;

protected:
    void OnCreate() override;
    void OnHide() override;
    void OnUpdate() override;
    virtual void Tick(float seconds) = 0;

    virtual bool CmpCheckCollider(const Collider& collider) const = 0;
    virtual bool TakesBlows() const { return true; }

    // Lets the pictures of its body light up. A flash that runs isn't prolonged.
    void TakeDmged(float strength, float seconds);
    std::vector<Ref<SpriteRenderer>> mSpriteRenderers;

    Ref<GameSceneManager> mGameSceneMgr;
    Shared<UnitStat> mStat = std::make_shared<UnitStat>();
    int bodyType = 0;

private:
    void FadeFlash(float seconds);
    void SetFlashAmountAll(float amount);

    std::vector<Ref<Object>> mHitTF;
    bool mHitRandom = false;
    float mHitDist = 1;

    Ref<RigidBody> mRigidbody;
    struct Flash {
        float strength, seconds, elapsed = 0;
    };
    std::optional<Flash> mFlash;
};

// co_await NextTick(): goes on in the next frame in which game time passes.
inline Delay NextTick() {
    return Delay(0.001);
}
