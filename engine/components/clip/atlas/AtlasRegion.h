#pragma once
#include "engine/components/clip/atlas/AtlasPage.h"
#include <string>
#include <vector>

/// One picture in a text atlas: its rectangle in the page and what was trimmed off around it.
class AtlasRegion : public Object {
public:
    Ref<AtlasPage> page;
    std::string name;
    int x = 0, y = 0, width = 0, height = 0; // in the page
    double u = 0, v = 0, u2 = 0, v2 = 0;
    double offsetX = 0, offsetY = 0;
    int originalWidth = 0, originalHeight = 0;
    int index = 0;
    bool rotate = false; // stored a quarter turn
    std::vector<int> splits, pads; // nine-slice lines; empty without
    WeakRef<GTexture> rendererObject;
};
