/*
 * Merges quest updates by appending list to list.
 */
#include "game/records/Quests.h"

void QuestUpdateInfo::Add(const QuestUpdateInfo& updateInfo) {
    // `more` is a copy, so an update can be added to itself.
    auto append = [](auto& list, auto more) { list.insert(list.end(), more.begin(), more.end()); };
    append(updateQuestInfos, updateInfo.updateQuestInfos);
    append(updateEventQuestInfos, updateInfo.updateEventQuestInfos);
    append(updateSpInfos, updateInfo.updateSpInfos);
}
