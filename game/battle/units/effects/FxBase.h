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
    // It stands at its place and begins, for this unit and this skill of its; 0 is a normal attack.
    virtual void Play(WorldUnit& unit, int tid);
    // From now on it goes and turns with its unit. It never becomes a part of him, so it neither goes down with him nor
    // stays on him when it is lent to somebody else.
    void FollowOwner() { mFollows = true; }

    // ---- Events of its clip ----

    virtual void ApplyDamage();
    // Only effects of the selected hero and of monsters shake the camera.
    void ShakeCam(const std::string& param);
    // Tells its skill to strike, as the unit's own clip would.
    void ImpactSkill();
    // Ends, and tells its skill where.
    void Land();
    // Goes back to its pool.
    void End() { SetActive(false); }

protected:
    void OnHide() override;
    void OnLateUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    // The foes inside, in the order in which they came; each once for each of its colliders.
    std::vector<Lent<WorldUnit>> FoesInside() const;
    virtual bool Hits(const WorldUnit& unit) const { return mPlayer && mPlayer->IsFoe(unit); }
    virtual void Hit(WorldUnit& taker);

    Lent<WorldUnit> mPlayer;
    int mTid = 0;

private:
    std::vector<Ref<Collider>> colliderLst;
    bool mFollows = false;
};

// Lends out everything that shows for a moment on the field, by the path of its template, and knows what is out, so
// that it can all be put away at once when the stage changes.
class FxManager : public MonoSingleton<FxManager> {
    COMPONENT(FxManager)

public:
    // Makes copies in advance, so that the first use reads nothing. Throws when there is no such template.
    void RegistPool(const std::string& path, int initCreateCnt);
    // Lets go of all effects whose paths begin so: their copies go, and their bundles may close.
    void ReleasePools(std::string_view folder);

    // Shows a copy at this place. It comes back when it is hidden.
    Object& Show(const std::string& path, Vec2 pos);
    template <class T>
    T& Show(const std::string& path, Vec2 pos) {
        return *Ref<T>(Show(path, pos).Get<T>());
    }
    // The same for an effect of a unit, facing as that does.
    FxBase& Play(const std::string& path, Vec2 pos, WorldUnit& unit, int tid);

    void DisableAll();

private:
    std::vector<Lent<Component>> fxList;
    std::vector<std::string> mPoolKeys;
};
