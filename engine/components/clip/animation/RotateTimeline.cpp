/*
 * Turns a symbol towards its setup rotation plus the angle between two keys, taking the shorter
 * way both between the keys and from the present rotation.
 */
#include "engine/components/clip/animation/RotateTimeline.h"
#include "engine/components/clip/ClipStructure.h"
#include <cmath>

/// Into -180 to 180 degrees.
static double shortWay(double degrees) {
    if (std::abs(degrees) > 3600) degrees = std::fmod(degrees, 360);
    while (degrees > 180) degrees -= 360;
    while (degrees < -180) degrees += 360;
    return degrees;
}

void RotateTimeline::apply(ClipStructure& structure, double, double time, std::vector<Ref<Event>>*, double alpha,
                           double) {
    Span span;
    Symbol* symbol = symbolOf(structure);
    if (!symbol || !find(time, span)) return;
    double from = frames[span.previous + 1];
    // From 170 to -170 the step of -340 becomes 20, so halfway the angle is 180.
    double angle = from + shortWay(frames[span.next + 1] - from) * span.percent;
    symbol->rotation += shortWay(symbol->getData()->rotation + angle - symbol->rotation) * alpha;
}
