// A hero or the butler, of the player's own team or of an opponent's. It is a state machine. Clips, skills, the pad and
// the stage only request a state, which the unit enters on its next tick; the entry actions run only if the state
// changed. This class has what all heroes do; each derives from it for the states that his skills lead to.
//
// A unit knows its team, never the signed-in user, and fights foes: monsters, or in the arena the other team's heroes.
// What it does in each state is in PlayerStates.cpp.
#pragma once

#include "game/battle/units/PlayerState.h"
#include "game/battle/units/WorldUnit.h"

class PlayerSkillManager;
class SkillBase;
class UnitView;
struct tc_player;

class Player : public WorldUnit {
    COMPONENT(Player, mMoveSpeed, mMoveSpeedAni, mDashSpeed, mAttackSpeedAni, mAttackRange, mDashAttack, mJumpStep,
              mJumpPlay)

public:
    Player();
    ~Player() override;

    // The folder of a unit's template and of its views.
    static std::string FolderOf(ePlayerType type);
    // Builds the view and the skills of this card. The unit then stands until a state is forced on it. Throws when the
    // card has no row or no view.
    void Init(Team& team, ePlayerType type, int tid);

    ePlayerType playerType{};
    bool IsButler() const { return playerType == ePlayerType::ruzaz; }
    Team* GetTeam() const override { return mTeam.Get(); }
    bool MyTeam() const;
    bool PvpMode() const;
    // Whether this is the hero whom the player steers and the camera follows.
    bool IsSelected() const;
    // Null for the butler.
    const Shared<const tc_player>& TcPlayer() const { return tcPlayer; }
    UnitView& PlayerView() const { return *mPlayerView; }

    // ---- States ----

    void SetFSM(eFSMType type) { mFSMType = type; }
    // Requests a state. With `force` the state is entered anew even if it is the current one, and a Stop is ended.
    void SetState(PlayerFSMState state, bool force = false);
    PlayerFSMState GetFSMState() const { return mFSMState; }
    // Returns to Idle from any state.
    void ResetState();
    // Whether it is idle, walking or attacking, with no other state requested.
    bool IsFree() const;
    // Whether the player may steer it or have it cast. A state that something else has requested, such as a pause or a
    // stun, comes first, even before the unit has entered it.
    bool TakesOrders() const;
    bool IsManualMove() const { return mIsManualMove; }
    // Sets the expression of the hero's portrait. Only for heroes of the player's own team.
    void ShowFace(FaceState state) const;

    // ---- Hit points ----

    // Restores full hit points, with the arena's bonuses if `isPvp`.
    void ResetHp(bool isPvp);
    // A hero can't drop below one hit point while he is casting.
    void TakeDamage(const BigInteger& damage) override;
    // Restores 1 / `heal` of the maximum hit points.
    void TakeHeal(float heal);

    // ---- Moving, by one frame's way ----

    void MovePos(Vec2 dir, float accelerate);
    // Goes along `way`, but never past its end, and keeps looking where he looks.
    void Walk(Vec2 way, float accelerate);
    // Rushes towards a point and never past it, also beyond the limits of the map.
    void DashTo(Vec2 goal);
    // Units a second: walking, and in a dash.
    float mMoveSpeed = 1, mDashSpeed = 2;
    // Seconds of a hop: in the air, and in all.
    float mJumpStep = 0.22f, mJumpPlay = 0.6f;

    // ---- Targets ----

    WorldUnit* NearestFoe() const;
    WorldUnit* FarthestFoe() const;
    // The target of its attacks, chosen anew before each one.
    Lent<WorldUnit> target;
    // The target if it still lives, or null.
    WorldUnit* LivingTarget() const;
    // The point to move to in order to attack `foe`.
    Vec2 AimAt(const WorldUnit& foe) const;
    // Targets the nearest enemy and returns whether it is within `range`.
    bool IsSkillRange(float range);
    // Takes the farthest foe for its target, if there is any.
    bool FindSkillTarget();

    // ---- Skills ----

    // Null for the butler of the card event, who has none.
    PlayerSkillManager* SkillMgr() const { return mPlayerSkillMgr.get(); }
    void PlaySkill(int tid) override;
    void FinishSkill() override;
    // Cancels its casts and their effects. Each skill restarts with a fraction of its cooldown.
    void ResetSkill();
    // Cancels the current cast, if any. That skill gets its full cooldown.
    void BreakCast();
    // The skill that adds an effect to its normal attacks just now, or 0.
    int OnHitBuffID = 0;
    bool IsJumpReady = false;

    // ---- What its clips tell ----

    void StartNormalAtk();
    void MeleeNormalAtk();
    void PlayNormalAtkSound() const;
    void EndNormalAtk();
    void StartSkillAni();
    void ImpactSkill(Object& tf);
    void ImpactSkill2(Object& tf);
    void TransformSkill(int index);
    void EndSkillAni();
    virtual void StartTransform() { SetState(PlayerFSMState::Transform_Idle); }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;
    void Tick(float seconds) override;
    bool CmpCheckCollider(const Collider& collider) const override;

    // Reads the card's row and calls Dress.
    virtual void InitCard(int tid);
    void Dress(const std::string& viewName);
    void LearnSkills(const std::vector<int>& tids);

    // One tick of the state machine.
    virtual void FSMLoop();
    // One tick of a state. Heroes override it for their own states and call this for the rest.
    virtual void Process(PlayerFSMState state, bool isChange);
    void ProcessSkillPlay();
    virtual void PlayerSkillSound(const SkillBase& skill);
    // Plays a running or attacking clip at this hero's speed.
    void PlayRun(PAniClip clip);
    void PlayAttack(PAniClip clip, float speed = 1);
    // Whether the virtual joystick controls this unit now.
    virtual bool IsSteerable() const;

    eFSMType mFSMType = eFSMType::Basic;
    PlayerFSMState mFSMState = PlayerFSMState::Max, mChangeState = PlayerFSMState::Stop;
    Vec2 manualMove;

private:
    void MovePlayer(Vec2 dir, bool isAuto);
    void ProcessIdle(bool isChange);
    void ProcessMove(bool isChange);
    void ProcessManualMove(bool isChange);
    bool AttackIfInRange();
    void StartNextAttack();
    Vec2 WayAside() const;
    void RefreshHp();
    int ReservedTid() const;

    float mMoveSpeedAni = 1, mAttackSpeedAni = 1;
    float mAttackRange = 1;
    bool mDashAttack = false;  // keeps moving towards the target while attacking

    Ref<Team> mTeam;
    Shared<const tc_player> tcPlayer;
    Ref<UnitView> mPlayerView;
    std::unique_ptr<PlayerSkillManager> mPlayerSkillMgr;

    bool mIsManualMove = false;
    bool sendPacket = false;  // progress on the steering tutorial quest has been reported
    int attackType = 0;       // which of the three normal attacks comes next
    Vec2 atkDir;
    Vec2 mWay;                      // to a good place to strike from
    float mSecondsWithoutRoom = 0;  // spent in reach of a target
};
