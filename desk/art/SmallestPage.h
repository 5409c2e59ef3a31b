#pragma once
#include "engine/textures/GMaxRectPacker.h"

/// The smallest page that holds all these pictures, and their places on it: each of its pixels takes memory on every
/// phone. Its size is 0 when they fit on none that phones can take.
struct SmallestPage {
    SmallestPage(std::vector<GPackerRectangle>& places, int padding = 0);
    int width = 0, height = 0;
};
