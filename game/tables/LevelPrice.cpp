/*
 * Sums the costs of level steps band by band, which needs bands in order of rising `end`, and
 * finds how many steps an amount pays for by bisecting over that sum.
 */
#include "game/tables/LevelPrice.h"

#include <algorithm>

int LevelPrice::Left(int level, int count) const {
    return std::max(0, std::min(count, Top() - level));
}

BigInteger LevelPrice::Cost(int level, int count) const {
    int goal = level + Left(level, count);
    BigInteger cost;
    for (auto& band : mBands) {
        int64_t steps = std::min(goal, band.end) - level;
        if (steps <= 0) continue;
        // The levels stepped from, added up: 3 steps from level 10 give 30 + 3 = 33, which is 10 +
        // 11 + 12.
        int64_t sumOfLevels = steps * level + steps * (steps - 1) / 2;
        cost += band.base * steps + band.increase * sumOfLevels;
        level += int(steps);
    }
    return cost;
}

int LevelPrice::Affordable(int level, const BigInteger& owned) const {
    int least = 0;
    int most = Left(level, Top());
    while (least < most) {
        // Rounds up, so that `least = middle` makes progress; rounding down would loop forever
        // with 0 and 1 left.
        int middle = most - (most - least) / 2;
        if (Cost(level, middle) <= owned) {
            least = middle;
        } else {
            most = middle - 1;
        }
    }
    return least;
}
