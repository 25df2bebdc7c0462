// What is seen of a monster: its animator and the colliders of its body. The events of its clips come here and tell the
// monster when a blow lands and when a clip is over.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/physics/Collider.h"

class Monster;

class MonsterView : public Component {
    COMPONENT(MonsterView, mAnimator, mColliders)
    ACTIONS(MonsterView, StartNormalAtkAni, MeleeNormalAtk, EndNormalAtkAni, EndTakeDmg, ShowDeathFx, EndDeadAni,
            IntroSound, EndIntroAni, ImpactSkill, ImpactSkill2, EndSkillAni, ShakeCam)

public:
    void SetMonster(Monster& monster);

    // Plays a clip. Unless `force` is set, does nothing if that clip, or one with `tag`, is already playing.
    void PlayAnimation(int32_t hash, bool force = false, std::string_view tag = {});
    // Freezes the animation until another clip is played.
    void StopCurAni();

    void SetAllColliderActive(bool active);
    bool CmpCheckCollider(const Collider& collider) const;

private:
    void StartNormalAtkAni();
    void MeleeNormalAtk();
    void EndNormalAtkAni();
    void EndTakeDmg();
    void ShowDeathFx();
    void EndDeadAni();
    void IntroSound();
    void EndIntroAni();
    void ImpactSkill();
    void ImpactSkill2();
    void EndSkillAni();
    void ShakeCam(const std::string& param);

    Ref<Animator> mAnimator;
    std::vector<Ref<CircleCollider>> mColliders;
    Ref<Monster> mMonster;
};
