#pragma once
#include "engine/components/GCamera.h"
#include "engine/components/GComponent.h"
#include "engine/geom/GPoint.h"
#include "engine/geom/GRectangle.h"

class GMouseInput;
class GNode;

/// The part of the world that a camera shows, in units of its design box.
struct GViewport {
    double screenLeft = 0, screenTop = 0, screenRight = 0, screenBottom = 0; // left is negative on wider screens
    double zoom = 1; // screen pixels a unit
    double width = 0, height = 0; // the design box
    double getVisibleWidth() const { return screenRight - screenLeft; }
    double getVisibleHeight() const { return screenBottom - screenTop; }
    /// For a GUI that fills the screen: it counts from its own corner.
    GRectangle getVisibleBounds() const { return {0, 0, getVisibleWidth(), getVisibleHeight()}; }
};

/// Looks at the world from its node. Cameras draw in the order of their making and get input in the reverse order.
class GCameraController : public GComponent {
public:
    void init() override;
    bool isInFront = false; // it draws after all others, those made later too
    GCamera& getContextCamera() { return _contextCamera; }
    const GCamera& getContextCamera() const { return _contextCamera; }
    const GViewport& getViewport() const { return _viewport; }

    /// Zooms so that a box of this size fits whole and centred. With `resize`, a later change of the screen renews
    /// the zoom and the edges.
    void setViewport(double width, double height, bool resize = true);
    void setZoom(double zoom);

    /// Gives an input to the layers that this camera shows; an override that doesn't call it keeps all input away.
    virtual void captureMouseInput(GMouseInput& input);
    virtual void render();
    /// The world's point under a pixel of the screen.
    GPoint screenToWorld(double x, double y) const;
    GPoint worldToScreen(double x, double y) const;

protected:
    void onDispose() override;

private:
    friend class Engine;
    void stageResized();
    void renderNode(GNode& node, int group);
    void captureNode(GNode& node, int group, GMouseInput& input);

    GCamera _contextCamera;
    GViewport _viewport;
    bool _renewsViewport = false;
};
