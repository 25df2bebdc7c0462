// Pelmora's skills.
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/skills/TransformingSkill.h"

// She pastes one key after the other onto the field.
class PelmoraCtrlVSkill : public SkillBase {};
NAMED_CLASS(SkillBase, PelmoraCtrlVSkill)

// Her beat hits all foes around her. Its duration is measured from the cast.
class PelmoraRapSkill : public SkillBase {
    Task<> OnSkill() override {
        co_await Delay(Row().PLAY_TIME * 1000);
        DisableFx();
        Hero().SetState(PlayerFSMState::Pelmora_RapEnd);
    }
    void ImpactSkill(Object*) override {
        ShowFxOnOwner(Row().FX_1_NAME);
        Hero().SetState(PlayerFSMState::Pelmora_RapPlay);
    }
};
NAMED_CLASS(SkillBase, PelmoraRapSkill)

// She flies over the field. The clip of the effect triggers the hits, each at the next of the map's positions for
// explosions.
class PelmoraTransformSkill : public TransformingSkill {
    Task<> OnSkill() override {
        constexpr Vec2 overTheField{0, -100};
        mCount = 0;
        ShowFx(Row().FX_1_NAME, overTheField);
        Hero().SetState(PlayerFSMState::Transform_Fly);
        return TransformingSkill::OnSkill();
    }
    void ImpactSkill(Object*) override {
        ShowFx(Row().FX_2_NAME, Battlefield::Find()->Map().GetExplosionPos(mCount++));
    }

    int mCount = 0;
};
NAMED_CLASS(SkillBase, PelmoraTransformSkill)
