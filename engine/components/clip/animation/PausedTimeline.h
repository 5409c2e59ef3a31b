#pragma once
#include "engine/components/clip/animation/Timeline.h"
#include <vector>

class Symbol;

/// Base of timelines with a time of their own: they stand at their beginning while their symbol is hidden, start again
/// when it shows, and repeat after their last key, whatever the animation's length.
class PausedTimeline : public Timeline {
public:
    int getSymbolIndex() const override { return symbolIndex; }
    int symbolIndex = -1;
    std::vector<double> frames; // keys in a row; each begins with its time

protected:
    Symbol* symbolOf(const ClipStructure& structure) const; // null: removed, or never there
    /// The track's time as seconds since the symbol was last seen to show; 0 while it is hidden.
    double hiddenCheck(const Symbol& symbol, double time);
    static double loop(double time, double length, bool atTheEndToo = false);
    static double roundTime(double seconds); // to the nearest millisecond, halves up
    void onDispose() override;

private:
    bool hidden = false;
    double shownSince = 0; // in the track's time
};
