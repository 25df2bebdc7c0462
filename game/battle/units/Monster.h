// A foe of the heroes. A kind of monster is a template and a row of tc_monster, and needs no code: it walks to the
// nearest hero and strikes whenever its time has come. Like a hero it is a state machine. Monsters come from pools and
// go back when they are hidden, so Init must reset all their state.
#pragma once

#include "game/battle/units/MonsterView.h"
#include "game/battle/units/WorldUnit.h"
#include "game/battle/units/effects/HpBar.h"

class MonsterSkillManager;
class Player;
struct tc_monster;

// Max is a marker: it makes the next state be entered anew, even if it is the same as before.
ENUM(MonsterFSMState, None, Stop, Pause, Idle, Attack, Move, Dying, TakeDmged, Intro, Win, SkillPlay, Max)

// The values that a stage gives a monster when it spawns it.
struct MonsterInitParam {
    enum class HitType { Flash, Clip };

    int tid = 0;
    Vec2 pos;
    BigInteger hp, attack;
    // The pierce and defence that heroes need against it.
    BigInteger pierce, defence;

    // Basic walks and strikes, Tower only strikes, Damage only stands; Boss does what its class says.
    eFSMType type = eFSMType::Basic;
    bool refrshGauge = false;  // the stage's gauge shows its hit points
    HitType hitType = HitType::Flash;
    bool isTarget = true;
    bool invincible = false;
};

class Monster : public WorldUnit {
    COMPONENT(Monster, mView, mHpBar, mDeathTF)

public:
    Monster();
    ~Monster() override;

    // Resets the monster and shows it on the field.
    void Init(Shared<const tc_monster> tc, const MonsterInitParam& param);
    int GetTid() const;
    MonsterView& View() const { return *mView; }

    // Requests a state. With `force` the state is entered anew even if it is the current one, and a Stop is ended.
    void SetState(MonsterFSMState state, bool force = false);
    MonsterFSMState GetMobFSMState() const { return mFSMState; }
    // Takes the monster out of the fight: it takes no more damage, casts nothing and enters `state`, Dying or Win.
    void Retire(MonsterFSMState state);
    bool EndContent = false;

    void TakeDamage(const BigInteger& damage) override;
    // Deals the damage of its normal attack.
    virtual void ApplyDamage();
    void ShowDeathFx();
    float HiddenDepth(Vec2 place) const override;

    void PlaySkill(int tid) override;
    void FinishSkill() override;
    int ReservedTid() const;

protected:
    void OnCreate() override;
    void OnHide() override;
    void OnLateUpdate() override;
    void Tick(float seconds) override;
    bool CmpCheckCollider(const Collider& collider) const override;

    // One tick of the state machine for eFSMType::Boss. Big bosses override it.
    virtual void FSMBossLoop(float seconds);
    // Switches to the requested state. Returns whether the state changed.
    bool TakeRequest();
    // Runs a state's entry actions, such as starting its animation.
    void Enter(MonsterFSMState state);

    MonsterFSMState mFSMState = MonsterFSMState::None, mChangeState = MonsterFSMState::Stop;
    float attackTime = 0;  // seconds between two blows
    float mRested = 0;     // seconds since the last blow
    std::unique_ptr<MonsterSkillManager> mSkillMgr;

private:
    void FSMMainLoop(float seconds);
    void Hunt(float seconds);
    void MakeRoom(float seconds);

    Ref<MonsterView> mView;
    std::optional<Ref<HpBar>> mHpBar;
    // Where its death effect is shown. Without this there is none.
    std::optional<Ref<Object>> mDeathTF;

    Shared<const tc_monster> mTcMonster;
    eFSMType mFSMType = eFSMType::Max;
    MonsterInitParam::HitType mHitType{};
    bool mRefrshGauge = false;
    bool IsHit = false;  // has played its hit animation since it was last idle
    float attackRange = 0;
    Lent<Player> mTarget;
};
