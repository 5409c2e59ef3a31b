#include "base/Random.h"
#include <random>

static uint64_t state = std::random_device{}() | 1u;

void Random::seed(uint64_t value) { state = value; }

double Random::next() {
    // SplitMix64: quick, and good for every seed
    uint64_t z = state += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return double((z ^ (z >> 31)) >> 11) * 0x1.0p-53;
}
