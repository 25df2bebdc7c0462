// The texts of a quest, and where it is done.
#pragma once

#include "game/util/Enums.h"

struct tc_quest;

namespace QuestExtension {

// The content in which such a quest is done, with the tab or entry of its screen (-1: any). `max` means that there is
// none.
std::pair<eLimitContentsType, int> GetMoveLink(eQuestActionType actionType, int64_t target);

// The category's name in its colour; empty for a category without a name.
std::string GetQuestCategoryName(eQuestCategory category);
// The quest's text with its target and its goal filled in.
std::string GetQuestDesc(const tc_quest& tc);

}  // namespace QuestExtension
