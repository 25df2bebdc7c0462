// Every roll of the program comes from one generator: a test that seeds it sees the same fight each time. Ids and keys
// need RandomBytes instead, which nobody can foresee.
#pragma once

#include <cstdint>
#include <random>

struct Random {
    // Starts the rolls over from this seed; without a call they differ from run to run.
    static void Seed(uint64_t seed);
    // A whole number from min up to, not including, max; min when there is none between.
    static int Range(int min, int max);
    // A real number between min and max.
    static float Range(float min, float max);
    // For std::shuffle and the distributions of the standard library.
    static std::mt19937_64& Generator();
};
