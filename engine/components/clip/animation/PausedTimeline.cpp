/*
 * Turns a track's time into a timeline's own: hiddenCheck restarts the clock when the symbol
 * reappears, and loop wraps a time by a given length.
 */
#include "engine/components/clip/animation/PausedTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include <algorithm>
#include <cmath>

Symbol* PausedTimeline::symbolOf(const ClipStructure& structure) const {
    if (symbolIndex < 0 || size_t(symbolIndex) >= structure.symbols.size()) return nullptr;
    return structure.symbols[size_t(symbolIndex)].get();
}

double PausedTimeline::hiddenCheck(const Symbol& symbol, double time) {
    if (symbol.hidden) {
        hidden = true;
        return 0;
    }
    if (hidden) {
        hidden = false;
        shownSince = std::max(0.0, time);
    }
    double local = time - shownSince;
    if (local < 0) local = shownSince = 0; // the track went back to its start
    return roundTime(local);
}

// Without atTheEndToo only the first arrival at the end is kept: with length 1, time 1 stays 1,
// but 2 gives 0 and 2.5 gives 0.5.
double PausedTimeline::loop(double time, double length, bool atTheEndToo) {
    if (length <= 0 || time < length || (time == length && !atTheEndToo)) return time;
    return time - length * std::floor(time / length);
}

double PausedTimeline::roundTime(double seconds) { return std::floor(seconds * 1000 + 0.5) / 1000; }

void PausedTimeline::onDispose() {
    frames.clear();
    Timeline::onDispose();
}
