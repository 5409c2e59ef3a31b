/*
 * Moves a symbol's scale by the weight alpha towards its setup scale times the factors mixed from
 * two keys.
 */
#include "engine/components/clip/animation/ScaleTimeline.h"
#include "engine/components/clip/ClipStructure.h"

void ScaleTimeline::apply(ClipStructure& structure, double, double time, std::vector<Ref<Event>>*, double alpha,
                          double) {
    Span span;
    Symbol* symbol = symbolOf(structure);
    if (!symbol || !find(time, span)) return;
    const SymbolData& data = *symbol->getData();
    // Setup scale 2 and factor 3 aim at 6.
    symbol->scaleX += (data.scaleX * span.mix(frames, 1) - symbol->scaleX) * alpha;
    symbol->scaleY += (data.scaleY * span.mix(frames, 2) - symbol->scaleY) * alpha;
}
