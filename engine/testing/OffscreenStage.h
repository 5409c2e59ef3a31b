#pragma once
#include "engine/textures/GBitmap.h"
#include <string>

/// A picture without a display, for tests: brings the engine up with a GL context of its own, or tells that this
/// machine has none. All that it showed is gone when it ends.
class OffscreenStage {
public:
    OffscreenStage(int width, int height);
    ~OffscreenStage();
    bool works() const { return _gl; }
    Ref<GBitmap> frame(double milliseconds = 16); // one frame of the engine, and what it shows

private:
    void* _window = nullptr;
    void* _gl = nullptr;
};
