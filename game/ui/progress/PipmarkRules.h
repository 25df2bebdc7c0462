// The rules that compute each badge from the signed-in player's state. A new badge is a line in one of the two tables
// of PipmarkRules.cpp: a condition, or a combination of other badges. Prices and maximum levels come from the same
// table rows that the server uses.
#pragma once

#include "game/ui/progress/PipmarkManager.h"

struct tc_shop_billing;

namespace PipmarkRules {

// Returns the badges that are lit, given the current notices; none before the login. It also clears the "new" marks of
// things that the player has put to use.
std::vector<ePipmarkType> AskAll(const Records<InGameNoticeInfo>& notices);

// For tabs that are generated from tables: whether a step of this pass can be claimed, and whether the player has a
// sticker for this part of the book.
bool CheckSeasonPass(int pass_tid);
bool CheckSticker(int category);
// Marks a package that a stage has unlocked as seen.
void CheckStageLockPackage(const tc_shop_billing& package);

}  // namespace PipmarkRules
