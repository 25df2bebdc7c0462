/*
 * Runs a monster from its spawn until it returns to its pool. SetState only notes a request; the
 * next Tick takes it over through TakeRequest, and Enter starts the matching clip. The events of
 * that clip come back through MonsterView, deal the blow and request the next state. In between,
 * Hunt chooses a target on each tick and decides whether to wait, walk or strike. Of several
 * requests between two ticks only the last counts, except that death overrides them all.
 */
#include "game/battle/units/Monster.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/math/Random.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Damage.h"
#include "game/battle/units/MonsterView.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/effects/HpBar.h"
#include "game/battle/units/skills/MonsterSkillManager.h"
#include "game/core/app/AnimatorId.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/StageTables.h"
#include "game/util/UtilBigInteger.h"

using State = MonsterFSMState;

// Constructor and destructor are defined here because the header only declares
// MonsterSkillManager, and the unique_ptr needs the complete type to delete it.
Monster::Monster() = default;
Monster::~Monster() = default;

// ---- Spawning ----

void Monster::OnCreate() {
    WorldUnit::OnCreate();
    for (auto* picture : mView->Host().GetAllBelow<SpriteRenderer>(true)) mSpriteRenderers.push_back(picture);
}

void Monster::Init(Shared<const tc_monster> tc, const MonsterInitParam& param) {
    mTcMonster = tc;
    SetStat(std::make_shared<UnitStat>(UnitStat{.curHp = param.hp,
                                                .maxHp = param.hp,
                                                .viewMaxHp = param.hp,
                                                .attack = param.attack,
                                                .moveSpeed = tc->MOVE_SPEED,
                                                .pierce = param.pierce,
                                                .defence = param.defence,
                                                .invincible = param.invincible,
                                                .boss = tc->BOSS}));
    bodyType = tc->BODY_TYPE;
    SkillUseID = tc->TID;
    mFSMType = param.type;
    mHitType = param.hitType;
    mRefrshGauge = param.refrshGauge;
    IsTarget = param.isTarget;
    EndContent = IsHit = IsAttack = IsSkill = false;

    // Varies the range, so that a crowd of monsters doesn't stand in one line.
    attackRange = tc->ATTACK_RANGE - (tc->BOSS ? 0 : 0.1f * float(Random::Range(0, 6)));
    attackTime = tc->ATTACK_TIME;
    mRested = 0;
    mTarget = {};
    // Both are equal, so the first tick sees no change and Enter doesn't run until another state
    // is requested or one is forced.
    mFSMState = mChangeState = State::Idle;

    minPos = mBattlefield->mapInfo.min;
    maxPos = mBattlefield->mapInfo.max;
    Host().SetWorldPosition(param.pos);
    Host().SetAngles({});
    if (tc->SCALE >= 0.1f) Host().SetScale({tc->SCALE, tc->SCALE, 1});
    SetActive(true);
    if (mHpBar) (*mHpBar)->SetActive(false);
    mView->SetMonster(*this);
    mView->SetAllColliderActive(true);

    // Only big bosses have skills.
    if (mFSMType == eFSMType::Boss) mSkillMgr = std::make_unique<MonsterSkillManager>(*this, tc->SKILL);
}

void Monster::OnHide() {
    WorldUnit::OnHide();
    // Max makes Tick return at once, so a monster waiting in its pool does nothing until Init
    // gives it a type again.
    mFSMType = eFSMType::Max;
    mSkillMgr.reset();
}

int Monster::GetTid() const {
    return mTcMonster ? mTcMonster->TID : 0;
}

bool Monster::CmpCheckCollider(const Collider& collider) const {
    return mView->CmpCheckCollider(collider);
}

// Only bosses are large enough to hide anybody. Their pictures are about as wide and high as this, for each unit of their
// scale.
float Monster::HiddenDepth(Vec2 place) const {
    constexpr float halfWidth = 1.2f, height = 2.2f, heroesHeight = 0.8f;
    Vec2 behind = place - Pos();
    float scale = Host().Scale().x;
    // At scale 2 a place is hidden up to 3.6 above the boss's position. One that is 1 to the side
    // and 2 above gets a depth of 2.4 - 1 = 1.4; from 2.4 to the side on it is 0.
    bool isBehind = mStat->boss && behind.y > 0 && behind.y < height * scale - heroesHeight;
    return isBehind ? std::max(halfWidth * scale - std::abs(behind.x), 0.f) : 0;
}

// ---- Attacks ----

