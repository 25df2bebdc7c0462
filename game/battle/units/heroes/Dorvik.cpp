// Dorvik fights at close range. While he is transformed, he rushes at his target and stays with it. The transforming
// skill does the damage, at the events of his animation.
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"

using enum PlayerFSMState;

class Dorvik : public Player {
    COMPONENT(Dorvik)

    void Process(PlayerFSMState state, bool isChange) override {
        if (state == Transform_Idle) return ProcessTransformIdle(isChange);
        if (state == Transform_DashAttack) return ProcessTransformDashAttack(isChange);
        Player::Process(state, isChange);
    }

    void ProcessTransformIdle(bool isChange) {
        if (isChange) return PlayerView().PlayAni(PAniClip::TransformIdle);
        if (LivingTarget() || FindSkillTarget()) SetState(Transform_DashAttack);
    }

    void ProcessTransformDashAttack(bool isChange) {
        constexpr float arrived = 0.2f;
        // When the target is dead, he chooses the next.
        if (!LivingTarget() && !FindSkillTarget()) return SetState(Transform_Idle);
        if ((target->Pos() - Pos()).Length() > arrived) DashTo(target->Pos());
        if (isChange) PlayAttack(PAniClip::TransformAttack);
    }
};

class DorvikView : public UnitView {
    COMPONENT(DorvikView)
    ACTIONS(DorvikView, FxEffectOn, FxEffectOff)

    // Called by the clip at the moments when the transformed attack does damage.
    void FxEffectOn() {
        if (mPlayer && mPlayer->GetFSMState() == Transform_DashAttack) mPlayer->TransformSkill(1);
    }
    void FxEffectOff() {
        if (mPlayer) mPlayer->TransformSkill(0);
    }
};
