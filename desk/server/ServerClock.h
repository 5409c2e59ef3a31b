#pragma once
#include "base/Clock.h"
#include <atomic>

/// The server's own clock. The device's may be wrong: the word `clock` of play-throughs puts it forward or back.
struct ServerClock {
    static int64_t utcMilliseconds() { return Clock::utcMilliseconds() - deviceIsAhead; }
    static double utcSeconds() { return double(utcMilliseconds()) / 1000; }
    static int now() { return int(utcMilliseconds() / 1000); } // whole seconds
    static inline std::atomic<int64_t> deviceIsAhead = 0; // milliseconds
};
