#pragma once
#include "engine/geom/GRectangle.h"

/// Settings that hold for all clips.
struct GClipConfig {
    static constexpr bool yDown = true; // the engine's y grows downwards, a clip's upwards
    static constexpr bool useExactTime = true; // off: every frame counts as 0.02 s
    static constexpr GRectangle defaultBoundsRect{0, 0, 200, 200};
};
