// A foe of the heroes. A kind of monster is a template and a row of tc_monster, and needs no code: it walks to the
// nearest hero and strikes whenever its time has come. Like a hero it is in one state and is asked for others. Monsters
// come from pools and go back when they are hidden, so everything of one life is set in Init.
#pragma once

#include "game/battle/units/MonsterView.h"
#include "game/battle/units/WorldUnit.h"
#include "game/battle/units/effects/HpBar.h"

class MonsterSkillManager;
class Player;
struct tc_monster;

// Max marks that the next state counts as entered even if it is the same again.
ENUM(MonsterFSMState, None, Stop, Pause, Idle, Attack, Move, Dying, TakeDmged, Intro, Win, SkillPlay, Max)

// What a stage says of a monster that it lets come.
struct MonsterInitParam {
    enum class HitType { Flash, Clip };

    int tid = 0;
    Vec2 pos;
    BigInteger hp, attack;
    // What heroes need against it.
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

    // Shows it on the field.
    void Init(Shared<const tc_monster> tc, const MonsterInitParam& param);
    int GetTid() const;
    MonsterView& View() const { return *mView; }

    // Asks for a state. With force it counts as entered even if it is the same, and ends a Stop.
    void SetState(MonsterFSMState state, bool force = false);
    MonsterFSMState GetMobFSMState() const { return mFSMState; }
    // Its part in the run is over: it takes no more damage, casts nothing, and shows this state, Dying or Win.
    void Retire(MonsterFSMState state);
    bool EndContent = false;

    void TakeDamage(const BigInteger& damage) override;
    // Its blow lands.
    virtual void ApplyDamage();
    void ShowDeathFx();

    void PlaySkill(int tid) override;
    void FinishSkill() override;
    int ReservedTid() const;

protected:
    void OnCreate() override;
    void OnHide() override;
    void OnLateUpdate() override;
    void Tick(float seconds) override;
    bool CmpCheckCollider(const Collider& collider) const override;

    // One tick of a big boss; they replace it.
    virtual void FSMBossLoop(float seconds);
    // Takes over the state that was asked for, and tells whether that is a change.
    bool TakeRequest();
    // What entering a state looks like.
    void Enter(MonsterFSMState state);

    MonsterFSMState mFSMState = MonsterFSMState::None, mChangeState = MonsterFSMState::Stop;
    float attackTime = 0;  // seconds between two blows
    float mRested = 0;     // of which so many have passed
    std::unique_ptr<MonsterSkillManager> mSkillMgr;

private:
    void FSMMainLoop(float seconds);
    void Hunt(float seconds);

    Ref<MonsterView> mView;
    std::optional<Ref<HpBar>> mHpBar;
    // Where it bursts when it dies; without that it leaves nothing.
    std::optional<Ref<Object>> mDeathTF;

    Shared<const tc_monster> mTcMonster;
    eFSMType mFSMType = eFSMType::Max;
    MonsterInitParam::HitType mHitType{};
    bool mRefrshGauge = false;
    bool IsHit = false;  // has shown a hit since it was last idle
    float attackRange = 0;
    Lent<Player> mTarget;
};
