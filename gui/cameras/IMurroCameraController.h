#pragma once
#include "engine/GCallback.h"
#include "engine/components/GCameraController.h"

class Class;

/// One of the game's cameras: each layer of the game, from the mine to the popups, is drawn by its own.
class IMurroCameraController {
public:
    virtual ~IMurroCameraController() = default;
    virtual void enableGestureZoom(double minZoom, double maxZoom) = 0; // two fingers zoom between these
    virtual void enable() = 0; // its layer takes input
    virtual void disable() = 0;
    virtual void setZoom(double value, bool storeZoomToStorage) = 0; // the same size on every density of screen
    virtual void clearTouches() = 0;
    virtual void captureMouseInput(GMouseInput& input) = 0;
    virtual void setViewport(double width, double height, bool resize = true) = 0;
    virtual const GViewport& getViewport() const = 0;
    virtual GCamera& getContextCamera() = 0;
    virtual GNode* getNode() const = 0;
    virtual double getZoom() const = 0; // as it is drawn
    virtual void setZoomForce(double value) = 0; // the very scale, without limits
    virtual void evaluateNormalizedView(const GPoint& area, const GPoint& safeArea, const GPoint& safePosition,
                                        bool isOrientationLeft) = 0;
    virtual bool isGestureZoomingInProgress() const = 0; // a moment longer than it lasts
    virtual GCallback0& getZoomChangeCallback() = 0;
};

/// Knows which class of camera this program makes.
class MurroCameraController {
public:
    static const Class& instanceClass(); // the plain one unless the host has another
    static void setInstanceClass(const Class& value);
    /// A new camera on a new node, which the caller hangs into the tree.
    static IMurroCameraController* create(const std::string& nodeName = "");
};

/// A camera without gestures.
class DummyMurroCameraController : public GCameraController, public IMurroCameraController {
public:
    void enableGestureZoom(double, double) override {}
    void enable() override { _enabled = true; }
    void disable() override { _enabled = false; }
    void setZoom(double value, bool) override { setZoomForce(value); }
    void clearTouches() override {}
    void captureMouseInput(GMouseInput& input) override;
    void setViewport(double width, double height, bool resize) override {
        GCameraController::setViewport(width, height, resize);
    }
    const GViewport& getViewport() const override { return GCameraController::getViewport(); }
    GCamera& getContextCamera() override { return GCameraController::getContextCamera(); }
    GNode* getNode() const override { return GCameraController::getNode(); }
    double getZoom() const override { return GCameraController::getContextCamera().scaleX; }
    void setZoomForce(double value) override;
    void evaluateNormalizedView(const GPoint&, const GPoint&, const GPoint&, bool) override {}
    bool isGestureZoomingInProgress() const override { return false; }
    GCallback0& getZoomChangeCallback() override { return _zoomChangeCallback; }

protected:
    bool _enabled = false;
    GCallback0 _zoomChangeCallback;
};
