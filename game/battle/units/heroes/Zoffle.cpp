// Zoffle fights at close range. While he is transformed, he charges through the farthest foe, and then through the one
// that is the farthest from there, and so on across the field.
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"

using enum PlayerFSMState;

class Zoffle : public Player {
    COMPONENT(Zoffle)

    void Process(PlayerFSMState state, bool isChange) override {
        // His collision is switched on again, however the charge ended.
        if (isChange) PlayerView().CollisonActive(true);
        if (state == Transform_Idle) return ProcessTransformIdle(isChange);
        if (state == Transform_DashAttack) return ProcessTransformDashAttack(isChange);
        Player::Process(state, isChange);
    }

    void ProcessTransformIdle(bool isChange) {
        if (isChange) PlayerView().PlayAni(PAniClip::TransformIdle);
        WorldUnit* foe = FarthestFoe();
        if (!foe) return;
        Vec2 way = foe->Pos() - Pos();
        // With a length of 0, the charge would end before its animation has begun.
        mTargetPos = foe->Pos() + (way == Vec2{} ? Vec2{1, 0} : way.Normalized());
        SetState(Transform_DashAttack);
    }

    void ProcessTransformDashAttack(bool isChange) {
        constexpr float arrived = 0.2f;
        (mTargetPos - Pos()).Length() <= arrived ? SetState(Transform_Idle) : DashTo(mTargetPos);
        if (isChange) PlayAttack(PAniClip::TransformAttack);
    }

    Vec2 mTargetPos;  // the end of the charge, one unit behind the position of the target
};

class ZoffleView : public UnitView {
    COMPONENT(ZoffleView)
    ACTIONS(ZoffleView, FxClaw1, FxClaw2, EnableTransformCollider, DisableTransformCollider)

    void FxClaw1() {
        if (mPlayer) mPlayer->TransformSkill(1);
    }
    void FxClaw2() {
        if (mPlayer) mPlayer->TransformSkill(2);
    }
    // Without collision, fences don't stop the charge.
    void EnableTransformCollider() { CollisonActive(true); }
    void DisableTransformCollider() { CollisonActive(false); }
};
