// The program's shared random generator. A test that seeds it sees the same fight each time. Ids and keys need
// RandomBytes instead, which is unpredictable.
#pragma once

#include <cstdint>
#include <random>

struct Random {
    // Seeds the generator. Without this call the numbers differ from run to run.
    static void Seed(uint64_t seed);
    // A whole number from min up to, but not including, max. Returns min if the range is empty.
    static int Range(int min, int max);
    // A real number between min and max.
    static float Range(float min, float max);
    // For std::shuffle and the distributions of the standard library.
    static std::mt19937_64& Generator();
};
