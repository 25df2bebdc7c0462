// A hero or the butler, of the player's own team or of an opponent's. It is always in one state. Everybody else (clips,
// skills, the pad, the stage) only asks for another one, which the unit takes over with its next tick; what belongs to
// entering a state happens only if it changed. This class has what all heroes do; each derives from it for the states
// that his skills lead to.
//
// A unit knows its team, never "the" user, and fights foes: monsters, or in the arena the other team's heroes. What it
// does in each state is in PlayerStates.cpp.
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
    // Asks for a state. With force it counts as entered even if it is the same, and ends a Stop.
    void SetState(PlayerFSMState state, bool force = false);
    PlayerFSMState GetFSMState() const { return mFSMState; }
    // Back to Idle, out of whatever it did.
    void ResetState();
    // Whether it stands, walks or strikes, and nobody has asked for anything else.
    bool IsFree() const;
    bool IsManualMove() const { return mIsManualMove; }
    // Lets the portrait of a hero of the player's own team show this.
    void ShowFace(FaceState state) const;

    // ---- Hit points ----

    // Fills them; in the arena with its bonuses.
    void ResetHp(bool isPvp);
    // While it casts, a hero keeps his last hit point.
    void TakeDamage(const BigInteger& damage) override;
    // Heals the part 1 / heal of the maximum.
    void TakeHeal(float heal);

    // ---- Moving, by one frame's way ----

    void MovePos(Vec2 dir, float accelerate);
    // Rushes towards a point and never past it, also beyond the limits of the map.
    void DashTo(Vec2 goal);
    // Units a second: walking, and in a dash.
    float mMoveSpeed = 1, mDashSpeed = 2;
    // Seconds of a hop: in the air, and in all.
    float mJumpStep = 0.22f, mJumpPlay = 0.6f;

    // ---- Targets ----

    WorldUnit* NearestFoe() const;
    WorldUnit* FarthestFoe() const;
    // Whom its blows and shots are for; chosen anew before each.
    Lent<WorldUnit> target;
    // The target if it still lives, or null.
    WorldUnit* LivingTarget() const;
    // Where it must get to in order to reach a foe.
    Vec2 AimAt(const WorldUnit& foe) const;
    // Takes the nearest foe for its target, and tells whether that is within this range.
    bool IsSkillRange(float range);
    // Takes the farthest foe for its target, if there is any.
    bool FindSkillTarget();

    // ---- Skills ----

    // Null for the butler of the card event, who has none.
    PlayerSkillManager* SkillMgr() const { return mPlayerSkillMgr.get(); }
    void PlaySkill(int tid) override;
    void FinishSkill() override;
    // Ends its casts and their effects. Each skill is ready after a part of its cool time.
    void ResetSkill();
    // Breaks off the cast that it is in, if any; that skill cools down as after a whole one.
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
    // One tick of a state. Heroes add their own states and leave the others to this.
    virtual void Process(PlayerFSMState state, bool isChange);
    void ProcessSkillPlay();
    virtual void PlayerSkillSound(const SkillBase& skill);
    // A clip of running or striking, at this hero's pace.
    void PlayRun(PAniClip clip);
    void PlayAttack(PAniClip clip, float speed = 1);
    // Whether the pad is for this unit just now.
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
    void MakeRoom();
    void RefreshHp();
    int ReservedTid() const;

    float mMoveSpeedAni = 1, mAttackSpeedAni = 1;
    float mAttackRange = 1;
    bool mDashAttack = false;  // goes on closing in while he strikes

    Ref<Team> mTeam;
    Shared<const tc_player> tcPlayer;
    Ref<UnitView> mPlayerView;
    std::unique_ptr<PlayerSkillManager> mPlayerSkillMgr;

    bool mIsManualMove = false;
    bool sendPacket = false;  // the quest that teaches steering has been told
    int attackType = 0;       // which of the three normal attacks comes next
    Vec2 atkDir;
};
