#include "game/ui/growth/SkillInfoSlot.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/SkillIfoExtension.h"

// For skills that heal or give a buff, this is the value of the buff; for all others it is the damage.
static float NumberOf(const tc_skill& skill) {
    bool isBuff = (skill.TID >= 4200 && skill.TID <= 4399) || (skill.TID >= 5800 && skill.TID <= 6199);
    if (!isBuff) return skill.BASE_DAMAGE;
    auto buff = TableMgr::Get<tc_buff>(skill.BUFF_TID);
    return buff && !buff->STAT_VALUE.empty() ? buff->STAT_VALUE.front() : 0;
}

void SkillInfoSlot::SetInfo(const tc_skill& skill) {
    img_icon->sprite = SkillIfoExtension::GetUIIconSprite(skill.ICON);
    text_name->text = skill.NAME;
    text_cooltime->text = LocalizeHelper::Format("쿨타임 {0}초", skill.COOLTIME);
    text_desc->text = LocalizeHelper::Format(skill.DESC, NumberOf(skill));
}
