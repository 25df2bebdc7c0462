// How a quest reads, and where its button leads.
#pragma once

#include "game/core/util/Enums.h"

struct tc_quest;

namespace QuestExtension {

// The content in which such a quest is done, with the tab or entry of its screen (-1: any). `max` is nowhere.
std::pair<eLimitContentsType, int> GetMoveLink(eQuestActionType actionType, int64_t target);
// Goes there. False when there is nowhere to go, or when it is still locked, which the player is told.
bool Move(eQuestActionType actionType, int64_t target, bool closeAllUI);

// In its colour; empty for a category without a name.
std::string GetQuestCategoryName(eQuestCategory category);
// The quest's text with its target and its goal filled in.
std::string GetQuestDesc(const tc_quest& tc);

}  // namespace QuestExtension
