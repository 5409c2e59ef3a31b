#pragma once
#include "engine/tween/RunningTween.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/device/HostDevice.h"

class GTweenStep;

/// A camera that two fingers or the wheel zoom within limits, at the same size on every density of screen. The zoom of
/// the mine is remembered.
class HostCameraController : public DummyMurroCameraController {
public:
    static inline bool debug = false; // logs each change

    void enableGestureZoom(double minZoom, double maxZoom) override;
    void setZoom(double value, bool storeZoomToStorage) override;
    void setZoomForce(double value) override;
    void clearTouches() override { _diffPrev = 0; }
    void evaluateNormalizedView(const GPoint& area, const GPoint& safeArea, const GPoint& safePosition,
                                bool isOrientationLeft) override;
    bool isGestureZoomingInProgress() const override { return _gestureZoomingInProgress; }
    double normalizeMineZoom(double value) const;
    void onMouseWheel_handler(double delta);

protected:
    void onDispose() override;

private:
    void onZoomGesture_handler(const std::vector<HostTouch>& touches);
    void onScroll(double delta);
    void cancelGestureZoomInProgress() { _gestureZoomingInProgress = false; }
    void saveZoom();
    void show(double scale);

    double _minZoom = 0, _maxZoom = 0;
    double _mineCameraZoomOffset = 1; // asked for last, within the limits
    double _mineCameraNextZoomOffset = 1; // of a pinch that goes on
    double _diffPrev = 0; // between the fingers, a step ago
    bool _gestureZoomEnabled = false, _gestureZoomingInProgress = false;
    double _normalizedViewRatio = 1, _zoomToSave = 0;
    WeakRef<GTweenStep> _saveStep;
    RunningTween _gestureStep;
};
