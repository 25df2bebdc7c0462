// The hours of the day in which everybody earns more.
#pragma once

#include "game/userdata/models/Progress.h"

Records<HotTimeBuffInfo> HotTimesOf(DateTime day);
// The per cent that they add to this stat just now.
float HotTimeBonus(DateTime now, eUserStatType stat);
