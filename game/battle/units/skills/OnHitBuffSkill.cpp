#include "game/battle/units/Player.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/battle/units/skills/SkillBase.h"
#include "game/tables/SkillTables.h"

// A skill that any hero can have. For its PLAY_TIME, which is longer than the cast, the first effect surrounds him, and
// each of his normal attacks causes the second effect where it lands.
class OnHitBuffSkill : public SkillBase {
    std::string FxFolder() const override { return "01_Contents/World/EffectSkill/RES/Bundle/Prefabs/Common/"; }

    Task<> OnSkill() override {
        // The buff of an earlier cast may still be active.
        DisableFx();
        Lent<FxBase> aura = &ShowFxOnOwner(Row().FX_1_NAME);
        Hero().OnHitBuffID = TID();
        co_await Delay(Row().PLAY_TIME * 1000);
        if (aura) aura->End();
        Hero().OnHitBuffID = 0;
    }
    void OnHitBuffEffect(Vec2 pos) override { ShowFx(Row().FX_2_NAME, pos); }

    void ResetSkill() override {
        SkillBase::ResetSkill();
        Hero().OnHitBuffID = 0;
    }
};
NAMED_CLASS(SkillBase, OnHitBuffSkill)
