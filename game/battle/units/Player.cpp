/*
 * Builds a hero from his table row and then handles his hit points, movement, targets, skills and
 * clip events. Drags, casts and clip events don't change the current state directly but request
 * one through SetState, and several of them first check the pending request, so that a death or a
 * pause isn't overwritten. Changes of hit points end in RefreshHp, which keeps the bar on the
 * field and the team's display alike. Init must come before anything that needs the team, the view
 * or the skills.
 */
#include "game/battle/units/Player.h"

#include "engine/math/Random.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Damage.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/assets/SoundManager.h"
#include "game/net/QuestCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/util/UtilBigInteger.h"

using enum PlayerFSMState;

Player::Player() = default;
Player::~Player() = default;

// ---- Building ----

std::string Player::FolderOf(ePlayerType type) {
    return fmt::format("01_Contents/World/Player/RES/Bundle/Prefabs/{}/", UnitNameOf(type));
}

void Player::OnCreate() {
    WorldUnit::OnCreate();
    // Each hero listens, opponents included; MovePlayer itself sorts out who may be steered.
    GlobalEvent::MovePlayer.Add(this, &Player::MovePlayer);
}

void Player::Init(Team& team, ePlayerType type, int tid) {
    constexpr int opponentsUseIds = 100000;
    mTeam = &team;
    playerType = type;
    // The same hero can fight on both sides. With tid 12 he is 12 in the player's team and 100012
    // among the opponents, so skill events can tell the two apart.
    SkillUseID = team.MyTeam() ? tid : tid + opponentsUseIds;
    InitCard(tid);
}

void Player::InitCard(int tid) {
    tcPlayer = TableMgr::Get<tc_player>(tid);
    if (!tcPlayer) throw std::runtime_error(fmt::format("tc_player has no row {}", tid));
    // The folder of the view depends on playerType, which Init has to set beforehand.
    Dress(tcPlayer->PATH);
    LearnSkills(tcPlayer->ACTIVE_SKILL_TID);
}

void Player::Dress(const std::string& viewName) {
    auto view = ResourceMgr::I().Load<UnitView>(FolderOf(playerType) + viewName);
    if (!view) throw std::runtime_error(fmt::format("there is no view {}", viewName));
    mPlayerView = view->Host().Clone(&Host()).Get<UnitView>();
    mPlayerView->InitViewData(*this);
    mSpriteRenderers = mPlayerView->BodyPictures();
}

void Player::LearnSkills(const std::vector<int>& tids) {
    mPlayerSkillMgr = std::make_unique<PlayerSkillManager>(*this, tids);
}

void Player::OnDestroyed() {
    mPlayerSkillMgr.reset();
}

bool Player::MyTeam() const {
    return mTeam->MyTeam();
}

bool Player::PvpMode() const {
    return bool(mTeam->opponent);
}

bool Player::IsSelected() const {
    return MyTeam() && mBattlefield->SelectPlayer() == playerType;
}

bool Player::CmpCheckCollider(const Collider& collider) const {
    return mPlayerView && mPlayerView->CmpCheckCollider(collider);
}

// ---- Every frame ----

void Player::Tick(float seconds) {
    // Without a type the hero has no running state machine, but his skills still cool down.
    if (mFSMType != eFSMType::Max) FSMLoop();
    if (mPlayerSkillMgr) mPlayerSkillMgr->CoolDown(seconds);
}

// Runs after the animations, so that their events can't cancel the request to cast.
void Player::OnLateUpdate() {
    if (mPlayerSkillMgr && Clock::I().Delta() > 0) mPlayerSkillMgr->CheckWorkList();
}

void Player::SetState(PlayerFSMState state, bool force) {
    mChangeState = state;
    if (force) mFSMState = Max;
}

static bool IsFreeIn(PlayerFSMState state) {
    return state == Idle || state == Move || state == Attack || state == DashAttack;
}

bool Player::IsFree() const {
    // Both states count: a hero who still stands in Idle but has Dying requested isn't free.
    return IsFreeIn(mFSMState) && IsFreeIn(mChangeState);
}

bool Player::TakesOrders() const {
    // Only the requested state matters here, and unlike in IsFree a hero who is being steered
    // accepts further orders.
    return (IsFreeIn(mChangeState) || mChangeState == ManualMove) && !IsDead() && !IsSkill;
}

void Player::ResetState() {
    SetState(Idle, true);
    IsAttack = IsSkill = mIsManualMove = false;
    ShowFace(FaceState::Idle);
}

void Player::ShowFace(FaceState state) const {
    if (MyTeam() && !IsButler()) GlobalEvent::FaceUIAnimation(playerType, state);
}

// ---- Hit points ----

