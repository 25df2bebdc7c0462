// Computes all badges from the signed-in player's state. The rules of each subject are in a file of badges/, whose
// Badges.h explains them; badges that combine others are in the table of PipmarkRules.cpp. Asking changes nothing.
#pragma once

#include "game/ui/progress/PipmarkManager.h"

namespace PipmarkRules {

// Returns the badges that are lit, given the current notices; none before the login.
std::vector<ePipmarkType> AskAll(const Records<InGameNoticeInfo>& notices);

// For tabs that are generated from tables: whether a step of this pass can be claimed, and whether the player has a
// sticker for this part of the book.
bool CheckSeasonPass(int pass_tid);
bool CheckSticker(int category);

}  // namespace PipmarkRules
