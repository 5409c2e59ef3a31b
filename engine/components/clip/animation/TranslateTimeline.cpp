/*
 * Moves a symbol by the weight alpha towards its setup place plus the offset mixed from two keys.
 */
#include "engine/components/clip/animation/TranslateTimeline.h"
#include "engine/components/clip/ClipStructure.h"

void TranslateTimeline::apply(ClipStructure& structure, double, double time, std::vector<Ref<Event>>*, double alpha,
                              double) {
    Span span;
    Symbol* symbol = symbolOf(structure);
    if (!symbol || !find(time, span)) return;
    const SymbolData& data = *symbol->getData();
    // Setup 100 and offset 10 aim at 110.
    symbol->x += (data.x + span.mix(frames, 1) - symbol->x) * alpha;
    symbol->y += (data.y + span.mix(frames, 2) - symbol->y) * alpha;
}
