// The behaviour that all heroes share, for each state.
#include "engine/animate/Animator.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/Team.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/core/app/AnimatorId.h"

using enum PlayerFSMState;

namespace {

// In these states a hero only plays a clip. The rest is done by the events of the clip or by the skill.
constexpr std::pair<PlayerFSMState, PAniClip> clipStates[] = {
    {Dorvik_PicketAttack, PAniClip::PicketAttack},
    {Dorvik_TripleKickAttack, PAniClip::TripleKickAttack},
    {Pelmora_RapEnd, PAniClip::RapEnd},
    {Transform_End, PAniClip::TransformEnd},
    {Jump_Begin, PAniClip::JumpBegin},
    {Jump_End, PAniClip::JumpEnd},
    {Jump_Idle, PAniClip::TransformIdle},
    {Jump_Return, PAniClip::JumpReturn},
    {Jump, PAniClip::Jump},
    {Dying, PAniClip::Dying},
    {Dead, PAniClip::Dead},
};

// Converts a speed stat to a factor. Only a third of the part above 100 percent counts.
float Damped(float percent, float limit) {
    return std::min(100 + (percent - 100) * 0.333f, limit) * 0.01f;
}

}  // namespace

void Player::FSMLoop() {
    // Heroes do nothing in the card event, where only the butler acts.
    if (mFSMType == eFSMType::EventRuzaz || mFSMState == Stop) return;
    if (IsDead() && mChangeState != Dead) mChangeState = Dying;
    bool isChange = std::exchange(mFSMState, mChangeState) != mChangeState;
    if (mFSMState != ManualMove) mIsManualMove = false;
    Process(mFSMState, isChange);
}

void Player::Process(PlayerFSMState state, bool isChange) {
    switch (state) {
        case Idle:
            return ProcessIdle(isChange);
        case Move:
            return ProcessMove(isChange);
        case ManualMove:
            return ProcessManualMove(isChange);
        case DashAttack:
            MovePos(atkDir, 1);
            [[fallthrough]];
        case Attack:
            if (isChange) StartNextAttack();
            return MakeRoom();
        case SkillPlay:
            if (isChange) ProcessSkillPlay();
            return;
        case Pause:
            if (!isChange) return;
            mPlayerView->StopAttackParticle();
            return mPlayerView->PlayAni(PAniClip::Idle);
        default:
            if (!isChange) return;
            auto* shown = std::ranges::find(clipStates, state, &std::pair<PlayerFSMState, PAniClip>::first);
            if (shown != std::end(clipStates)) mPlayerView->PlayAni(shown->second);
    }
}

// Turns to the target, and attacks if it is near enough.
bool Player::AttackIfInRange() {
    Vec2 way = AimAt(*target) - Pos();
    atkDir = way.Normalized();
    if (way.Length() > mAttackRange) return false;
    SetState(mDashAttack ? DashAttack : Attack);
    return true;
}

void Player::ProcessIdle(bool isChange) {
    target = NearestFoe();
    if (target && !AttackIfInRange()) SetState(Move);
    // Between attacks on monsters, a hero doesn't return to the idle clip.
    if (!isChange || (target && !PvpMode())) return;
    mPlayerView->StopAttackParticle();
    mPlayerView->PlayAni(PAniClip::Idle);
}

void Player::ProcessMove(bool isChange) {
    target = NearestFoe();
    if (!target) return SetState(Idle);
    if (AttackIfInRange()) return;
    MovePos(atkDir, PvpMode() ? std::min(mStat->moveSpeed, 200.f) * 0.01f : Damped(mStat->moveSpeed, 200));
    MakeRoom();
    if (!isChange) return;
    mPlayerView->StopAttackParticle();
    PlayRun(PAniClip::Run);
}

void Player::ProcessManualMove(bool isChange) {
    if (!IsSteerable()) return SetState(Idle);
    MovePos(manualMove, Damped(mStat->moveSpeed, 200));
    if (isChange) PlayRun(PAniClip::Run);
}

void Player::StartNextAttack() {
    constexpr PAniClip attacks[] = {PAniClip::Attack, PAniClip::Attack_2, PAniClip::Attack_3};
    PlayAttack(attacks[attackType], Damped(mStat->attackSpeed, 300));
    LookTarget(atkDir);
    attackType = (attackType + 1) % int(std::size(attacks));
}

// Heroes with the same target would end up on the same spot and hide each other. So a hero who walks or attacks moves
// away from others who are too near. During an attack he also leaves the area directly above or below the target. He
// moves around the target, so that his distance to it stays the same. He only steps back from a target that has
// appeared right beside him.
void Player::MakeRoom() {
    constexpr float speed = 5, closest = 3.2f;
    // In the arena twice as many stand together.
    const float elbowRoom = PvpMode() ? 4.2f : 3.4f;
    WorldUnit* foe = LivingTarget();
    if (!foe || IsButler()) return;
    Vec2 aim = AimAt(*foe), arm = Pos() - aim, side = Vec2{-arm.y, arm.x}.Normalized();
    float urge = 0;
    bool isCrowded = false;
    for (Player* other : mTeam->Heroes()) {
        Vec2 apart = Pos() - other->Pos();
        if (other == this || other->IsDead() || apart.Length() >= elbowRoom) continue;
        isCrowded = true;
        float ahead = apart.x * side.x + apart.y * side.y;
        urge += (ahead != 0 ? ahead > 0 : playerType > other->playerType) ? 1 : -1;
    }
    bool coversFoe = mFSMState != Move && std::abs(arm.y) > std::abs(arm.x);
    if (!isCrowded && coversFoe) urge = arm.x * side.x >= 0 ? 1 : -1;
    bool isTooClose = mFSMState != Move && arm.Length() < closest;
    if (urge == 0 && !isTooClose) return;
    float way = speed * Clock::I().Delta(), distance = arm.Length();
    if (isTooClose) distance = std::min(distance + way, closest);
    Vec2 step = urge == 0 ? Vec2{} : side * std::copysign(way, urge);
    MoveTo(aim + (arm + step).Normalized() * distance);
}

void Player::ProcessSkillPlay() {
    SkillBase* skill = mPlayerSkillMgr ? mPlayerSkillMgr->ReserveSkill() : nullptr;
    if (!skill) return SetState(Idle);
    if (target) LookTarget(target->Pos() - Pos());
    mPlayerView->PlaySkillAni(skill->AniHash());
    PlayerSkillSound(*skill);
    skill->ProcessSkill();
}

void Player::PlayRun(PAniClip clip) {
    mPlayerView->PlayAni(clip);
    mPlayerView->GetAnimator().SetFloat(AnimatorId::PARAM_MOVE_SPEED, mMoveSpeedAni);
}

void Player::PlayAttack(PAniClip clip, float speed) {
    mPlayerView->PlayAni(clip);
    mPlayerView->GetAnimator().SetFloat(AnimatorId::PARAM_NORMAL_ATK_SPEED, mAttackSpeedAni * speed);
}
