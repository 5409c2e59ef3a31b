/*
 * Hides or shows a symbol from pairs of time and 0 or 1. With more than one key the time is first
 * looped over the last key's time, while lastTime stays as the track gave it. setHidden then acts
 * only on a change.
 */
#include "engine/components/clip/animation/GHideTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/animation/Animation.h"

void GHideTimeline::setFrame(int frameIndex, double time, bool hidden) {
    frames[size_t(frameIndex) * 2] = time;
    frames[size_t(frameIndex) * 2 + 1] = hidden ? 1 : 0;
}

void GHideTimeline::apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>*, double,
                          double) {
    applyAt(structure, lastTime, time, false);
}

void GHideTimeline::applyAt(ClipStructure& structure, double lastTime, double time, bool again) {
    Symbol* symbol = symbolOf(structure);
    if (!symbol || frames.empty()) return;
    double end = frames[frames.size() - 2];
    if (frames.size() > 2) time = loop(time, end);
    if (time < frames[0]) {
        // The track began anew: what stood at its end still holds.
        if (lastTime > time && !again) applyAt(structure, lastTime, 2147483647, true);
        return;
    }
    double last = time < lastTime ? -1 : lastTime;
    // The search gives the entry where the next key begins. With keys at 0, 1 and 3 and a time of
    // 1.5 that is entry 4, and 4 / 2 - 1 = 1 is the key in force.
    int key = (time > end ? getFrameCount() : Animation::binarySearch(frames, time, 2) / 2) - 1;
    if (key >= 0 && frames[size_t(key) * 2] >= last) setHidden(*symbol, frames[size_t(key) * 2 + 1] != 0);
}

void GHideTimeline::setHidden(Symbol& symbol, bool hidden) {
    // The same key can be applied in many frames; without this check a visible symbol would be
    // reset each time.
    if (symbol.hidden == hidden) return;
    if (!hidden) symbol.resetTimeline();
    symbol.hidden = symbol.ignoreParentVisibility = hidden;
}