void Monster::TakeDamage(const BigInteger& damage) {
    if (EndContent) return;
    // An invincible monster keeps its hit points, but the battlefield is still told of the damage.
    if (!mStat->invincible) mStat->curHp = std::max(mStat->curHp - damage, BigInteger(0));
    mBattlefield->TakeDamageMonster(*this, damage);

    if (IsDead()) {
        SetState(State::Dying);
        if (mHpBar) (*mHpBar)->SetActive(false);
    } else {
        // A Flash monster carries on with what it does. A Clip monster plays its hit clip unless
        // it is in the middle of a blow, and then not again until Enter(Idle) has cleared IsHit,
        // so rapid hits can't hold it in the clip for ever.
        if (mHitType == MonsterInitParam::HitType::Flash) {
            TakeDmged(0.3f, 0.06f);
        } else if (!IsAttack && !std::exchange(IsHit, true)) {
            SetState(State::TakeDmged);
        }
        if (mHpBar && damage > 0)
            (*mHpBar)->ShowHp(float(UtilBigInteger::BitintegerDivide(mStat->maxHp, mStat->curHp)));
    }
    if (mRefrshGauge) GlobalEvent::RefreshGauge(mStat->curHp, mStat->maxHp, 0, 0, eGaugeType::percent);
}

void Monster::ApplyDamage() {
    if (mTarget) Damage::Apply({GetDamage()}, *this, *mTarget);
}

void Monster::ShowDeathFx() {
    if (mDeathTF) mBattlefield->effects.ShowDeathEffect((*mDeathTF)->WorldPosition());
}

// ---- Skills ----

void Monster::PlaySkill(int tid) {
    if (mSkillMgr) mSkillMgr->AddWorkSkill(tid);
}

void Monster::FinishSkill() {
    IsSkill = false;
    // Forced, so that Idle is entered and its clip replaces the skill's even if the state was
    // already Idle.
    SetState(State::Idle, true);
}

int Monster::ReservedTid() const {
    return mSkillMgr ? mSkillMgr->ReservedTid() : -1;
}

void Monster::OnLateUpdate() {
    // Nothing is cast while the clock stands still.
    if (mSkillMgr && Clock::I().Delta() > 0) mSkillMgr->CheckWorkList();
}

// ---- States ----

void Monster::SetState(State state, bool force) {
    mChangeState = state;
    // Max differs from any state that is requested, so TakeRequest reports a change. It also
    // removes Stop, which FSMMainLoop would otherwise never leave, since it returns before it
    // looks at requests.
    if (force) mFSMState = State::Max;
}

void Monster::Retire(State state) {
    // The first call decides; a later one with another state is ignored.
    if (std::exchange(EndContent, true)) return;
    if (mSkillMgr) mSkillMgr->Dispose();
    // A monster that is already dying is left alone, or it would play its death again and be
    // reported to the battlefield twice.
    if (mFSMState != State::Dying) SetState(state, true);
}

bool Monster::TakeRequest() {
    // The exchange returns the old state. With Idle current and Move requested this gives true
    // once; on the next tick both are Move and it gives false.
    return std::exchange(mFSMState, mChangeState) != mChangeState;
}

void Monster::Tick(float seconds) {
    if (mFSMType == eFSMType::Max || mFSMState == State::Dying) return;
    // Replaces any request that came after the fatal hit, such as the Idle at the end of a clip.
    if (IsDead()) mChangeState = State::Dying;
    if (mSkillMgr) mSkillMgr->CoolDown(seconds);
    mFSMType == eFSMType::Boss ? FSMBossLoop(seconds) : FSMMainLoop(seconds);
}

void Monster::FSMBossLoop(float) {
    if (TakeRequest()) Enter(mFSMState);
}

void Monster::FSMMainLoop(float seconds) {
    if (mFSMState == State::Stop) return mView->StopCurAni();
    if (TakeRequest()) Enter(mFSMState);
    // Such a monster still enters states, so it can show hits and die, but it never looks for a
    // target.
    if (mFSMType == eFSMType::Damage) return;

    // Time spent in Attack doesn't count, so the wait for the next blow begins when the attack
    // state ends. Being hit doesn't delay it.
    if (mFSMState == State::Idle || mFSMState == State::Move || mFSMState == State::TakeDmged) mRested += seconds;
    if (mFSMState == State::Idle || mFSMState == State::Move) Hunt(seconds);
    // An attack that has begun is finished, even if the hero dies meanwhile.
    if (mFSMState == State::Attack && !IsAttack && (!mTarget || mTarget->IsDead())) SetState(State::Idle);
}

