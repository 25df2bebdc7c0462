// What a thing, a level or a title adds to one stat. Rows give these, for the heroes' stats and for the screens alike.
#pragma once

#include <vector>

#include "game/util/UserStatType.h"

struct StatGain {
    eUserStatType type{};
    float value = 0;
    bool operator==(const StatGain&) const = default;
};

using StatGains = std::vector<StatGain>;

// Pairs a column of stat types with a column of values, each value multiplied by `times`. Type 0 is skipped.
StatGains StatList(const std::vector<int>& types, const std::vector<float>& values, int times = 1);

// Adds a gain to `sums`, which keeps stats in the order in which they first appeared.
void AddGain(StatGains& sums, StatGain gain);
