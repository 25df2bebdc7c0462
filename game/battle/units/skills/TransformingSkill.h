// A skill that turns its hero into something else for the row's PLAY_TIME. Its clip leads him into his transformed
// states, whose clips strike for it; the clip that turns him back ends it.
#pragma once

#include "game/battle/units/Player.h"
#include "game/battle/units/skills/SkillBase.h"
#include "game/tables/SkillTables.h"

class TransformingSkill : public SkillBase {
protected:
    Task<> OnSkill() override {
        co_await Delay(Row().PLAY_TIME * 1000);
        Hero().SetState(PlayerFSMState::Transform_End);
    }
    void ImpactSkill(Object*) override { HitTarget(); }
    // Shows the skill's effect on the hero, or hides it if `index` is 0.
    void TransformSkill(int index) override { index ? void(ShowFxOnOwner(Row().FX_1_NAME)) : DisableFx(); }
};
