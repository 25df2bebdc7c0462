// The badges of the quests and of the tracks for beginners and returning players.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/ActivityTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace {

using namespace badges;

bool BeginnerMilestone(const Facts& f) {
    auto group = Constant("new_user_quest_id");
    // If the constant is missing, `next` is null and the badge stays off, as it does when Next
    // finds no further milestone.
    auto next = group ? tc_have_resource_event::Next(*group, f.user.haveResourceEventInfos) : nullptr;
    // Looks at the next milestone alone. An equal amount is enough: 50 meets a NEED_VALUE of 50.
    return next && ResourceInfoExtension::GetAmount(next->NEED_RESOURCE_TYPE) >= next->NEED_VALUE;
}

// Apart from new_user_quest_all, each row ties one badge to one quest category. The lobby's three
// wait for Unlock::quest; the tracks for beginners and returning players have no lock, so a quest
// that can be claimed is enough to light them. Every day of a track has its own row, so a further
// day needs both a badge and a category here.
const Rules rules{
    {lobby_quest_daily, QuestDone(eQuestCategory::daily), Unlock::quest},
    {lobby_quest_repeat, QuestDone(eQuestCategory::repeat), Unlock::quest},
    {lobby_quest_challenge, QuestDone(eQuestCategory::challenge), Unlock::quest},
    {new_user_quest_all, BeginnerMilestone},
    {new_user_quest_1, QuestDone(eQuestCategory::new_user_daily_open_1)},
    {new_user_quest_2, QuestDone(eQuestCategory::new_user_daily_open_2)},
    {new_user_quest_3, QuestDone(eQuestCategory::new_user_daily_open_3)},
    {new_user_quest_4, QuestDone(eQuestCategory::new_user_daily_open_4)},
    {new_user_quest_5, QuestDone(eQuestCategory::new_user_daily_open_5)},
    {new_user_quest_6, QuestDone(eQuestCategory::new_user_daily_open_6)},
    {new_user_quest_7, QuestDone(eQuestCategory::new_user_daily_open_7)},
    {return_user_quest_1, QuestDone(eQuestCategory::return_user_daily_open_1)},
    {return_user_quest_2, QuestDone(eQuestCategory::return_user_daily_open_2)},
    {return_user_quest_3, QuestDone(eQuestCategory::return_user_daily_open_3)},
    {return_user_quest_4, QuestDone(eQuestCategory::return_user_daily_open_4)},
    {return_user_quest_5, QuestDone(eQuestCategory::return_user_daily_open_5)},
    {return_user_quest_6, QuestDone(eQuestCategory::return_user_daily_open_6)},
    {return_user_quest_7, QuestDone(eQuestCategory::return_user_daily_open_7)},
    {return_user_quest_8, QuestDone(eQuestCategory::return_user_daily_open_8)},
    {return_user_quest_9, QuestDone(eQuestCategory::return_user_daily_open_9)},
    {return_user_quest_10, QuestDone(eQuestCategory::return_user_daily_open_10)},
};

}  // namespace
