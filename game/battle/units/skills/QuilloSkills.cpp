// Quillo's skills.
#include "game/battle/units/skills/TransformingSkill.h"

using enum PlayerFSMState;

// He turns into a hare for one splash.
class QuilloTransformAttackSkill : public SkillBase {};
NAMED_CLASS(SkillBase, QuilloTransformAttackSkill)

class QuilloTransformSkill : public TransformingSkill {};
NAMED_CLASS(SkillBase, QuilloTransformSkill)

// He paints a meal, which gives his team a buff.
class QuilloDrawFoodSkill : public SkillBase {
    bool BuffsAtStart() const override { return false; }
    void ImpactSkill(Object*) override { ApplyBuff(); }
    void ImpactSkill2(Object* tf) override { SkillBase::ImpactSkill(tf); }
};
NAMED_CLASS(SkillBase, QuilloDrawFoodSkill)

// Each stroke shows an effect on him and fires a shot that splashes where it lands.
class QuilloThreeBrushSkill : public SkillBase {
    std::vector<std::string> FxNames() const override { return {Row().FX_1_NAME, Row().FX_2_NAME, HitName()}; }
    void ImpactSkill(Object* tf) override {
        ShowFx(Row().FX_1_NAME, Hero().Pos());
        ShowFx(Row().FX_2_NAME, tf->WorldPosition());
    }
    void HitEffect(Vec2 pos) override { ShowFx(HitName(), pos); }
    std::string HitName() const { return Row().FX_2_NAME + "Hit"; }
};
NAMED_CLASS(SkillBase, QuilloThreeBrushSkill)

// He jumps COUNT times onto the farthest foe, or on the spot if there is none, and then returns to where he began.
class QuilloJumpJumpSkill : public SkillBase {
    Task<> OnSkill() override {
        constexpr double restMilliseconds = 100;
        Player& hero = Hero();
        Vec2 startPos = hero.Pos();
        hero.IsJumpReady = false;
        hero.SetState(Jump_Begin);
        while (!hero.IsJumpReady) co_await NextTick();

        for (int i = 0; i < Row().COUNT; ++i) {
            WorldUnit* foe = hero.FarthestFoe();
            co_await Hop(Jump, foe ? foe->GetFarHitPos(hero.Pos()) : hero.Pos());
            hero.SetState(Jump_Idle);
            co_await Delay(restMilliseconds);
        }
        co_await Hop(Jump_Return, startPos);
        hero.SetState(Jump_End);
    }

    Task<> Hop(PlayerFSMState state, Vec2 endPos) {
        Player& hero = Hero();
        Vec2 beginPos = hero.Pos(), way = endPos - beginPos;
        hero.SetState(state);
        if (way.x != 0) hero.LookTarget(way);
        for (float time = 0; time <= hero.mJumpPlay;) {
            co_await NextTick();
            time += Clock::I().Delta();
            hero.MoveTo(beginPos + way * std::min(time / hero.mJumpStep, 1.f));
        }
    }

    void ImpactSkill(Object*) override { ShowFx(Row().FX_1_NAME, Hero().Pos()); }
};
NAMED_CLASS(SkillBase, QuilloJumpJumpSkill)
