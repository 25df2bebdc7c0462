#include "game/core/ui/UIBase.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/SkillInfoSlot.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"

// Explains a single skill. It opens from the skill buttons in a fight and from the cards of the summon screen.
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
