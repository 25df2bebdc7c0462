#include "engine/math/Random.h"

std::mt19937_64& Random::Generator() {
    static std::mt19937_64 generator(std::random_device{}());
    return generator;
}

void Random::Seed(uint64_t seed) {
    Generator().seed(seed);
}

int Random::Range(int min, int max) {
    return max <= min ? min : std::uniform_int_distribution(min, max - 1)(Generator());
}

float Random::Range(float min, float max) {
    // The 24 bits that a float holds; the standard library's own way computes logarithms for each roll.
    return min + (max - min) * float(Generator()() >> 40) * 0x1p-24f;
}
