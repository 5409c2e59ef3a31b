#pragma once
#include "engine/GCallback.h"
#include "engine/geom/GRectangle.h"
#include <functional>

class GCameraController;
class GMouseInput;
class IMurroCameraController;

/// Pans the mine or the city when the player drags anywhere on the screen. There is one at a time.
class CameraDragManager : public Object {
public:
    static inline bool enabled = true; // off: a press starts no drag
    /// The game's answer to whether a popup covers the screen.
    static std::function<bool()> isPopupVisible;

    /// Makes the manager drag this camera, starting at (x, y). A pinch of `cameraDisablingDrag` ends a drag.
    static CameraDragManager* apply(IMurroCameraController* cameraController, const GRectangle& bounds, double x = 0,
                                    double y = 0, IMurroCameraController* cameraDisablingDrag = nullptr);
    static void updateBounds(const GRectangle& bounds);
    static void moveInside(); // when the bounds have become smaller
    static void disposeInstance();

    CameraDragManager* setPopupVisibleStopsDrag(bool value) { return _popupVisibleStopsDrag = value, this; }
    void setAutoPan(bool value) { _autoPan = value; } // glides on after the release
    /// How far the camera moves before its listeners hear of it; 0: each step.
    void setListenForPositionChangeDiff(double diff) { _listeningForPositionChangeDiff = diff; }
    GCallback0& getListerForPositionChangeCallback() { return _listeningForPositionChangeCallback; }
    void setPosition(double x, double y); // kept within the bounds

    CameraDragManager();

protected:
    void onDispose() override;

private:
    const GCameraController* land() const;
    void canvasMouse_handler(const GMouseInput& input);
    void handleMouseUp();
    void afterDrag_handler();

    WeakRef<IMurroCameraController> _camera, _cameraDisablingDrag;
    bool _mouseDown = false, _dragging = false, _autoPan = false, _popupVisibleStopsDrag = false;
    double _movedMouseX = 0, _movedMouseY = 0, _previousMouseX = 0, _previousMouseY = 0, _mouseSpeedX = 0,
           _mouseSpeedY = 0, _pressedZoom = 0;
    GRectangle _bounds;
    double _listeningForPositionChangeDiff = -1, _lastPositionX = 0, _lastPositionY = 0;
    GCallback0 _listeningForPositionChangeCallback;
};
