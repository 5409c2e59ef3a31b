// The seven cameras, and the shape of the screen.
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/Screen.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

/// Cameras draw in the order in which they are made here.
void Core::createCameras() {
    // Without a Capabilities instance the density is 0, which stands for unknown. The zoom limits
    // of the mine camera below test for exactly that value.
    double density = Capabilities::instance() ? Capabilities::instance()->screenDPI() : 0;
    MurroError::info("Screen DPI: " + formatNumber(density));
    // Each group passed in is a single bit and no two cameras share one, so their masks never
    // overlap. The camera must exist before its mask and node can be used. A new call belongs at
    // the place where its layer should be drawn.
    auto create = [&](Ref<IMurroCameraController>& camera, const char* name, int group, bool enabled = true) {
        camera = MurroCameraController::create(name);
        camera->getContextCamera().mask = group;
        if (enabled) camera->enable();
        _coreNode->addChild(camera->getNode());
    };
    double ratio = Screen::getRatioConverstion(), fullHd = Screen::getRatioConverstionFullHd(), narrow = std::min(fullHd, 1.0);
    double width = roundHalfUp(NATIVE_SCREEN_WIDTH / ratio), height = 1536;
    // Only one side grows beyond the native size. With fullHd 0.8, narrow is 0.8: the width is
    // divided by 0.8, a quarter more, and the height by 1. With fullHd 1.25, narrow is 1: the
    // width stays native and the height is divided by 0.8.
    double newWidth = roundHalfUp(NATIVE_FULL_HD_SCREEN_WIDTH / narrow), newHeight = roundHalfUp(NATIVE_FULL_HD_SCREEN_HEIGHT / (narrow / fullHd));

    // The only camera that is not enabled here, and the only one with gesture zoom.
    create(_mineCamera, "mineCamera", 1, false);
    if (Config::isEmulator()) _mineCamera->enableGestureZoom(0.5, 1.5);
    else _mineCamera->enableGestureZoom(0.4, density == 0 ? 3.0 : 1.2);
    create(_cityCamera, "cityCamera", 8);
    _cityCamera->setViewport(1024, 768);
    create(_uiCamera, "uiCamera", 4);
    _uiCamera->setViewport(width, height);
    create(_uiCameraNew, "uiCameraNew", 2);
    _uiCameraNew->setViewport(newWidth, newHeight);
    create(_uiCameraTop, "uiCameraTop", 64);
    _uiCameraTop->setViewport(width, height);
    create(_popupCamera, "popupCamera", 16);
    _popupCamera->setViewport(width, height);
    create(_popupCameraNew, "popupCameraNew", 32);
    _popupCameraNew->setViewport(newWidth, newHeight);
}

IMurroCameraController* Core::getMineCamera() {
    // The zoom is worked out on the first request after the camera exists, not in createCameras,
    // because it may need a configuration that is loaded later.
    if (!_mineCameraEvaluated && _mineCamera) evaluateMineZoom();
    return _mineCamera;
}

IMurroCameraController* Core::getCityCamera() const { return _cityCamera; }
IMurroCameraController* Core::getUiCamera() const { return _uiCamera; }
IMurroCameraController* Core::getUiCameraNew() const { return _uiCameraNew; }
IMurroCameraController* Core::getUiCameraTop() const { return _uiCameraTop; }
IMurroCameraController* Core::getPopupCamera() const { return _popupCamera; }
IMurroCameraController* Core::getPopupCameraNew() const { return _popupCameraNew; }

/// The player's own zoom, else the configured one, else what suits the screen.
void Core::evaluateMineZoom() {
    // Set first, so the choice is made once. A configuration that loads after this call no longer
    // changes the zoom.
    _mineCameraEvaluated = true;
    // Stored as whole thousandths, so 800 means a zoom of 0.8. Zero means that nothing is stored
    // and the next source is asked.
    double zoom = PersistentStorageService::instance().getInt("zoom_in_mine", 0) / 1000.0;
    ConfigMobilesLoaderCSV* config = _loadersManager ? _loadersManager->getConfigMobileLoader() : nullptr;
    if (zoom == 0 && config && config->isLoaded()) zoom = MOBILE_SCREEN ? config->getMobileDefaultZoom() : config->getTabletDefaultZoom();
    if (zoom == 0) zoom = MOBILE_SCREEN ? 0.8 : 1;
    _mineCamera->setZoom(zoom, false);
}

// Screen shape

void Core::refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition, bool isOrientationLeft) {
    _size = size;
    _safeSize = safeSize;
    _safePosition = safePosition;
    _isOrientationLeft = isOrientationLeft;
    // The two flags split by axis: a loss of height or a vertical offset sets this one, a loss of
    // width or a horizontal offset the next. A 2000 x 1000 screen with a safe area of 1900 x 1000
    // at (50, 0) sets only _hasNotch.
    _hasBottomNotch = safeSize.y < size.y || safePosition.y != 0;
    _hasNotch = safeSize.x < size.x || safePosition.x != 0;
    // Sent last, so that listeners read the new sizes and flags together.
    onNotchChanged.dispatch();
}

// Overrides just these two fields. The sizes and _hasBottomNotch keep their values, and the next
// refreshResolution overwrites the test.
void Core::testNotch(bool p_notch, bool p_orientationLeft) {
    _hasNotch = p_notch;
    _isOrientationLeft = p_orientationLeft;
    MurroError::info(std::string("Test notch: _isOrientationLeft: ") + (p_orientationLeft ? "true" : "false") + " _hasNotch: " + (p_notch ? "true" : "false"));
    onNotchChanged.dispatch();
}

bool Core::hasIosHomeButton() const { return Config::isOperationSystem(Config::OS_IOS) && _hasBottomNotch; }
