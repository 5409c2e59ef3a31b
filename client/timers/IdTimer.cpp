/*
 * Timers stand in one vector in the order they were added; processTick() takes the elapsed time
 * off each and calls those that are due. During a tick entries are not erased but marked with id
 * 0, which keeps the walk's indexes right, and the marked ones are swept out when the outermost
 * tick ends.
 */
#include "client/timers/IdTimer.h"
#include <algorithm>

namespace {

struct Timer {
    int id, delay;
    double delayLeft;
    bool repeat;
    Callback<> callback;
};

int idCounter = 1; // never used again while the game runs
std::vector<Timer> timers;
bool ticking = false;

} // namespace

int IdTimer::add(const Callback<>& callback, int delay, bool repeat) {
    timers.push_back({idCounter, delay, double(delay), repeat, callback});
    return idCounter++;
}

int IdTimer::setTimeout(const Callback<>& callback, int delay) { return add(callback, delay, false); }
int IdTimer::setInterval(const Callback<>& callback, int delay) { return add(callback, delay, true); }

void IdTimer::clearTimeout(int id) {
    auto found = std::find_if(timers.begin(), timers.end(), [&](const Timer& t) { return t.id == id; });
    if (found == timers.end()) return;
    if (ticking) found->id = 0; // the walk goes on by places
    else timers.erase(found);
}

void IdTimer::processTick(double delta) {
    struct Tick {
        // A callback may itself run a tick. Only the one that found `ticking` off resets it and
        // sweeps, even when a callback throws.
        bool outer = !std::exchange(ticking, true);
        ~Tick() {
            if (!outer) return;
            ticking = false;
            std::erase_if(timers, [](const Timer& t) { return t.id == 0; });
        }
    } tick;
    for (size_t i = 0; i < timers.size(); ++i) { // reaches those that callbacks add
        Timer& timer = timers[i];
        if (!timer.id) continue;
        timer.delayLeft -= delta;
        if (timer.delayLeft > 0) continue;
        // Time overrun is not carried over: with a delay of 100 and a delta of 250 an interval
        // runs once, then waits 100 again.
        timer.delayLeft = timer.delay;
        // The copy and the cleared id must come before the call: a callback that adds a timer can
        // move the vector, and `timer` then refers to nothing.
        Callback<> callback = timer.callback;
        if (!timer.repeat || !callback) timer.id = 0;
        callback();
    }
}

int IdTimer::getCount() {
    return int(std::count_if(timers.begin(), timers.end(), [](const Timer& t) { return t.id != 0; }));
}

void IdTimer::clearAll() {
    for (Timer& timer : timers) timer.id = 0;
    if (!ticking) timers.clear();
}