void Player::ResetHp(bool isPvp) {
    BigInteger full = mStat->maxHp;
    if (isPvp) {
        full = Damage::WithBonus(full, mStat->hpContent[eContentType::PvpStage]);
        // A VALUE of 50 adds half: 1000 hit points become 1500. The correction applies to the
        // amount that already includes the arena bonus.
        if (auto correct = TableMgr::Get<tc_const>("pvp_correct_hp", 0))
            full += UtilBigInteger::BigIntegerMultiplyByFloat(full, float(correct->VALUE) * 0.01f, 1000);
    }
    // viewMaxHp rises along with curHp while maxHp stays, so the bar starts full and healing is
    // capped at the arena's amount.
    mStat->curHp = mStat->viewMaxHp = full;
    RefreshHp();
}

void Player::RefreshHp() {
    float rate = float(UtilBigInteger::BitintegerDivide(mStat->viewMaxHp, mStat->curHp));
    mPlayerView->ShowHp(rate);
    if (MyTeam()) GlobalEvent::RefreshPlayerHpUI(playerType, rate);
}

void Player::TakeDamage(const BigInteger& damage) {
    // A hero can't die during a skill. With 20 hit points left, a hit of 50 leaves him 1 while he
    // casts and 0 otherwise.
    mStat->curHp = std::max(mStat->curHp - damage, BigInteger(IsSkill ? 1 : 0));
    if (damage > 0) TakeDmged(0.8f, 0.3f);
    RefreshHp();
    if (!IsDead()) return;

    if (mPlayerSkillMgr) mPlayerSkillMgr->ResetSkill(false);
    ShowFace(FaceState::Die);
    if (MyTeam()) GlobalEvent::CheckDiePlayer(playerType);
    // Requested last, so that it replaces any state that the calls above may have asked for.
    SetState(Dying);
}

void Player::TakeHeal(float heal) {
    BigInteger amount = UtilBigInteger::BigIntegerDivideByFloat(mStat->viewMaxHp, heal, 1000);
    // The heal is derived from the maximum and capped by it, but the number shown is the uncapped
    // amount: a heal of 20 at 90 of 100 leads to 100 and shows 20.
    mStat->curHp = std::min(mStat->curHp + amount, mStat->viewMaxHp);
    mPlayerView->ShowHeal();
    RefreshHp();
    if (PvpMode()) mTeam->RefreshHpGauge();
    mBattlefield->effects.ShowTeamDamage(amount, Pos(), eDamageType::Heal);
}

// ---- Moving ----

void Player::MovePos(Vec2 dir, float accelerate) {
    LookTarget(dir);
    // Only the direction of `dir` counts, and the step has no end point. Walk and DashTo take a
    // way with an end and shorten the last step, so that they don't overshoot.
    MoveTo(Pos() + dir.Normalized() * (Clock::I().Delta() * mMoveSpeed * accelerate));
}

void Player::Walk(Vec2 way, float accelerate) {
    MoveTo(Pos() + way.Normalized() * std::min(Clock::I().Delta() * mMoveSpeed * accelerate, way.Length()));
}

void Player::DashTo(Vec2 goal) {
    Vec2 way = goal - Pos();
    LookTarget(way);
    float step = std::min(Clock::I().Delta() * mDashSpeed, way.Length());
    // One call makes one frame's step, so it has to be repeated until the goal is reached.
    Host().Get<RigidBody>()->MovePosition(Pos() + way.Normalized() * step);
}

bool Player::IsSteerable() const {
    return IsSelected();
}

void Player::MovePlayer(Vec2 dir, bool isAuto) {
    // Drags of fewer pixels don't move the hero.
    constexpr float slack = 15;
    constexpr int steeringStep = 2;

    bool wasSteered = mChangeState == ManualMove;
    // Cleared first, so each early return below ends the manual move. A drag that passes the
    // checks gets the old value back before its length is tested.
    mIsManualMove = false;
    // The hero listens from his creation on, so an event may come before Init has given him a
    // team.
    if (!mTeam || !IsSteerable() || !TakesOrders()) return;
    if (isAuto) return SetState(Idle);

    auto quest = mTeam->MainQuest();
    if (quest && quest->step < steeringStep) return;
    // If he is already being steered, a drag that shrinks from 40 to 10 pixels keeps him going in
    // the last direction. A drag that begins with 10 doesn't start him.
    mIsManualMove = wasSteered;
    if (dir.Length() < slack) return;
    manualMove = dir;
    mIsManualMove = true;
    SetState(ManualMove);
    // The exchange is evaluated only after the other conditions hold, so sendPacket is set exactly
    // when a report goes out, and further drags don't repeat it.
    if (quest && quest->step == steeringStep && quest->currentValue == 0 && !std::exchange(sendPacket, true)) {
        // If the report fails, the next move sends it again.
        Network::SendClientSideQuestUpdate(eQuestActionType::캐릭터이동하기, 0, 1).Else({this, [this] {
                                                                                             sendPacket = false;
                                                                                         }});
    }
}

// ---- Targets ----

WorldUnit* Player::NearestFoe() const {
    return mTeam->NearestFoe(Pos());
}

WorldUnit* Player::FarthestFoe() const {
    return mTeam->FarthestFoe(Pos());
}

