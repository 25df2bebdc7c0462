// The level costs and the maximum level of anything that is levelled with a resource. Table rows provide one, and the
// server, the buttons and the badges all compute from it.
#pragma once

#include <vector>

#include "engine/math/BigInteger.h"
#include "game/util/Enums.h"

class LevelPrice {
public:
    // The levels from the end of the band before up to `end`: the step from level L costs base + L × increase.
    struct Band {
        int end = 0;
        BigInteger base, increase;
    };

    // Without bands, level 0 is the top.
    LevelPrice() = default;
    LevelPrice(eSubTypeResource resource, std::vector<Band> bands) : mResource(resource), mBands(std::move(bands)) {}

    eSubTypeResource Resource() const { return mResource; }
    int Top() const { return mBands.empty() ? 0 : mBands.back().end; }
    // `count`, limited to the levels that remain above `level`.
    int Left(int level, int count) const;
    // What `count` steps from a level cost together; those beyond the top cost nothing.
    BigInteger Cost(int level, int count = 1) const;
    // How many levels above `level` the amount `owned` pays for.
    int Affordable(int level, const BigInteger& owned) const;

private:
    eSubTypeResource mResource{};
    std::vector<Band> mBands;
};
