// Zoffle fights at close range. Transformed, he keeps no target: he charges through the farthest foe, and on arriving
// through the one that is the farthest then, so that he sweeps the field to and fro.
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"

using enum PlayerFSMState;

class Zoffle : public Player {
    COMPONENT(Zoffle)

    void Process(PlayerFSMState state, bool isChange) override {
        // However a charge ends, he has his body back.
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
        // A charge without a length would end before his claws come out.
        mTargetPos = foe->Pos() + (way == Vec2{} ? Vec2{1, 0} : way.Normalized());
        SetState(Transform_DashAttack);
    }

    void ProcessTransformDashAttack(bool isChange) {
        constexpr float arrived = 0.2f;
        (mTargetPos - Pos()).Length() <= arrived ? SetState(Transform_Idle) : DashTo(mTargetPos);
        if (isChange) PlayAttack(PAniClip::TransformAttack);
    }

    Vec2 mTargetPos;  // where the charge ends: one unit beyond the place where its foe stood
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
    // Without his body no fence stops the charge.
    void EnableTransformCollider() { CollisonActive(true); }
    void DisableTransformCollider() { CollisonActive(false); }
};
