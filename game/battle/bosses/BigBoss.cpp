/*
 * Drives a big boss through his states. Each pass of the loop first advances the attack timer,
 * which may request an attack, and then takes up a waiting request, unless the boss is in Stop,
 * SkillPlay or Win. The entrance is a coroutine outside that loop: it requests Intro, in which the
 * timer stands still, and moves the boss itself.
 */
#include "game/battle/bosses/BigBoss.h"

#include "engine/math/Random.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Damage.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/skills/MonsterSkillManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"

using State = MonsterFSMState;

void BigBoss::FSMBossLoop(float seconds) {
    if (mFSMState != State::Intro && !EndContent) KeepRhythm(seconds);
    // These states end only when SetState is forced. Even a dying boss finishes his skill first.
    if (mFSMState == State::Stop || mFSMState == State::SkillPlay || mFSMState == State::Win) return;
    // Taking a request changes mFSMState, so the lines below test it anew.
    if (!TakeRequest()) return;
    if (mFSMState == State::Attack) return StartAttack();
    if (mFSMState == State::SkillPlay) return StartSkill();
    if (mFSMState == State::Stop) return View().StopCurAni();
    Enter(mFSMState);
}

// If an attack is due while the boss is busy, it is skipped.
void BigBoss::KeepRhythm(float seconds) {
    if ((mRested += seconds) < attackTime) return;
    // Reset before the busy check, so a skipped attack costs a full period: with an attackTime of
    // 3 and a boss busy at 3 seconds, the next chance comes at 6.
    mRested = 0;
    bool isBusy = mFSMState == State::Attack || mFSMState == State::SkillPlay;
    if (isBusy || mChangeState == State::Dying || mChangeState == State::Intro) return;
    // The attack comes first, and the skill returns to the queue.
    if (mChangeState == State::SkillPlay) PlaySkill(ReservedTid());
    SetState(State::Attack);
}

void BigBoss::StartAttack() {
    constexpr int attackVoices = 4000000;
    IsAttack = true;
    View().PlayAnimation(StateHash(mAttackStates.at(size_t(Random::Range(0, int(mAttackStates.size()))))));
    SoundManager::I().PlayMONSTERVOICEOneShot(attackVoices + GetTid());
}

void BigBoss::ApplyDamage() {
    for (Player* hero : mBattlefield->MyTeam().Heroes()) Damage::Apply({GetDamage()}, *this, *hero);
}

void BigBoss::StartSkill() {
    constexpr int skillVoices = 5000000;
    SkillBase* skill = mSkillMgr->ReserveSkill();
    // Without a skill he must be forced back to Idle, because SkillPlay doesn't end by itself.
    if (!skill) return SetState(State::Idle, true);
    View().PlayAnimation(skill->AniHash(), true);
    SoundManager::I().PlayMONSTERVOICEOneShot(skillVoices + skill->TID());
    SoundManager::I().PlaySFXOneShot(skill->TID());
    skill->ProcessSkill();
}

Task<> EnterBigBoss(Lent<Monster> boss, eBigBossType type) {
    constexpr float depth = 20;
    MainBGCtrler& map = Battlefield::Find()->Map();
    float height = map.GetBigBossSpawnPos(type).y, seconds = map.GetBigBossIntroCameraTime(type);
    GlobalEvent::PlayIntroCam(boss->GetTid());
    boss->SetState(State::Intro);
    // He rises evenly: after half the time he is 10 units below his spot. The loop stops short of
    // the full height, so the line after it sets the exact one, also when the time is 0.
    for (float time = 0; time < seconds; time += Clock::I().Delta()) {
        boss->Host().SetWorldPosition({0, height - depth * (1 - time / seconds)});
        co_await NextTick();
    }
    boss->Host().SetWorldPosition({0, height});
    GlobalEvent::CameraSize(map.GetBigBossIntroCameraSize(type));
    co_await Delay(500);
}
