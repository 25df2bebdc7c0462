// Zoffle's skills.
#include "game/battle/units/skills/TransformingSkill.h"

// A giant hammer comes down in front of him.
class ZoffleHammerSkill : public SkillBase {};
NAMED_CLASS(SkillBase, ZoffleHammerSkill)

// He turns into a beast for one blow.
class ZoffleTransformAttackSkill : public SkillBase {};
NAMED_CLASS(SkillBase, ZoffleTransformAttackSkill)

// The effects of the two claws stay where he struck, while he charges on.
class ZoffleTransformSkill : public TransformingSkill {
    void TransformSkill(int index) override { ShowFx(index == 1 ? Row().FX_1_NAME : Row().FX_2_NAME, Hero().Pos()); }
};
NAMED_CLASS(SkillBase, ZoffleTransformSkill)

// He whirls and follows the nearest foe until it is dead.
class ZoffleWindmillSkill : public SkillBase {
    Task<> OnSkill() override {
        constexpr float reach = 5;
        ShowFxOnOwner(Row().FX_1_NAME);
        Lent<WorldUnit> foe;
        for (float time = 0; time <= Row().PLAY_TIME; time += Clock::I().Delta()) {
            if (!foe || foe->IsDead()) foe = Hero().NearestFoe();
            Vec2 way = foe ? foe->Pos() - Hero().Pos() : Vec2{};
            if (way.Length() > reach) Hero().MovePos(way, 1);
            co_await NextTick();
        }
        DisableFx();
        EndSkill();
    }
};
NAMED_CLASS(SkillBase, ZoffleWindmillSkill)
