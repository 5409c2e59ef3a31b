/*
 * Keeps keys with their easing tables and turns a time into two keys and an eased share between
 * them. frames has `width` entries for a key, the time first; curves has one block for each gap
 * between keys, so one fewer than there are keys. A derived timeline can pass the result of
 * localTime to find and mix its values with the Span it gets.
 */
#include "engine/components/clip/animation/CurveTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/animation/Animation.h"
#include <algorithm>

// New blocks are filled with 0, which is LINEAR, so a key whose curve is never set eases evenly.
CurveTimeline::CurveTimeline(int frameCount, int width)
    : curves(size_t(std::max(0, frameCount - 1)) * BEZIER_SIZE), _width(width) {
    frames.resize(size_t(frameCount) * size_t(width));
}

// More values than `width` would run into the next key.
void CurveTimeline::setFrameValues(int frameIndex, std::initializer_list<double> values) {
    std::ranges::copy(values, frames.begin() + frameIndex * _width);
}

// The last key eases to nothing and has no entry in the table.
void CurveTimeline::setLinear(int frameIndex) {
    if (size_t(frameIndex) * BEZIER_SIZE < curves.size()) curves[size_t(frameIndex) * BEZIER_SIZE] = LINEAR;
}

void CurveTimeline::setStepped(int frameIndex) {
    if (size_t(frameIndex) * BEZIER_SIZE < curves.size()) curves[size_t(frameIndex) * BEZIER_SIZE] = STEPPED;
}

// Works out nine points, at steps of 0.1 along the curve, by adding up differences instead of
// computing the cubic each time. dfx is the step to the next point, ddfx the change of that step
// and dddfx the constant change of ddfx. Control points (1/3, 1/3) and (2/3, 2/3) make the last
// two 0 and the points 0.1, 0.2 and so on up to 0.9.
void CurveTimeline::setCurve(int frameIndex, double cx1, double cy1, double cx2, double cy2) {
    size_t i = size_t(frameIndex) * BEZIER_SIZE;
    if (i >= curves.size()) return;
    const double step = 1.0 / BEZIER_SEGMENTS, step2 = step * step, step3 = step2 * step;
    const double pre1 = 3 * step, pre2 = 3 * step2, pre4 = 6 * step2, pre5 = 6 * step3;
    double tmp1x = cx2 - 2 * cx1, tmp1y = cy2 - 2 * cy1;
    double tmp2x = 3 * (cx1 - cx2) + 1, tmp2y = 3 * (cy1 - cy2) + 1;
    double dfx = cx1 * pre1 + tmp1x * pre2 + tmp2x * step3, dfy = cy1 * pre1 + tmp1y * pre2 + tmp2y * step3;
    double ddfx = tmp1x * pre4 + tmp2x * pre5, ddfy = tmp1y * pre4 + tmp2y * pre5;
    double dddfx = tmp2x * pre5, dddfy = tmp2y * pre5;
    double x = dfx, y = dfy;
    curves[i] = BEZIER;
    for (size_t end = i + BEZIER_SIZE, at = i + 1; at < end; at += 2) {
        curves[at] = x;
        curves[at + 1] = y;
        dfx += ddfx;
        dfy += ddfy;
        ddfx += dddfx;
        ddfy += dddfy;
        x += dfx;
        y += dfy;
    }
}

double CurveTimeline::getCurvePercent(int frameIndex, double percent) const {
    percent = std::clamp(percent, 0.0, 1.0);
    size_t i = size_t(frameIndex) * BEZIER_SIZE;
    if (i >= curves.size() || curves[i] == LINEAR) return percent;
    if (curves[i] == STEPPED) return 0;
    double x = 0, y = 0;
    for (size_t at = i + 1; at < i + BEZIER_SIZE; at += 2) {
        double fromX = x, fromY = y;
        x = curves[at];
        y = curves[at + 1];
        // The first point at or beyond percent closes the segment. Between (0.2, 0.05) and (0.3,
        // 0.15), a percent of 0.25 gives 0.05 + 0.1 * 0.05 / 0.1 = 0.1.
        if (x >= percent) return x == fromX ? y : fromY + (y - fromY) * (percent - fromX) / (x - fromX);
    }
    // Beyond the ninth point a straight line leads to (1, 1). x is below percent here, and percent
    // is at most 1, so the divisor is not 0.
    return y + (1 - y) * (percent - x) / (1 - x);
}

bool CurveTimeline::find(double time, Span& span) const {
    size_t width = size_t(_width);
    if (frames.empty() || time < frames[0]) return false;
    size_t last = frames.size() - width;
    if (time >= frames[last]) {
        span = {last, last, 0};
        return true;
    }
    size_t next = size_t(Animation::binarySearch(frames, time, _width)), previous = next - width;
    // For keys at 0 and 2, a time of 0.5 gives 1 - (-1.5 / -2) = 0.25, the share of the gap that
    // has passed before easing.
    double percent = 1 - (time - frames[next]) / (frames[previous] - frames[next]);
    span = {previous, next, getCurvePercent(int(previous / width), percent)};
    return true;
}

double CurveTimeline::localTime(const ClipStructure& structure, double time, bool loopsAtTheEndToo) {
    const Symbol* symbol = symbolOf(structure);
    if (!symbol || frames.empty()) return -1;
    double local = hiddenCheck(*symbol, time);
    return frames.size() > 2 ? loop(local, frames[frames.size() - size_t(_width)], loopsAtTheEndToo) : local;
}

void CurveTimeline::onDispose() {
    curves.clear();
    PausedTimeline::onDispose();
}
