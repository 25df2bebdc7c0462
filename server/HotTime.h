// The hours of the day in which everybody earns more.
#pragma once

#include "game/records/Progress.h"

Records<HotTimeBuffInfo> HotTimesOf(DateTime day);
// The bonus in per cent that the running hot times add to this stat.
float HotTimeBonus(DateTime now, eUserStatType stat);
