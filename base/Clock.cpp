/*
 * Answers either from the system's clocks or, once `useSteps` was called, from two millisecond
 * counters that move only by hand. `step` advances both, `correct` only the date, and `useSystem`
 * leaves the counters as they are.
 */
#include "base/Clock.h"
#include <chrono>
#include <ctime>

namespace {
bool stepped = false;
// Kept as doubles so that fractions add up: two steps of 0.5 make one whole millisecond.
double steppedUtc = 0, steppedSinceStart = 0;
const auto started = std::chrono::steady_clock::now();
} // namespace

int64_t Clock::utcMilliseconds() {
    if (stepped) return int64_t(steppedUtc);
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

double Clock::sinceStart() {
    if (stepped) return steppedSinceStart / 1000;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - started).count();
}

int Clock::timeZoneOffset() {
    if (stepped) return 0;
    std::time_t now = std::time_t(utcMilliseconds() / 1000);
    std::tm local{};
    localtime_r(&now, &local);
    // `tm_gmtoff` is in seconds, so 7200 gives 120 minutes.
    return int(local.tm_gmtoff / 60);
}

void Clock::useSteps(int64_t utc) {
    stepped = true;
    steppedUtc = double(utc);
    steppedSinceStart = 0;
}

void Clock::step(double milliseconds) {
    steppedUtc += milliseconds;
    steppedSinceStart += milliseconds;
}

void Clock::correct(double milliseconds) { steppedUtc += milliseconds; }
void Clock::useSystem() { stepped = false; }
bool Clock::isStepped() { return stepped; }
