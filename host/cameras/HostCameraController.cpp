/*
 * Turns pinches, wheel steps and direct calls into the scale of one camera. Gestures arrive from
 * the native stage once enableGestureZoom() has subscribed, and go through setZoom(), which limits
 * the value, adapts it to the screen's density, plans the saving and lets show() apply it. The
 * offset kept between steps is the zoom before the density factor; the camera holds the scale
 * after it.
 */
#include "host/cameras/HostCameraController.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/stage/HostNativeStage.h"
#include <algorithm>
#include <cmath>

static const Register<HostCameraController, DummyMurroCameraController> registered("HostCameraController");

namespace {
constexpr double UNITS_PER_CENTIMETRE = 60; // at zoom 1
constexpr double SAVE_DELAY = 2, GESTURE_ECHO = 0.1; // seconds
} // namespace

void HostCameraController::enableGestureZoom(double minZoom, double maxZoom) {
    HostNativeStage* stage = HostNativeStage::instance();
    // Handlers are added once, and later calls only change the limits. Without a stage the flag
    // stays false, so a later call can still subscribe.
    if (!_gestureZoomEnabled && stage) {
        _gestureZoomEnabled = true;
        stage->onTouches.add(bind(this, &HostCameraController::onZoomGesture_handler));
        stage->onMouseScrollDelta.add(bind(this, &HostCameraController::onScroll));
    }
    _minZoom = minZoom;
    _maxZoom = maxZoom;
}

void HostCameraController::onDispose() {
    if (HostNativeStage* stage = _gestureZoomEnabled ? HostNativeStage::instance() : nullptr) {
        stage->onTouches.remove(bind(this, &HostCameraController::onZoomGesture_handler));
        stage->onMouseScrollDelta.remove(bind(this, &HostCameraController::onScroll));
    }
    _gestureZoomEnabled = false;
    // A save still waiting is aborted and done at once, so it can't fire after disposal.
    if (_saveStep) { // the last change isn't lost with the camera
        _saveStep->abort();
        saveZoom();
    }
    DummyMurroCameraController::onDispose();
}

double HostCameraController::normalizeMineZoom(double value) const {
    return _gestureZoomEnabled ? std::min(std::max(value, _minZoom), _maxZoom) : value;
}

void HostCameraController::show(double scale) {
    if (debug) MurroError::info("Zoom: " + formatNumber(getZoom()) + " -> " + formatNumber(scale));
    GCamera& camera = getContextCamera();
    camera.scaleX = camera.scaleY = scale;
    _zoomChangeCallback.dispatch();
}

void HostCameraController::setZoom(double value, bool storeZoomToStorage) {
    _mineCameraZoomOffset = normalizeMineZoom(value);
    double dpi = Capabilities::instance() ? Capabilities::instance()->screenDPI() : 0;
    // Pixels per centimetre over 60: at 320 DPI that is about 126 / 60, so zoom 1 becomes a scale
    // of about 2.1. An unknown density, 0, leaves the zoom as it is.
    double scale = _mineCameraZoomOffset * (dpi != 0 ? dpi / 2.54 / UNITS_PER_CENTIMETRE : 1);
    // Written as a negation so that NaN is refused along with zero and negative scales.
    if (!(scale > 0)) {
        MurroError::warning("HostCameraControoler.setZoom failed",
                            "new_zoom: " + formatNumber(scale) + " DPI: " + formatNumber(dpi));
        return;
    }
    if (scale == getZoom() || !std::isfinite(scale)) return;
    if (storeZoomToStorage) {
        // Each change restarts the two seconds, so a long pinch is written once, after it rests.
        // The value kept is free of the density factor.
        if (_saveStep) _saveStep->abort();
        _zoomToSave = value;
        _saveStep = GTween::delay(SAVE_DELAY, bind(this, &HostCameraController::saveZoom));
    }
    show(scale);
}

void HostCameraController::saveZoom() {
    // Stored as whole thousandths: 1.25 becomes 1250.
    PersistentStorageService::instance().setInt("zoom_in_mine", roundHalfUp(_zoomToSave * 1000));
}

