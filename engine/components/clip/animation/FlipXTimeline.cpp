/*
 * Sets a symbol's mirroring from pairs of time and 0 or 1. The key in force is written only if it
 * is not older than lastTime; otherwise the symbol keeps what it has. FlipYTimeline differs only
 * in the field it writes.
 */
#include "engine/components/clip/animation/FlipXTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/animation/Animation.h"

void FlipXTimeline::setFrame(int frameIndex, double time, bool flip) {
    frames[size_t(frameIndex) * 2] = time;
    frames[size_t(frameIndex) * 2 + 1] = flip ? 1 : 0;
}

void FlipXTimeline::apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>*, double,
                          double) {
    applyAt(structure, lastTime, time, false);
}

void FlipXTimeline::applyAt(ClipStructure& structure, double lastTime, double time, bool again) {
    Symbol* symbol = symbolOf(structure);
    if (!symbol || frames.empty()) return;
    if (time < frames[0]) {
        // The time fell back to before the first key, so a last key not yet reached is made up
        // for. With keys at 1 and 3, going from 2.5 to 0.2 still applies the key at 3, as 3 >=
        // 2.5. `again` allows just one such extra call.
        if (lastTime > time && !again) applyAt(structure, lastTime, 2147483647, true);
        return;
    }
    bool ended = time >= frames[frames.size() - 2];
    int key = (ended ? getFrameCount() : Animation::binarySearch(frames, time, 2) / 2) - 1;
    double last = lastTime > time ? -1 : lastTime;
    if (frames[size_t(key) * 2] >= last) setFlip(*symbol, frames[size_t(key) * 2 + 1] != 0);
}

void FlipXTimeline::setFlip(Symbol& symbol, bool flip) { symbol.flipX = flip; }

void FlipYTimeline::setFlip(Symbol& symbol, bool flip) { symbol.flipY = flip; }
