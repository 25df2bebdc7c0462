/*
 * Reads a skill's base damage from its row and loads skill pictures by number. The damage is
 * looked up by the skill's tid, but the picture functions take an icon number and consult no
 * table.
 */
#include "game/userdata/queries/SkillIfoExtension.h"

#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/Pictures.h"

namespace SkillIfoExtension {

float GetSkillDamageRate(int tid) {
    auto skill = TableMgr::Get<tc_skill>(tid);
    return skill ? skill->BASE_DAMAGE : 0;
}

SpritePtr GetIconSprite(int icon) {
    return LoadIcon("skill/icon_skill_", icon);
}

SpritePtr GetUIIconSprite(int icon) {
    return LoadIcon("skill/ui_icon_skill_", icon);
}

SpritePtr GetBossSkillIllustSprite(int icon) {
    return LoadPicture("01_Contents/UI/SeasonRank/RES/Bundle/Textures/season_rank_skill_ui_", icon);
}

}  // namespace SkillIfoExtension
