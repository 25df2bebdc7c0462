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
            return;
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

// Attacks the target, if it is in reach and the hero stands well. Otherwise this chooses the way that he has to go.
bool Player::AttackIfInRange() {
    // Between two foes, each step can make the other one the nearest, and he would look for room forever.
    constexpr float patience = 4;

    Vec2 way = AimAt(*target) - Pos(), aside = WayAside();
    atkDir = way.Normalized();
    bool isInReach = way.Length() <= mAttackRange;
    if (aside == Vec2{}) mSecondsWithoutRoom = 0;
    if (isInReach) mSecondsWithoutRoom += Clock::I().Delta();
    if (!isInReach || (aside != Vec2{} && mSecondsWithoutRoom < patience)) {
        mWay = isInReach ? aside : aside.Normalized() + atkDir;
        return false;
    }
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
    float pace = PvpMode() ? std::min(mStat->moveSpeed, 200.f) * 0.01f : Damped(mStat->moveSpeed, 200);
    LookAhead(atkDir);
    Walk(mWay, pace);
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

// The direction in which the heroes who are too near push this one: apart, and also along `side`, so that nobody ends up
// right behind another. The fallen need room too; nobody should stand on them.
static Vec2 CrowdAround(const Player& hero, Vec2 side) {
    constexpr float elbowRoom = 4.2f;
    std::vector<Player*> others = hero.GetTeam()->Heroes();
    if (Team* foes = hero.GetTeam()->opponent.Get())
        std::ranges::copy_if(foes->Heroes(), std::back_inserter(others), &WorldUnit::IsDead);
    Vec2 push;
    for (const Player* other : others) {
        Vec2 apart = hero.Pos() - other->Pos();
        float lacking = elbowRoom - apart.Length(), ahead = apart.x * side.x + apart.y * side.y;
        if (other == &hero || lacking <= 0) continue;
        bool isAhead = ahead != 0 ? ahead > 0 : hero.playerType > other->playerType;
        push += (apart.Normalized() + (isAhead ? side : -side)).Normalized() * lacking;
    }
    return push;
}

// Heroes with the same target would end up on the same spot and hide each other, and a large foe hides who is behind it.
// So a hero also walks around his target, away from the others and out from behind it, until he has room. Once he strikes,
// he stands. The result is zero where he has room, and where the map or his reach leaves him no better place.
Vec2 Player::WayAside() const {
    // The crowding that he accepts. Without it, he would walk to and fro between two others.
    constexpr float slack = 0.4f;
    // It is worse to be hidden than to stand in a crowd.
    float outwards = 3 * target->HiddenDepth(Pos());
    Vec2 aim = AimAt(*target), arm = Pos() - aim, side = Vec2{-arm.y, arm.x}.Normalized();
    Vec2 urge = CrowdAround(*this, side) + Vec2{Pos().x < target->Pos().x ? -outwards : outwards, 0};
    if (urge.Length() <= slack) return {};

    // He neither leaves his reach nor comes nearer to the foe.
    float distance = arm.Length(), reach = std::max(distance, mAttackRange);
    arm += urge.Normalized() * slack;
    Vec2 goal = Within(aim + arm.Normalized() * std::clamp(arm.Length(), distance, reach)), way = goal - Pos();
    bool isBetter = way.Length() > slack / 2 && (goal - aim).Length() < reach + 0.01f;
    return isBetter ? way.Normalized() * (urge.Length() * partOfRoom) : Vec2{};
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