void Monster::Hunt(float seconds) {
    mTarget = mBattlefield->MyTeam().GetNearstPlayer(Pos());
    if (!mTarget) return SetState(State::Idle);
    Vec2 way = mTarget->Pos() - Pos();
    if (mFSMType != eFSMType::Tower && !mStat->boss) MakeRoom(seconds);
    // With an attackTime of 2, a monster in range that has rested for 1.2 seconds stands idle, and
    // from 2 seconds on it strikes.
    if (way.Length() <= attackRange) return SetState(mRested >= attackTime ? State::Attack : State::Idle);
    if (mFSMType == eFSMType::Tower) return;
    // The first step waits until Move has been entered, so that the monster doesn't slide along in
    // its idle clip.
    if (mFSMState != State::Move) return SetState(State::Move);
    LookAhead(way);
    MoveTo(Pos() + way.Normalized() * (seconds * mStat->moveSpeed));
}

// Monsters that come from the same side would end up on one spot and hide each other and the heroes. So each steps aside
// from the others, around its target, so that its distance to him stays the same. Only if a hero has come right beside it,
// it steps back.
void Monster::MakeRoom(float seconds) {
    constexpr float speed = 2.5f, closest = 2.7f;
    // `arm` leads from the target to this monster, and `side` is perpendicular to it, so a push
    // along `side` leads around the target.
    const Vec2 pos = Pos(), arm = pos - mTarget->Pos(), side = Vec2{-arm.y, arm.x}.Normalized();
    const float width = Host().Scale().x, distance = arm.Length();
    Vec2 push = mBattlefield->MyTeam().WayOut(pos, closest);
    for (Monster* other : mBattlefield->monsters.GetAllMonsters()) {
        Vec2 apart = pos - other->Pos();
        float room = 0.9f * (width + other->Host().Scale().x);
        if (other == this || other->mFSMState == State::Dying) continue;
        if (apart.x * apart.x + apart.y * apart.y >= room * room) continue;
        // The push grows with the overlap and points to the side on which this monster already is.
        // Two of scale 1 need 1.8 of room; at a distance of 1.2 each is pushed by 0.6.
        push += side * std::copysign(room - apart.Length(), apart.x * side.x + apart.y * side.y);
    }
    if (push == Vec2{}) return;
    Vec2 way = arm + push.Normalized() * std::min(speed * seconds, push.Length() * partOfRoom);
    // A step along `side` would slowly lead outwards, so the length is clamped. At distance 4 it
    // stays exactly 4; at distance 2 it may grow to 2.7 but not shrink.
    MoveTo(mTarget->Pos() + way.Normalized() * std::clamp(way.Length(), distance, std::max(distance, closest)));
}

void Monster::Enter(State state) {
    bool isOutOfReach = state == State::Dying || state == State::Intro || state == State::Win;
    // Without colliders the body can't be touched in these states. After the intro, EndIntroAni
    // switches them on again.
    if (isOutOfReach) mView->SetAllColliderActive(false);
    if (mTarget && (state == State::Attack || state == State::Dying)) LookTarget(mTarget->Pos() - Pos());
    switch (state) {
        case State::Idle:
            IsHit = false;
            return mView->PlayAnimation(AnimatorId::MONSTER_IDLE);
        case State::Move:
            return mView->PlayAnimation(AnimatorId::MONSTER_RUN);
        case State::Attack:
            mRested = 0;
            return mView->PlayAnimation(AnimatorId::MONSTER_ATTACK);
        case State::TakeDmged:
            // Both hit clips are covered by the tag, so one of them doesn't cut off the other.
            return mView->PlayAnimation(Random::Range(0, 2) ? AnimatorId::MONSTER_HIT_1 : AnimatorId::MONSTER_HIT_2,
                                        false, "HIT");
        case State::Dying:
            mView->PlayAnimation(AnimatorId::MONSTER_DEATH, true);
            mBattlefield->DyingMonster(*this);
            return;
        case State::Intro:
            return mView->PlayAnimation(AnimatorId::MONSTER_INTRO, true);
        case State::Win:
            return mView->PlayAnimation(AnimatorId::MONSTER_VICTORY, true);
        case State::Stop:
            // A boss has a clip for standing still; other monsters freeze in their current
            // picture.
            return mFSMType == eFSMType::Boss ? mView->PlayAnimation(AnimatorId::MONSTER_STOP) : mView->StopCurAni();
        default:
            return;
    }
}
