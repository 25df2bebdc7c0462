// What holds the tables together. A line that starts with @ in any file of a table is a rule for all its rows:
//
//     @ids MOB_TID BOSS_TID in tc_monster.TID or 0    each value, or item of a list, is one of that column, or the 0
//     @rewards REWARD_TYPE REWARD_SUB_TYPE VALUES     equally long, and each names something that exists
//     @rewards ... at UNLOCK                          the same; only such a column, which tells the stage, allows gold
//     @ladder NEED_TYPE NEED_VALUE                    the last step takes all that the quests pay of this resource
//     @parallel STAT_TYPE STAT_VALUE                  lists of equal length
//     @texts NAME DESC                                each has a line in tc_localization, unless it is empty
//     @asset 01_Contents/Icons/stat_${ICON}           a picture or a file is there; the path goes without extension
//
// Behind any of them, `where KEY is zirev_tid` or `where EFFECT isnt 0` leaves the other rows alone.
#pragma once

#include "tools/tables/Sheet.h"

// Adds a line for each row that breaks a rule, and for each rule that makes no sense.
void CheckRelations(const Sheets& sheets, const ContentTree& tree, std::vector<std::string>& errors);
