#pragma once
#include <string>

/// Numbers that the game server finds too: the same key always gives the same one. What a tile holds, which treasure
/// lies in an area and what a caravan brings is worked out from them on both sides.
class CustomRandom {
public:
    static constexpr int M1 = 32749, M2 = 65521, C1 = 12345, C2 = 54321; // the server counts with the same
    static constexpr int TILE_ROW = 997;
    static double RND(double key);
    static double tileRND(double key, int x, int y, int shift);
};

/// Chance for what need not agree with anybody.
class RandomUtil {
public:
    static constexpr int INT_MIN_VALUE = -2147483647 - 1, INT_MAX_VALUE = 2147483647;
    static int getRandomInt(int min, int max); // from min up to, but without, max
    static int getRandomId() { return getRandomInt(0, INT_MAX_VALUE); }
    static std::string generateRandomIntHex(); // eight digits
};
