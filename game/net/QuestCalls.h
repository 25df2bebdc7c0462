// Quests: claiming their rewards, and telling the server of what only this client sees.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/QuestCalls.h"

namespace Network {

// Fetches all quests anew, until that works.
Sent<GetQuestInfoRes> SendGetQuestInfo();
// With `use_ads` a daily quest that was claimed pays again.
Sent<QuestRewardRes> SendQuestReward(int quest_groupid, int step, bool use_ads, bool use_ticket);
// Starts what follows the claim of a quest's step: the story, and the screens that introduce what it has opened.
void AnnounceClaim(int group, int step);
// The category `none` means all those of the quest screen.
Sent<QuestRewardAllRes> SendQuestRewardAll(eQuestCategory questCategory);
// The reply's `success` tells whether a quest counted it.
Sent<ClientSideQuestUpdateRes> SendClientSideQuestUpdate(eQuestActionType actionType, int target, int64_t value);
// Completes the main quest. Only development servers accept it.
Sent<ClearMainQuestRes> SendClearMainQuest();

}  // namespace Network
