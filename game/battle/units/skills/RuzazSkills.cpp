// The butler's skills. The first effect is the object that he throws, drops or lights. The second is shown where it
// lands.
#include "game/battle/units/Player.h"
#include "game/battle/units/skills/SkillBase.h"
#include "game/tables/SkillTables.h"

class RuzazThrowSkill : public SkillBase {};
NAMED_CLASS(SkillBase, RuzazThrowSkill)

// Gives his team a buff or heals it, as the table row says.
class RuzazBuffSkill : public SkillBase {
    bool BuffsAtStart() const override { return false; }
    std::vector<std::string> FxNames() const override { return {"FxRuzazBuffBasic", "FxRuzazHealBasic"}; }
    void ImpactSkill(Object*) override { BuffSkill(); }
};
NAMED_CLASS(SkillBase, RuzazBuffSkill)

// The object starts high above him and chooses its own target.
class RuzazDropSkill : public SkillBase {
    void ImpactSkill(Object* tf) override { ShowFx(Row().FX_1_NAME, {tf->WorldPosition().x, 50}); }
};
NAMED_CLASS(SkillBase, RuzazDropSkill)

// Without a target he tries again after a second.
class RuzazPierceThrowSkill : public SkillBase {
    Task<> OnSkill() override {
        Player& butler = Hero();
        auto type = eSkillType(Row().TYPE);
        butler.target = type == eSkillType::farthest ? butler.FarthestFoe()
                        : type == eSkillType::range  ? butler.NearestFoe()
                                                     : nullptr;
        if (butler.target) co_return butler.LookTarget(butler.target->Pos() - butler.Pos());
        butler.FinishSkill();
        StartSkillCoolTime(1);
    }
};
NAMED_CLASS(SkillBase, RuzazPierceThrowSkill)

// He carries the firecracker to the nearest foe and lights it there.
class RuzazFirecrackerSkill : public SkillBase {
    Task<> OnSkill() override {
        // He gives up if he can't reach the foe, which may be behind a fence or outside the map.
        constexpr float near = 6, accelerate = 2, longest = 5;
        Player& butler = Hero();
        Lent<WorldUnit> foe;
        for (float time = 0; time <= longest; time += Clock::I().Delta()) {
            if (!foe || foe->IsDead()) foe = butler.NearestFoe();
            if (!foe) break;
            Vec2 way = foe->GetNearHitPos(butler.Pos()) - butler.Pos();
            butler.LookTarget(way);
            if (way.Length() <= near) break;
            butler.MovePos(way, accelerate);
            co_await NextTick();
        }
        butler.SetState(PlayerFSMState::Ruzaz_Firecracker);
    }
    void ImpactSkill(Object*) override { ShowFx(Row().FX_1_NAME, Hero().Pos()); }
};
NAMED_CLASS(SkillBase, RuzazFirecrackerSkill)
