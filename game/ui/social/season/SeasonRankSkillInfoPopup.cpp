/*
 * Opens a popup by its path and fills it with up to two skill cards. ShowBossSkills passes the
 * monster's id on to the popup, which looks up the monster, resolves its skill ids to table rows
 * and gives these to a repeater. The repeater then has a slot fill itself from each row.
 */
#include "game/ui/social/season/SeasonRankSkillInfoPopup.h"

#include "engine/ui/Image.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/SkillTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/SkillIfoExtension.h"

class SeasonRankSkillDescSlot : public Component {
    COMPONENT(SeasonRankSkillDescSlot, img_illust, img_icon, txt_name, txt_desc)

public:
    void SetInfo(const tc_skill& skill) {
        img_illust->sprite = SkillIfoExtension::GetBossSkillIllustSprite(skill.ICON);
        img_icon->sprite = SkillIfoExtension::GetIconSprite(skill.ICON);
        txt_name->text = skill.NAME;
        // The damage goes in as finished text, with its thousands commas, so the format only has
        // to place it.
        txt_desc->text = LocalizeHelper::Format(skill.DESC, UICommonMethod::GetThousandCommaText(skill.BASE_DAMAGE));
    }

private:
    Ref<Image> img_illust, img_icon;
    Ref<Text> txt_name, txt_desc;
};

// Explains the skills of the season's boss or of the clan raid's boss, with a card for each.
class SeasonRankSkillInfoPopup : public UIBase {
    COMPONENT(SeasonRankSkillInfoPopup, skillDescSlot)

public:
    void SetSeasonRankSkillInfoPopup(int mob_tid);

private:
    Ref<Repeater> skillDescSlot;
};

void SeasonRankSkillInfoPopup::SetSeasonRankSkillInfoPopup(int mob_tid) {
    constexpr size_t mostCards = 2;
    auto boss = TableMgr::Get<tc_monster>(mob_tid);
    std::vector<Shared<const tc_skill>> skills;
    // An unknown monster id gives an empty list, so the popup then shows no cards.
    for (int tid : boss ? boss->SKILL : std::vector<int>()) {
        // An id without a row is skipped and doesn't use up a card: of the ids 7, 8 and 9, where 8
        // has no row, the cards show 7 and 9.
        if (auto skill = TableMgr::Get<tc_skill>(tid); skill && skills.size() < mostCards) skills.push_back(skill);
    }
    skillDescSlot->Show<SeasonRankSkillDescSlot>(skills, [](auto& slot, auto& skill) { slot.SetInfo(*skill); });
}

void ShowBossSkills(int mob_tid) {
    constexpr const char* path = "01_Contents/UI/SeasonRank/RES/Bundle/SeasonRankSkillInfoPopup";
    if (auto* popup = AppManager::I().OpenUI<SeasonRankSkillInfoPopup>(path))
        popup->SetSeasonRankSkillInfoPopup(mob_tid);
}
