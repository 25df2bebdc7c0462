// Which heroes, butlers, gear, accessories and profile pictures the signed-in player has got but not yet seen. The device
// remembers it, for each player apart. Things of other kinds are never new.
#pragma once

#include "game/core/util/Enums.h"

namespace NewMarks {

bool IsNew(eRewardMainType kind, int tid);
// Marks it, unless it was ever marked before. The merge does so.
void Add(eRewardMainType kind, int tid);
// The player has seen it.
void Clear(eRewardMainType kind, int tid);

}  // namespace NewMarks
