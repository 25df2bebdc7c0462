// Pelmora's skills.
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/units/skills/TransformingSkill.h"

// She pastes key after key onto those before her.
class PelmoraCtrlVSkill : public SkillBase {};
NAMED_CLASS(SkillBase, PelmoraCtrlVSkill)

// Her beat hurts all around her. Its time counts from the cast, not from the first beat.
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

// She flies over the field. The clip of that effect strikes, each time at the next of the map's places for explosions.
class PelmoraTransformSkill : public TransformingSkill {
    Task<> OnSkill() override {
        constexpr Vec2 overTheField{0, -100};
        mCount = 0;
        ShowFx(Row().FX_1_NAME, overTheField);
        Hero().SetState(PlayerFSMState::Transform_Fly);
        return TransformingSkill::OnSkill();
    }
    void ImpactSkill(Object*) override {
        ShowFx(Row().FX_2_NAME, GameSceneManager::Find()->Map().GetExplosionPos(mCount++));
    }

    int mCount = 0;
};
NAMED_CLASS(SkillBase, PelmoraTransformSkill)
