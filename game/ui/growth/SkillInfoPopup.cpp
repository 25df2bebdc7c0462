#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIBase.h"
#include "game/tables/SkillTables.h"
#include "game/ui/growth/SkillInfoSlot.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"

// One skill by itself, for who holds its button in the fight or taps it on a card of the summons.
class SkillInfoPopup : public UIBase {
    COMPONENT(SkillInfoPopup, img_tier, skillInfo)
    ACTIONS(SkillInfoPopup, SetSkillInfoPopup)

public:
    void SetSkillInfoPopup(int tid) {
        auto skill = TableMgr::Get<tc_skill>(tid);
        if (!skill) return CloseUI();
        img_tier->sprite = EquipmentInfoExtension::GetTierSprite(skill->TIER);
        skillInfo->SetInfo(*skill);
    }

private:
    Ref<Image> img_tier;
    Ref<SkillInfoSlot> skillInfo;
};
