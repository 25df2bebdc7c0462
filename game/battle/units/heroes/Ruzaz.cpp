/*
 * Runs the butler as a state machine. FSMLoop adopts the requested state, Process calls Enter on a
 * change and then does the ongoing work, and the helpers ask for the next state through SetState.
 * In Idle he makes room for heroes and checks his distance to Quillo, and in Move he walks until
 * he is beside him. mWaited times both the stun and the pauses between checks.
 */
#include "game/battle/units/heroes/Ruzaz.h"

#include "engine/math/Random.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"

using State = PlayerFSMState;

void Ruzaz::InitCard(int tid) {
    constexpr const char* firstView = "Ruzaz_Zedada";
    tcRuzaz = TableMgr::Get<tc_ruzaz>(tid);
    // Noted before the fallback to row 1, so an unknown tid gets the first view even if row 1
    // names its own.
    bool hasOwnView = tcRuzaz && !tcRuzaz->PATH.empty();
    if (!tcRuzaz) tcRuzaz = TableMgr::Get<tc_ruzaz>(1);
    if (!tcRuzaz) throw std::runtime_error(fmt::format("tc_ruzaz has no row {}", tid));
    mMoveSpeed = tcRuzaz->MOVE_SPEED;
    Dress(hasOwnView ? tcRuzaz->PATH : firstView);
    if (mBattlefield->CurContent() != eContentType::EventZedadaCardStage) LearnSkills(tcRuzaz->SKILL);
}

void Ruzaz::Getting() {
    ResetSkill();
    SetState(State::Getting);
}

void Ruzaz::PlayerSkillSound(const SkillBase& skill) {
    // Skills that aren't immediate are passed over here; Enter voices the reserved skill as the
    // firecracker state begins.
    if (skill.Row().IMMEDIATELY_SKILL > 0) PlayVoice(skill);
}

void Ruzaz::PlayVoice(const SkillBase& skill) const {
    auto& sound = SoundManager::I();
    sound.PlaySFXOneShot(skill.TID());
    int choice = Random::Range(0, skill.Row().RANDOM_SOUND);
    // Each card has a block of ten voices: TID 2 with choice 1 plays the base plus 21.
    sound.PlayVOICEJIPSASKILLOneShot(int(SOUND::skill_ruzaz_voice) + tcRuzaz->TID * 10 + choice);
}

// ---- States ----

void Ruzaz::FSMLoop() {
    // Gathering passes through Process once, on the loop that adopts it. After that the loop
    // stands still, and a mere request in mChangeState no longer gets him out.
    if (mFSMState == State::Stop || mFSMState == State::Getting) return;
    // exchange returns the old state, so a request for the current state is no change, and mWaited
    // runs on.
    bool isChange = std::exchange(mFSMState, mChangeState) != mChangeState;
    Process(mFSMState, isChange);
}

void Ruzaz::Process(State state, bool isChange) {
    constexpr float stunSeconds = 1, steeredPace = 4;
    if (isChange) Enter(state);
    mWaited += Clock::I().Delta();
    if (state == State::Idle) {
        MakeRoom();
        LookForQuillo();
    }
    if (state == State::Move) FollowQuillo();
    if (state == State::ManualMove) MovePos(manualMove, steeredPace);
    if (state == State::Sturn && mWaited >= stunSeconds) SetState(State::Idle);
}

void Ruzaz::Enter(State state) {
    UnitView& view = PlayerView();
    mWaited = 0;
    // Runs on every change, so entering any other state switches the effect off.
    view.ShowFxGetting(state == State::Getting);
    switch (state) {
        case State::Pause:
        case State::Idle:
            return view.PlayAni(PAniClip::Idle);
        case State::Move:
        case State::ManualMove:
            return view.PlayAni(PAniClip::Run);
        case State::SkillPlay:
            return ProcessSkillPlay();
        case State::Ruzaz_Firecracker:
            if (auto* skill = SkillMgr()->ReserveSkill()) PlayVoice(*skill);
            return view.PlayAni(PAniClip::Firecracker);
        case State::Dying:
        case State::Sturn:
            return view.PlayAni(PAniClip::Failed);
        case State::Getting:
            return view.PlayAni(PAniClip::Getting);
        default:
            return;
    }
}

// Beside Quillo: to his right, or to his left if a large monster would hide the butler there.
std::optional<Vec2> Ruzaz::FollowSpot() const {
    Player* quillo = GetTeam()->Get(ePlayerType::quillo);
    if (!quillo) return {};
    WorldUnit* foe = quillo->LivingTarget();
    Vec2 right = Within(quillo->Pos() + Vec2{4, 0}), left = Within(quillo->Pos() - Vec2{4, 0});
    return foe && foe->HiddenDepth(right) > 0 ? left : right;
}

constexpr float leash = 2;

// Checked every two seconds. In the arena, it is checked all the time after the first two seconds.
void Ruzaz::LookForQuillo() {
    constexpr float patience = 2;
    if (mWaited <= patience) return;
    auto spot = FollowSpot();
    if (spot && (*spot - Pos()).Length() > leash) SetState(State::Move);
    if (mFSMType != eFSMType::Pvp) mWaited = 0;
}

// Steps away from heroes whom he would hide, but not so far that he would have to walk back.
void Ruzaz::MakeRoom() {
    constexpr float elbowRoom = 2.8f, speed = 4;
    auto spot = FollowSpot();
    if (!spot) return;
    Vec2 way = GetTeam()->WayOut(Pos(), elbowRoom);
    float step = std::min(speed * Clock::I().Delta(), way.Length() * partOfRoom);
    Vec2 goal = Pos() + way.Normalized() * step;
    if ((*spot - goal).Length() < leash) MoveTo(goal);
}

void Ruzaz::FollowQuillo() {
    constexpr float arrived = 0.21f;
    // Without Quillo the way is zero, and he goes idle. Walking starts beyond 2 units but ends
    // within 0.21, so he doesn't flicker between the two states.
    Vec2 way = FollowSpot().value_or(Pos()) - Pos();
    if (way.Length() < arrived) return SetState(State::Idle);
    LookAhead(way);
    Walk(way, 1);
}
