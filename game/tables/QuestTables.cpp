/*
 * Decides how actions and progress count for quests, and whether a part of the game is open to a
 * player. Quest rows are found by the group and step of the player's record. Several answers are
 * range checks on enum values, so reordering or inserting values in those enums changes the
 * results here.
 */
#include "game/tables/QuestTables.h"

#include "game/records/UserInfo.h"
#include "game/tables/TableMgr.h"
#include "game/util/Const.h"

static const DesignTables<tc_quest, tc_unlock> tables;

Shared<const tc_quest> tc_quest::Of(const QuestInfo& quest) {
    return TableMgr::Get<tc_quest>(quest.group_id, quest.step);
}

int64_t tc_quest::Times(int64_t value) const {
    // Only full goals pay: with a GOAL of 10, a value of 35 gives 3. Below the goal this still
    // gives 1, so completion has to be checked separately with IsComplete.
    return REPEAT == QuestRepeatType::repeat && GOAL > 0 ? std::max<int64_t>(value / GOAL, 1) : 1;
}

bool tc_quest::Counts(eQuestActionType action, int64_t target) const {
    // A target of 0 means any, except for summons, where 0 is the kind for weapons.
    bool takesAny = TARGET == 0 && action != eQuestActionType::특정타입소환하기;
    return action == ACTION_TYPE && (takesAny || target == TARGET);
}

bool tc_quest::IsClientSide(eQuestActionType action) {
    // Both markers count as part of the range.
    return action >= eQuestActionType::ClientSideQuestStart && action <= eQuestActionType::ClientSideQuestEnd;
}

bool tc_quest::IsInLobby() const {
    return QUEST_CATEGORY >= eQuestCategory::daily && QUEST_CATEGORY <= eQuestCategory::challenge;
}

bool tc_quest::IsDaily() const {
    using enum eQuestCategory;
    bool isOfEvent = QUEST_CATEGORY >= newbie_ranking_quest && QUEST_CATEGORY <= treasure_quest_10;
    return QUEST_CATEGORY == daily || QUEST_CATEGORY == clanQuest || isOfEvent;
}

std::optional<eAdRewardType> tc_quest::AdPurpose() const {
    // Groups follow the enum's order: group 1 gives daily_quest_1, group 6 gives daily_quest_6,
    // and group 7 is past the end and has no advertisement. For other categories the number means
    // nothing and is dropped below.
    auto purpose = eAdRewardType(int(eAdRewardType::daily_quest_1) + GROUP_ID - 1);
    if (QUEST_CATEGORY != eQuestCategory::daily || purpose > eAdRewardType::daily_quest_6) return std::nullopt;
    return purpose;
}

bool tc_unlock::IsOpen(eLimitContentsType contents, const UserInfoCommon& user) {
    auto row = TableMgr::Get<tc_unlock>(contents);
    if (!row) return true;
    switch (row->UNLOCK_TYPE) {
        case eContentsUnlockType::last_stage_tid:
            return user.userStageInfo.clear_stage_id >= row->UNLOCK_VALUE;
        case eContentsUnlockType::main_quest_clear: {
            auto main = Find(user.userQuestInfo.questInfos,
                             [](auto& quest) { return quest->group_id == Const::MAIN_QUEST_GROUP_ID; });
            // It opens on arriving at the step, not on finishing it: with an UNLOCK_VALUE of 5,
            // standing at step 5 is enough. A player without a main quest record passes too.
            return !main || main->step >= row->UNLOCK_VALUE;
        }
        case eContentsUnlockType::player_summon_level: {
            auto heroes = Find(user.summonInfos, [](auto& info) { return info->type == eSummonType::player; });
            // Here a missing record keeps the content closed, unlike a missing main quest above.
            return heroes && heroes->level >= row->UNLOCK_VALUE;
        }
    }
    return true;
}
