// What belongs to each kind of summoning.
#pragma once

#include "game/util/Enums.h"

namespace SummonInfoExtension {

// The type of ad that pays for this summon.
eAdRewardType GetAdRewardType(eSummonType summon_type);
// The kind whose level and count it raises: the limited summons share those of the ordinary ones.
eSummonType GetSummonInfoType(eSummonType summon_type);

}  // namespace SummonInfoExtension
