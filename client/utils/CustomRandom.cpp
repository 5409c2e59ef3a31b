/*
 * Repeatable numbers come from two remainders that are multiplied and reduced ten times over; the
 * other helpers draw from Random.
 */
#include "client/utils/CustomRandom.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include <cmath>

double CustomRandom::RND(double key) {
    double a = std::fmod(key, M1), b = std::fmod(key, M2);
    for (int i = 0; i < 10; ++i) {
        // The factors stay below M1 and M2, so the product stays below 2145747229, which a double
        // holds exactly.
        double product = a * b;
        a = std::fmod(product + C1, M1);
        b = std::fmod(product + C2, M2);
    }
    return a * M1 + b;
}

double CustomRandom::tileRND(double key, int x, int y, int shift) {
    // For y 2 and x 5 the key grows by 2 * 997 + 5 = 1999, plus the shift.
    return truncToInt(RND(double(wrapMultiply(y, TILE_ROW)) + key + x + shift));
}

int RandomUtil::getRandomInt(int min, int max) {
    return min + int(std::floor(Random::next() * wrapSubtract(max, min)));
}

std::string RandomUtil::generateRandomIntHex() {
    static const char* const digits = "0123456789ABCDEF";
    int id = getRandomId();
    std::string text;
    // Highest four bits first, leading zeros kept: 255 gives "000000FF".
    for (int shift = 28; shift >= 0; shift -= 4) text += digits[id >> shift & 15];
    return text;
}
