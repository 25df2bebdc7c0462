// Numbers of the battle that no designer tunes.
#pragma once

#include <cstdint>

#include "engine/math/Math.h"

struct InGameEnvironmentValue {
    // Scale factors for fixed-point arithmetic: chances, rates and damages are computed as integers.
    static constexpr int64_t HUNDRED_COMPUTE_FACTOR_LONG = 100;
    static constexpr int DAMAGE_COMPUTE_FACTOR = 100000;
    static constexpr int TEN_THOUSAND_COMPUTE_FACTOR = 10000;
    static constexpr int THOUSAND_COMPUTE_FACTOR = 1000;
    static constexpr int HUNDRED_COMPUTE_FACTOR = 100;
    static constexpr int INVALID_INT = -1;

    static constexpr float HUNDRED_COMPUTE_FACTOR_FLOAT = 0.01f;
    static constexpr float MILLI_COMPUTE_FACTOR_FLOAT = 0.001f;
    static constexpr float THOUSAND_COMPUTE_FACTOR_FLOAT = 0.0001f;  // a ten-thousandth, whatever its name says
    static constexpr double HUNDRED_COMPUTE_FACTOR_DOUBLE = 0.01;

    // Where dead monsters wait to be used again.
    static inline const Vec3 INIT_GEN_POS;
    static constexpr int MAX_PLAYER = 5;   // four heroes and the butler
    static constexpr float GC_TIME = 600;  // seconds
};
