// An active skill of a hero, the butler or a big boss: it cools down, waits its turn in its owner's manager, is cast,
// and cools down again. A row of tc_skill names its class, its clip and its effects.
//
// A skill is its cast. This base hears the events of clips and effects and passes on only its own, keeps the effects
// that it showed, and owns the steps of the cast, so that all of it ends when the owner falls or the stage changes. A
// class overrides only what differs from showing the first effect where the clip says:
//
//     class ZoffleWindmillSkill : public SkillBase {
//         Task<> OnSkill() override {
//             ShowFxOnOwner(Row().FX_1_NAME);
//             co_await Delay(Row().PLAY_TIME * 1000);
//             DisableFx();
//             EndSkill();
//         }
//     };
//     NAMED_CLASS(SkillBase, ZoffleWindmillSkill)
#pragma once

#include "game/battle/units/WorldUnit.h"
#include "game/core/app/NamedClass.h"

class FxBase;
class Player;
struct tc_skill;

class SkillBase {
public:
    virtual ~SkillBase();
    // The skill of this row for this unit; null when no class has the row's name.
    static Shared<SkillBase> Create(Shared<const tc_skill> row, WorldUnit& owner);

    const tc_skill& Row() const { return *tcSkill; }
    int TID() const;
    int32_t AniHash() const { return mAniHash; }

    // ---- Cooling down ----

    // It is ready after so many seconds.
    void StartSkillCoolTime(float seconds);
    void CoolDown(float seconds);
    float CurCoolTime() const { return mCurCool; }

    // ---- The cast ----

    // Its owner has begun the clip.
    void ProcessSkill();
    // Ends the cast with its effects, and the cooling down.
    virtual void ResetSkill();

protected:
    // The steps of the cast, where the clip's events aren't enough. Wait with NextTick or Delay.
    virtual Task<> OnSkill() { co_return; }
    // The row's buff or heal comes when the cast begins, unless a class calls BuffSkill at another time.
    virtual bool BuffsAtStart() const { return true; }
    // Where its effects lie, and those that are made ready with the skill.
    virtual std::string FxFolder() const;
    virtual std::string FxPath(const std::string& name) const { return FxFolder() + name; }
    virtual std::vector<std::string> FxNames() const;

    // The clip strikes. `tf` is the place on the owner's body; a monster's clip and an effect name none.
    virtual void ImpactSkill(Object* tf);
    virtual void ImpactSkill2(Object*) {}
    virtual void TransformSkill(int /*index*/) {}
    // An effect of its has landed: the second effect shows there.
    virtual void HitEffect(Vec2 pos);
    // A normal attack has landed while this skill is its owner's OnHitBuffID.
    virtual void OnHitBuffEffect(Vec2) {}
    // The owner is free again, and the whole cool time begins.
    virtual void EndSkill();

    // ---- For the classes ----

    WorldUnit& Owner() const { return *mOwner; }
    // The owner as the hero or butler that he is.
    Player& Hero() const { return *mPlayer; }

    // More steps of this cast, which end with it as those of OnSkill do.
    void RunSteps(Task<> steps) { mCast.Run(std::move(steps)); }
    // Shows an effect of its folder, facing as the owner does. The second one goes wherever the owner goes.
    FxBase& ShowFx(const std::string& name, Vec2 pos);
    FxBase& ShowFxOnOwner(const std::string& name);
    // Puts away all that it showed and that still play.
    void DisableFx();
    // A blow of this skill on the hero's target, without an effect between.
    void HitTarget();
    // Gives the owner's team the row's buff, or heals it. Tells which effect goes with that; none without a buff.
    std::string ApplyBuff();
    // The same with that effect on the owner.
    void BuffSkill();

private:
    void Init();
    void Listen();
    void SetCurCoolTime(float seconds);
    FxBase& PlayFx(const std::string& path, Vec2 pos);

    Shared<const tc_skill> tcSkill;
    Ref<WorldUnit> mOwner;
    Ref<Player> mPlayer;
    int32_t mAniHash = 0;

    bool mIsCooling = false;
    float mCurCool = 0;

    std::vector<Lent<FxBase>> mLstFx;
    Scope mListening;
    Scope mCast{[this] { return fmt::format("the skill {}", TID()); }};
};
