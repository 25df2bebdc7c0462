// What a thing, a level or a title adds to one stat. Rows give these, for the heroes' stats and for the screens alike.
#pragma once

#include <vector>

#include "game/core/util/UserStatType.h"

struct StatGain {
    eUserStatType type{};
    float value = 0;
    bool operator==(const StatGain&) const = default;
};

using StatGains = std::vector<StatGain>;

// The gains of two columns that run side by side, each `times` over. The type 0 is an empty place and left out.
StatGains StatList(const std::vector<int>& types, const std::vector<float>& values, int times = 1);

// Adds a gain to sums that keep the order in which their stats first came.
void AddGain(StatGains& sums, StatGain gain);
