#pragma once
#include "engine/components/GComponent.h"
#include "engine/geom/GRectangle.h"

class GCamera;
class GMouseInput;

/// A component that draws. An exception from `render` costs it its picture for the frame, nothing else.
class GRenderable : public GComponent {
public:
    /// Draws at the node's world place. With `useMatrix` the node's world matrix counts, not its separate values.
    virtual void render(GCamera& camera, bool useMatrix) = 0;
    /// The area it covers, in the node's own units; false if it has none.
    virtual bool getBounds(GRectangle& bounds) const { return false; }
    virtual bool hitTest(double x, double y) const;
    /// Takes a pointer event for this component or what is in it. Marks the input as captured when something was hit.
    virtual void captureMouseInput(GMouseInput& input);
};