void HostCameraController::setZoomForce(double value) {
    // Goes round the limits, the density and the saving. The offset isn't touched, so the next
    // pinch or wheel step starts from the one set before.
    if (std::isfinite(value) && value > 0) show(value);
    else
        MurroError::warning("HostCameraController.setZoomForce", "Ignoring invalid zoom value: " + formatNumber(value));
}

void HostCameraController::onMouseWheel_handler(double delta) {
    GCamera& camera = getContextCamera();
    camera.scaleX = camera.scaleY = camera.scaleX + delta * 0.1 * camera.scaleX;
    _zoomChangeCallback.dispatch();
}

/// What a popup hides stays as it was.
static bool isCovered() { return CameraDragManager::isPopupVisible && CameraDragManager::isPopupVisible(); }

/// A wheel turns as fingers pinch: within the same limits, and remembered.
void HostCameraController::onScroll(double delta) {
    // The clamp keeps one event's factor between 0.5 and 1.5, so a wild delta can't bring the zoom
    // to zero or below.
    if (_enabled && !isCovered() && delta != 0)
        setZoom(_mineCameraZoomOffset * (1 + std::clamp(delta, -5.0, 5.0) * 0.1), true);
}

void HostCameraController::onZoomGesture_handler(const std::vector<HostTouch>& touches) {
    if (!_gestureZoomEnabled || !_enabled || isCovered() || touches.size() < 2) return;
    const HostTouch &first = touches[0], &second = touches[1];
    auto either = [&](HostTouch::Phase phase) { return first.phase == phase || second.phase == phase; };
    double distance = std::hypot(first.x - second.x, first.y - second.y);
    // A finger that lands gives a new base distance; measuring against the old pair would make the
    // zoom jump.
    if (either(HostTouch::BEGAN)) {
        _diffPrev = distance;
        _mineCameraNextZoomOffset = _mineCameraZoomOffset;
    } else if (!either(HostTouch::ENDED)) {
        if (!either(HostTouch::MOVED)) return;
        // After clearTouches() the current distance becomes the base, and this step changes
        // nothing.
        if (_diffPrev == 0) _diffPrev = distance;
        if (_diffPrev == 0) return; // both fingers on one point say nothing yet
        // The relative growth is added: fingers going from 200 to 220 apart turn 1 into 1.1.
        // Limiting the running value here lets a pinch that went past a limit take effect as soon
        // as it turns back.
        _mineCameraNextZoomOffset = normalizeMineZoom(distance / _diffPrev - 1 + _mineCameraNextZoomOffset);
        _diffPrev = distance;
        setZoom(_mineCameraNextZoomOffset, true);
    } else {
        // Raised when a finger lifts, and lowered by the delayed call 0.1 seconds later.
        _gestureZoomingInProgress = true;
        _gestureStep = GTween::delay(GESTURE_ECHO, bind(this, &HostCameraController::cancelGestureZoomInProgress));
    }
}

void HostCameraController::evaluateNormalizedView(const GPoint& area, const GPoint&, const GPoint& safePosition,
                                                  bool isOrientationLeft) {
    GCamera& camera = getContextCamera();
    double width = roundHalfUp(area.x), shift = roundHalfUp(safePosition.x);
    // The share of the width taken by the safe area's offset: 100 of 2000 cuts 0.05 and leaves a
    // ratio of 0.95. A width of 0 would divide by zero, so it cuts nothing.
    double cut = shift == 0 || width == 0 ? 0 : std::clamp(std::abs(shift / width), 0.0, 1.0);
    _normalizedViewRatio = 1 - cut;
    // The view begins either at 0, leaving the cut at its far end, or right after the cut.
    camera.normalizedViewX = isOrientationLeft ? 0 : cut;
    camera.normalizedViewY = 0;
    camera.normalizedViewWidth = _normalizedViewRatio;
    camera.normalizedViewHeight = 1;
}
