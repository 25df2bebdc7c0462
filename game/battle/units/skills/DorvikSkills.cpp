// Dorvik's skills.
#include "game/battle/units/skills/TransformingSkill.h"

// A shotgun blast in front of him. The clip decides the moment.
class DorvikShotgunSkill : public SkillBase {};
NAMED_CLASS(SkillBase, DorvikShotgunSkill)

// He turns into steel for one blow.
class DorvikTransformAttackSkill : public SkillBase {};
NAMED_CLASS(SkillBase, DorvikTransformAttackSkill)

class DorvikTransformSkill : public TransformingSkill {};
NAMED_CLASS(SkillBase, DorvikTransformSkill)

// The base class of skills for which he first runs to the target.
class DorvikDashSkill : public SkillBase {
protected:
    // Runs towards the target at a multiple of his speed, until he is near, the target is dead or the time is up.
    Task<> Dash(Lent<WorldUnit> foe, float accelerate) {
        constexpr float near = 3.6f, longest = 1.4f;
        if (!foe) co_return;
        Vec2 aim = foe->GetNearHitPos(Hero().Pos());
        Hero().LookTarget(aim - Hero().Pos());
        for (float time = 0; time <= longest && foe && !foe->IsDead(); time += Clock::I().Delta()) {
            if ((aim - Hero().Pos()).Length() <= near) break;
            Hero().MovePos(aim - Hero().Pos(), accelerate);
            co_await NextTick();
        }
    }
};

class DorvikPicketAttackSkill : public DorvikDashSkill {
    Task<> OnSkill() override {
        co_await Dash(Hero().NearestFoe(), 2);
        ShowFx(Row().FX_1_NAME, Hero().Pos());
        Hero().SetState(PlayerFSMState::Dorvik_PicketAttack);
    }
};
NAMED_CLASS(SkillBase, DorvikPicketAttackSkill)

// In the arena this hits the back row.
class DorvikTripleKickAttackSkill : public DorvikDashSkill {
    Task<> OnSkill() override {
        ShowFx(Row().FX_1_NAME, Hero().Pos());
        co_await Dash(Hero().PvpMode() ? Hero().FarthestFoe() : Hero().NearestFoe(), 4);
        ShowFx(Row().FX_2_NAME, Hero().Pos());
        Hero().SetState(PlayerFSMState::Dorvik_TripleKickAttack);
    }
};
NAMED_CLASS(SkillBase, DorvikTripleKickAttackSkill)
