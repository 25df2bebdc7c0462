// An effect of a skill or an attack in the world. Its template says all about it: the first state of its animator plays
// when it is shown, and the events of that clip call the actions below. With a collider it is a hit area, which hurts
// the foes inside each time the clip says ApplyDamage; it learns who is inside with the next step of physics, so that
// can't be at the clip's very start. Only effects that fly need classes of their own.
#pragma once

#include "game/battle/units/WorldUnit.h"
#include "game/core/app/MonoSingleton.h"

class FxBase : public Component {
    COMPONENT(FxBase)
    ACTIONS(FxBase, ApplyDamage, ShakeCam, ImpactSkill, Land, End)

public:
    // Starts the effect at its current position, for `unit` and its skill `tid`. A `tid` of 0 is a normal attack.
    virtual void Play(WorldUnit& unit, int tid);
    // Makes the effect move and turn with its unit. It isn't made a child of the unit, so it isn't destroyed with the
    // unit and doesn't stay attached when the pool reuses it.
    void FollowOwner() { mFollows = true; }

    // ---- Events of its clip ----

    virtual void ApplyDamage();
    // Only effects of the selected hero and of monsters shake the camera.
    void ShakeCam(const std::string& param);
    // Triggers the skill's impact, as an event of the unit's own clip would.
    void ImpactSkill();
    // Reports the effect's position to its skill, then ends the effect.
    void Land();
    // Goes back to its pool.
    void End() { SetActive(false); }

protected:
    void OnHide() override;
    void OnLateUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    // The enemies inside the hit area, in the order in which they entered. A unit appears once for each of its
    // colliders.
    std::vector<Lent<WorldUnit>> FoesInside() const;
    virtual bool Hits(const WorldUnit& unit) const { return mPlayer && mPlayer->IsFoe(unit); }
    virtual void Hit(WorldUnit& taker);

    Lent<WorldUnit> mPlayer;
    int mTid = 0;

private:
    std::vector<Ref<Collider>> colliderLst;
    bool mFollows = false;
};

// Pools the short-lived effects of the battlefield by their template paths. It tracks those in use, so that all can be
// cleared at once when the stage changes.
class FxManager : public MonoSingleton<FxManager> {
    COMPONENT(FxManager)

public:
    // Makes copies in advance, so that the first use reads nothing. Throws when there is no such template.
    void RegistPool(const std::string& path, int initCreateCnt);
    // Destroys the pools of all effects whose paths begin with `folder`, so that their bundles can close.
    void ReleasePools(std::string_view folder);

    // Shows a pooled copy at `pos`. It returns to the pool when it is hidden.
    Object& Show(const std::string& path, Vec2 pos);
    template <class T>
    T& Show(const std::string& path, Vec2 pos) {
        return *Ref<T>(Show(path, pos).Get<T>());
    }
    // Like Show, for a unit's effect. It faces the same way as the unit.
    FxBase& Play(const std::string& path, Vec2 pos, WorldUnit& unit, int tid);

    void DisableAll();

private:
    std::vector<Lent<Component>> fxList;
    std::vector<std::string> mPoolKeys;
};
