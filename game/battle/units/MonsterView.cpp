/*
 * Plays the clips that the monster's states ask for and turns the events in those clips into calls
 * on the monster. A blow is marked as begun, dealt and ended this way, and the end of a clip
 * requests the next state. Skill events go out as global events with the ids of the skill and its
 * user. SetMonster must have run before a clip with such events plays.
 */
#include "game/battle/units/MonsterView.h"

#include "engine/animate/Animator.h"
#include "engine/physics/Collider.h"
#include "game/battle/units/Monster.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/SoundManager.h"

void MonsterView::SetMonster(Monster& monster) {
    mMonster = &monster;
    // The pooled animator may still be frozen from its last use.
    mAnimator->speed = 1;
}

void MonsterView::PlayAnimation(int32_t hash, bool force, std::string_view tag) {
    // Comes before the early returns, so that a frozen clip runs on even if the same clip is
    // requested.
    mAnimator->speed = 1;
    if (!force && mAnimator->State() == hash) return;
    if (!tag.empty() && mAnimator->StateTag() == tag) return;
    mAnimator->Play(hash);
}

void MonsterView::StopCurAni() {
    mAnimator->speed = 0;
}

void MonsterView::SetAllColliderActive(bool active) {
    for (auto& collider : mColliders) collider->SetEnabled(active);
}

bool MonsterView::CmpCheckCollider(const Collider& collider) const {
    return std::ranges::any_of(mColliders, [&](auto& own) { return own.Get() == &collider; });
}

// ---- Events of the clips ----

void MonsterView::StartNormalAtkAni() {
    // From here on the attack isn't broken off when the target dies, and a hit doesn't interrupt
    // it.
    mMonster->IsAttack = true;
}

void MonsterView::MeleeNormalAtk() {
    mMonster->ApplyDamage();
}

void MonsterView::EndNormalAtkAni() {
    mMonster->IsAttack = false;
    // A retired monster keeps its Dying or Win, which Idle would replace.
    if (!mMonster->EndContent) mMonster->SetState(MonsterFSMState::Idle);
}

void MonsterView::EndTakeDmg() {
    if (!mMonster->EndContent) mMonster->SetState(MonsterFSMState::Idle, true);
}

void MonsterView::ShowDeathFx() {
    mMonster->ShowDeathFx();
}

void MonsterView::EndDeadAni() {
    // Hiding sends the monster back to its pool, and each Lent to it turns empty.
    mMonster->SetActive(false);
}

void MonsterView::IntroSound() {
    constexpr int introVoices = 3000000;
    // The monster with tid 1234 has the voice 3001234.
    SoundManager::I().PlayMONSTERVOICEOneShot(introVoices + mMonster->GetTid());
}

void MonsterView::EndIntroAni() {
    SetAllColliderActive(true);
    mMonster->SetState(MonsterFSMState::Idle);
}

void MonsterView::ImpactSkill() {
    // Without a skill manager the reserved tid is -1.
    GlobalEvent::ImpactSkill(nullptr, mMonster->ReservedTid(), mMonster->SkillUseID);
}

void MonsterView::ImpactSkill2() {
    GlobalEvent::ImpactSkill2(nullptr, mMonster->ReservedTid(), mMonster->SkillUseID);
}

void MonsterView::EndSkillAni() {
    GlobalEvent::EndSkill(mMonster->ReservedTid(), mMonster->SkillUseID);
}

void MonsterView::ShakeCam(const std::string& param) {
    GlobalFunces::CamShake(param);
}
