// Which heroes, butlers, gear, accessories and profile pictures the signed-in player has got but not yet seen. The device
// remembers it, for each player apart. Things of other kinds are never new.
#pragma once

#include "game/util/Enums.h"

namespace NewMarks {

bool IsNew(eRewardMainType kind, int tid);
// Marks an item as new, unless it was ever marked before. Called when a reply is merged.
void Add(eRewardMainType kind, int tid);
// Removes the mark, once the player has seen the item.
void Clear(eRewardMainType kind, int tid);
// Removes the marks of all items that the player has levelled, wears or shows, even if he hasn't seen them in a list.
// Called when a login or a reply puts something to use.
void ClearUsed();

}  // namespace NewMarks
