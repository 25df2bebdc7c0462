// What each badge asks about the signed-in player. A new badge is a line in one of the two tables of PipmarkRules.cpp:
// a question, or a sum of other badges. Prices and tops come from the table rows, by which the server charges too.
#pragma once

#include "game/ui/progress/PipmarkManager.h"

struct tc_shop_billing;

namespace PipmarkRules {

// The badges behind which something waits, given the notices that run; none before the login. On the way, things that
// the player has put to use lose their marks as new.
std::vector<ePipmarkType> AskAll(const Records<InGameNoticeInfo>& notices);

// For tabs that only the tables know: whether a step of this pass can be claimed, and whether the player has a sticker
// for this part of the book.
bool CheckSeasonPass(int pass_tid);
bool CheckSticker(int category);
// The player has seen the card of a package that a stage has opened.
void CheckStageLockPackage(const tc_shop_billing& package);

}  // namespace PipmarkRules