WorldUnit* Player::LivingTarget() const {
    return target && !target->IsDead() ? target.Get() : nullptr;
}

Vec2 Player::AimAt(const WorldUnit& foe) const {
    // A monster is aimed at by the nearest point of its body, so a large one comes into range at
    // its edge. A hero is aimed at by his position.
    return foe.GetTeam() ? foe.Pos() : foe.GetNearHitPos(Pos());
}

bool Player::IsSkillRange(float range) {
    // The target is replaced even if the answer is no, and a foe at exactly `range` is still too
    // far away.
    target = NearestFoe();
    return target && (AimAt(*target) - Pos()).Length() < range;
}

bool Player::FindSkillTarget() {
    target = FarthestFoe();
    return bool(target);
}

// ---- Skills ----

void Player::PlaySkill(int tid) {
    if (mPlayerSkillMgr) mPlayerSkillMgr->AddWorkSkill(tid);
}

void Player::FinishSkill() {
    // Cleared before any other request, because TakesOrders refuses orders and TakeDamage prevents
    // death as long as it is set.
    IsSkill = false;
    if (!IsDead()) ShowFace(FaceState::Idle);
    // If the stage has paused the team during the skill, the hero stays paused.
    if (mChangeState != Pause) SetState(Idle);
}

void Player::ResetSkill() {
    if (mPlayerSkillMgr) mPlayerSkillMgr->ResetSkill(true);
    IsSkill = false;
}

void Player::BreakCast() {
    // Only a skill that is being cast is broken off; one that merely waits in the list isn't
    // touched here.
    SkillBase* skill = IsSkill && mPlayerSkillMgr ? mPlayerSkillMgr->ReserveSkill() : nullptr;
    IsSkill = false;
    if (!skill) return;
    if (!IsDead()) ShowFace(FaceState::Idle);
    skill->ResetSkill();
    // The interrupted skill pays its full cooldown, as if it had been cast.
    skill->StartSkillCoolTime(skill->Row().COOLTIME);
    // Changes the clip at once, since events of the skill's clip could still change the state.
    mPlayerView->PlayAni(PAniClip::Idle);
}

int Player::ReservedTid() const {
    return mPlayerSkillMgr ? mPlayerSkillMgr->ReservedTid() : -1;
}

void Player::PlayerSkillSound(const SkillBase& skill) {
    constexpr int voices = 50000;
    auto& sound = SoundManager::I();
    sound.PlaySFXOneShot(skill.TID());
    // The steered hero draws from RANDOM_SOUND voices, the others from SOUND. For playerType 3 and
    // choice 2 the voice is 50000 + 3000 + 2 = 53002.
    int choice = Random::Range(0, IsSelected() ? skill.Row().RANDOM_SOUND : skill.Row().SOUND);
    sound.PlayVOICESKILLOneShot(voices + int(playerType) * 1000 + choice);
}

// ---- Animation events ----

void Player::StartNormalAtk() {
    // A late event of the attack clip doesn't mark an attack once a skill has begun or the hero is
    // dead.
    IsAttack = !IsSkill && !IsDead();
}

void Player::MeleeNormalAtk() {
    // The copy keeps the hit and its buff on the same foe, even if `target` changes in between.
    // The sound is played without a foe as well.
    if (Lent<WorldUnit> taker = target) {
        Damage::Apply({GetDamage()}, *this, *taker);
        if (OnHitBuffID) GlobalEvent::OnHitBuffEffect(OnHitBuffID, this, taker->Scatter(taker->Pos()));
    }
    PlayNormalAtkSound();
}

void Player::PlayNormalAtkSound() const {
    // The sounds must be numbered in the order of ePlayerType, counting from zoffle.
    SoundManager::I().PlaySFXOneShot(int(SOUND::zoffle_normal) + int(playerType) - int(ePlayerType::zoffle));
}

void Player::EndNormalAtk() {
    IsAttack = false;
    // Another state may have been requested during the attack. It must not be replaced.
    if (mChangeState == Attack || mChangeState == DashAttack) SetState(Idle);
}

void Player::StartSkillAni() {
    ShowFace(FaceState::Skill);
}

void Player::ImpactSkill(Object& tf) {
    // The two ids tell listeners which skill of which hero is meant. ReservedTid is read at the
    // moment of the event, so the skill must still be reserved then; without a skill manager it is
    // -1.
    GlobalEvent::ImpactSkill(&tf, ReservedTid(), SkillUseID);
}

void Player::ImpactSkill2(Object& tf) {
    GlobalEvent::ImpactSkill2(&tf, ReservedTid(), SkillUseID);
}

void Player::TransformSkill(int index) {
    GlobalEvent::TransformSkill(ReservedTid(), SkillUseID, index);
}

void Player::EndSkillAni() {
    // Only announces the end of the clip. The state and IsSkill stay as they are until FinishSkill
    // is called.
    GlobalEvent::EndSkill(ReservedTid(), SkillUseID);
}
