// The seed of all dice in a test, so that it takes the same course each time. GTEST_RANDOM_SEED=7 in the environment
// rolls others, to hunt for what fails only with some.
#pragma once

#include <gtest/gtest.h>

inline unsigned TestSeed() {
    return 1 + unsigned(GTEST_FLAG_GET(random_seed));
}
