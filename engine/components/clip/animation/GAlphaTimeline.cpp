/*
 * Writes a symbol's eased alpha and leaves it alone before the first key. Halfway between keys of
 * 100 and 50 with linear easing, 75 percent becomes 0.75 times `alpha`.
 */
#include "engine/components/clip/animation/GAlphaTimeline.h"
#include "engine/components/clip/ClipStructure.h"

void GAlphaTimeline::apply(ClipStructure& structure, double, double time, std::vector<Ref<Event>>*, double alpha,
                           double) {
    Span span;
    Symbol* symbol = symbolOf(structure);
    if (!symbol || !find(localTime(structure, time), span)) return;
    symbol->alphaAnimated = true;
    symbol->alpha = span.mix(frames, 1) / 100 * alpha;
}
