#pragma once
#include "engine/components/GCameraController.h"
#include "engine/geom/GPoint.h"

class GMouseInput;

/// Remembers which camera showed what a press met. The screen's later moves and releases, wherever they are, can then be
/// told in the units of that layer.
class PressedLayer {
public:
    PressedLayer() = default;
    explicit PressedLayer(const GMouseInput& press);
    GPoint toWorld(const GMouseInput& input) const;

private:
    WeakRef<GCameraController> _camera;
};
