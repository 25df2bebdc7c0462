/*
 * Turns stat columns into gains and sums gains by stat.
 */
#include "game/tables/StatGain.h"

#include <algorithm>

StatGains StatList(const std::vector<int>& types, const std::vector<float>& values, int times) {
    StatGains gains;
    // The shorter column sets the length, so a surplus type or value is ignored.
    for (size_t i = 0; i < std::min(types.size(), values.size()); ++i) {
        if (types[i] != 0) gains.push_back({eUserStatType(types[i]), values[i] * float(times)});
    }
    return gains;
}

void AddGain(StatGains& sums, StatGain gain) {
    auto sum = std::ranges::find(sums, gain.type, &StatGain::type);
    if (sum == sums.end()) return sums.push_back(gain);
    sum->value += gain.value;
}
