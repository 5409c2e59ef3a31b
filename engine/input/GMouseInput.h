#pragma once
#include "base/Object.h"
#include <string>

/// One pointer event as its handler sees it; a handler may keep its copy.
class GMouseInput {
public:
    static constexpr const char* DOWN = "mouseDown";
    static constexpr const char* MOVE = "mouseMove";
    static constexpr const char* UP = "mouseUp";
    static constexpr const char* CLICK = "click";
    static constexpr const char* OVER = "mouseOver";
    static constexpr const char* OUT = "mouseOut";

    std::string type;
    WeakRef<Object> target; // whose handler runs: a node or an element
    WeakRef<Object> dispatcher; // the innermost one that was hit
    double contextX = 0, contextY = 0; // pixels of the screen
    double worldX = 0, worldY = 0; // units of the layer that was hit
    double localX = 0, localY = 0; // relative to the target
    bool buttonDown = false;
    bool cancelled = false; // an "up" or "out" that ends drags, but is no tap
    bool captured = false; // once set it stays set: nothing below gets the event
};
