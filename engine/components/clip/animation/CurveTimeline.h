#pragma once
#include "engine/components/clip/animation/PausedTimeline.h"
#include <vector>

/// Base of the timelines that ease from key to key. The table of a key's curve is worked out when it is read.
class CurveTimeline : public PausedTimeline {
public:
    static constexpr int LINEAR = 0, STEPPED = 1, BEZIER = 2;
    static constexpr int BEZIER_SEGMENTS = 10, BEZIER_SIZE = BEZIER_SEGMENTS * 2 - 1;

    /// `width` is the number of entries a key has in `frames`.
    CurveTimeline(int frameCount, int width);
    int getFrameCount() const { return int(curves.size()) / BEZIER_SIZE + 1; }
    void setLinear(int frameIndex);
    void setStepped(int frameIndex);
    /// The inner control points of a Bezier curve from (0, 0) to (1, 1).
    void setCurve(int frameIndex, double cx1, double cy1, double cx2, double cy2);
    double getCurvePercent(int frameIndex, double percent) const;

protected:
    /// Between which keys a time lies: `previous` and `next` are places in `frames`, equal from the last key on.
    struct Span {
        size_t previous, next;
        double percent; // eased
        double mix(const std::vector<double>& frames, size_t value) const {
            return frames[previous + value] + (frames[next + value] - frames[previous + value]) * percent;
        }
    };
    bool find(double time, Span& span) const; // false before the first key
    /// The time that counts for this timeline, its pause and its own loop included.
    double localTime(const ClipStructure& structure, double time, bool loopsAtTheEndToo = false);
    void setFrameValues(int frameIndex, std::initializer_list<double> values);
    void onDispose() override;

private:
    std::vector<double> curves;
    int _width;
};
