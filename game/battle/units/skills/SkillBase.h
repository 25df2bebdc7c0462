// An active skill of a hero, the butler or a big boss: it cools down, waits its turn in its owner's manager, is cast,
// and cools down again. A row of tc_skill names its class, its clip and its effects.
//
// This base class receives the events of clips and effects and passes on those meant for this skill. It owns the
// skill's effects and tasks, so that they end when the owner dies or the stage changes. By default a skill shows its
// first effect on the clip's impact event; a derived class overrides what differs:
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

    // Starts the cooldown. The skill is ready after `seconds`.
    void StartSkillCoolTime(float seconds);
    void CoolDown(float seconds);
    float CurCoolTime() const { return mCurCool; }

    // ---- The cast ----

    // Begins the cast. Called when the owner has started the skill's clip.
    void ProcessSkill();
    // Cancels the cast, its effects and the cooldown.
    virtual void ResetSkill();

protected:
    // The steps of the cast, where the clip's events aren't enough. Wait with NextTick or Delay.
    virtual Task<> OnSkill() { co_return; }
    // The row's buff or heal comes when the cast begins, unless a class calls BuffSkill at another time.
    virtual bool BuffsAtStart() const { return true; }
    // The folder of the skill's effects, the path of one, and the names of those that are preloaded.
    virtual std::string FxFolder() const;
    virtual std::string FxPath(const std::string& name) const { return FxFolder() + name; }
    virtual std::vector<std::string> FxNames() const;

    // Called on the clip's impact event. `tf` is the point on the owner's body; null if a monster's clip or an effect
    // raised the event.
    virtual void ImpactSkill(Object* tf);
    virtual void ImpactSkill2(Object*) {}
    virtual void TransformSkill(int /*index*/) {}
    // Called when one of the skill's effects has landed. Shows the second effect there.
    virtual void HitEffect(Vec2 pos);
    // A normal attack has landed while this skill is its owner's OnHitBuffID.
    virtual void OnHitBuffEffect(Vec2) {}
    // Ends the cast: frees the owner and starts the full cooldown.
    virtual void EndSkill();

    // ---- For the classes ----

    WorldUnit& Owner() const { return *mOwner; }
    // The owner as a Player. Only for skills of heroes and the butler.
    Player& Hero() const { return *mPlayer; }

    // Runs another task that ends with the cast, like that of OnSkill.
    void RunSteps(Task<> steps) { mCast.Run(std::move(steps)); }
    // Shows an effect from the skill's folder, facing the same way as the owner. With ShowFxOnOwner it follows the
    // owner.
    FxBase& ShowFx(const std::string& name, Vec2 pos);
    FxBase& ShowFxOnOwner(const std::string& name);
    // Ends all of this skill's effects that are still playing.
    void DisableFx();
    // Hits the hero's target directly, without an effect as the hit area.
    void HitTarget();
    // Applies the row's buff or heal to the owner's team. Returns the name of the matching effect; empty if there is no
    // buff.
    std::string ApplyBuff();
    // Like ApplyBuff, and shows the effect on the owner.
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
