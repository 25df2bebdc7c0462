// Numbers of the battle that no designer tunes.
#pragma once

struct InGameEnvironmentValue {
    // What 100% is where the damage and the stats are computed in whole numbers.
    static constexpr int DAMAGE_COMPUTE_FACTOR = 100000;
};
