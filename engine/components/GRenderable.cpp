/*
 * Hits are tested against the bounding rectangle alone, and input that is already captured is left
 * as it is.
 */
#include "engine/components/GRenderable.h"
#include "engine/input/GMouseInput.h"

bool GRenderable::hitTest(double x, double y) const {
    GRectangle bounds;
    return getBounds(bounds) && bounds.contains(x, y);
}

void GRenderable::captureMouseInput(GMouseInput& input) {
    if (!input.captured && hitTest(input.localX, input.localY)) input.captured = true;
}
