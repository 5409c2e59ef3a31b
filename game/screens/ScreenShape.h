#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/geom/GPoint.h"
#include "engine/geom/GRectangle.h"

class Core;
class GNode;
class IMurroCameraController;

/// The shape of the player's screen: what the cameras see of the game, and what a notch covers. Windows, phones that
/// fold and displays that are plugged in change it at any time.
///
/// Screens ask for their camera and hang their nodes into its group; what they measure out by the shape stands in their
/// `fitScreen()`.
class ScreenShape : public AbstractGameObject {
public:
    static constexpr int NATIVE_SCREEN_WIDTH = 2048; // of the older screens, and 1536 high
    static constexpr int NATIVE_FULL_HD_SCREEN_WIDTH = 1920, NATIVE_FULL_HD_SCREEN_HEIGHT = 1080; // of the newer ones
    static inline bool MOBILE_SCREEN = false; // a small screen, at most 3.5 inches wide

    explicit ScreenShape(Core& core);
    void createCameras(GNode& parent);

    // Cameras, in the order of their drawing; null before the start has made them
    IMurroCameraController* getMineCamera(); // the player's zoom is set on first use
    IMurroCameraController* getCityCamera() const { return _cityCamera; }
    IMurroCameraController* getUiCamera() const { return _uiCamera; }
    IMurroCameraController* getUiCameraNew() const { return _uiCameraNew; }
    IMurroCameraController* getUiCameraTop() const { return _uiCameraTop; }
    IMurroCameraController* getPopupCamera() const { return _popupCamera; }
    IMurroCameraController* getPopupCameraNew() const { return _popupCameraNew; }
    IMurroCameraController* getPopupCameraTop() const { return _popupCameraTop; } // for older popups over newer ones

    // The safe area
    void refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                           bool isOrientationLeft);
    void testNotch(bool hasNotch, bool isOrientationLeft);
    bool hasNotch() const { return _hasNotch && !_isOrientationLeft; }
    bool hasRightNotch() const { return _hasNotch && _isOrientationLeft; }
    int getLeftNotch() const { return hasNotch() ? NOTCH : 0; } // how far views keep off that side
    int getRightNotch() const { return hasRightNotch() ? NOTCH : 0; }
    bool hasIosHomeButton() const;
    GCallback0 onNotchChanged; // the window's shape, too

private:
    static constexpr int NOTCH = 80;
    void fitCameras();
    void evaluateMineZoom();

    Core& _core;
    Ref<IMurroCameraController> _mineCamera, _cityCamera, _uiCamera, _uiCameraNew, _uiCameraTop, _popupCamera,
        _popupCameraNew, _popupCameraTop;
    GRectangle _uiBounds, _uiBoundsNew; // of views that fill the screen
    bool _hasNotch = false, _hasBottomNotch = false, _isOrientationLeft = false, _mineCameraEvaluated = false;
};
