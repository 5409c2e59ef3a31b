/*
 * Steps a frame index through a row of pictures by elapsed time. setFrames and gotoFrame place the
 * index, advance moves it and brings it back inside the row, and getCurrentTexture reads it
 * without a further range check.
 */
#include "engine/components/GFrameAnimation.h"
#include <algorithm>

bool GFrames::advance(double delta, int count) {
    if (!playing || count < 2 || speed <= 0) return false;
    time += delta;
    int before = current;
    // Only whole frames count: at speed 40 a time of 100 gives 2 steps, and the 20 left over wait
    // for the next call.
    for (int steps = int(time / speed); steps > 0 && playing; --steps) {
        current += reversed ? -1 : 1;
        if (current >= 0 && current < count) continue;
        bool atEnd = current >= count;
        if (yoyo) { // turns round; one that doesn't repeat ends back at its start
            current = atEnd ? count - 2 : 1;
            reversed = atEnd;
            if (!atEnd && !repeatable) {
                current = 0;
                playing = false;
            }
        } else if (repeatable) {
            current = atEnd ? 0 : count - 1;
        } else {
            current = atEnd ? count - 1 : 0;
            playing = false;
        }
    }
    time -= int(time / speed) * speed;
    return current != before;
}

void GFrameAnimation::setFrames(const std::vector<GTexture*>& frames) {
    _frames.assign(frames.begin(), frames.end());
    _course.current = 0;
    _course.time = 0;
    _course.playing = frames.size() > 1;
}

GTexture* GFrameAnimation::getCurrentTexture() const {
    return _frames.empty() ? nullptr : _frames[size_t(_course.current)].get();
}

void GFrameAnimation::gotoFrame(int frame) {
    // An empty row gives the range 0 to 0; without the max its upper end would be -1, which clamp
    // doesn't allow.
    _course.current = std::clamp(frame, 0, std::max(0, getFrameCount() - 1));
    _course.time = 0;
}
