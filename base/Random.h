#pragma once
#include <cstdint>

/// Chance for looks and movements. Seeded by hand, a session repeats exactly. Whatever the server must find too has a
/// generator of its own.
class Random {
public:
    static double next(); // from 0 up to, but without, 1
    static double between(double low, double high) { return low + (high - low) * next(); }
    static int below(int count) { return int(next() * count); } // 0 to count - 1
    static void seed(uint64_t value);
};
