#pragma once
#include <cstdint>
#include <string>

/// The only clock. It shows the system's time, or one that is stepped by hand, so that a whole session can run as fast
/// as the machine allows.
class Clock {
public:
    static int64_t utcMilliseconds(); // since 1970
    static double utcSeconds() { return double(utcMilliseconds()) / 1000; }
    static double sinceStart(); // seconds, never backwards
    static int timeZoneOffset(); // minutes east of Greenwich

    static void useSteps(int64_t utcMilliseconds);
    static void step(double milliseconds);
    static void correct(double milliseconds); // only the date jumps: somebody has put the clock right
    static void useSystem();
    static bool isStepped();
};
