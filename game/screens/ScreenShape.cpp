#include "game/screens/ScreenShape.h"
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/Screen.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/PopupManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

ScreenShape::ScreenShape(Core& core) : _core(core) { addCallback(onNotchChanged); }

/// Cameras draw in the order in which they are made here.
void ScreenShape::createCameras(GNode& parent) {
    double density = Capabilities::instance() ? Capabilities::instance()->screenDPI() : 0;
    MurroError::info("Screen DPI: " + formatNumber(density));
    auto create = [&](Ref<IMurroCameraController>& camera, const char* name, int group, bool enabled = true) {
        camera = MurroCameraController::create(name);
        camera->getContextCamera().mask = group;
        if (enabled) camera->enable();
        parent.addChild(camera->getNode());
    };
    create(_mineCamera, "mineCamera", 1, false);
    if (Config::isEmulator()) _mineCamera->enableGestureZoom(0.5, 1.5);
    else _mineCamera->enableGestureZoom(0.4, density == 0 ? 3.0 : 1.2);
    create(_cityCamera, "cityCamera", 8);
    _cityCamera->setViewport(1024, 768);
    create(_uiCamera, "uiCamera", 4);
    create(_uiCameraNew, "uiCameraNew", 2);
    create(_uiCameraTop, "uiCameraTop", 64);
    create(_popupCamera, "popupCamera", 16);
    create(_popupCameraNew, "popupCameraNew", 32);
    create(_popupCameraTop, "popupCameraTop", 128);
    fitCameras();
}

/// A phone that folds, or a window that goes to another display, changes that.
static bool isPhone() {
    constexpr double PHONE_INCHES = 3.5; // of the shorter side
    double width = SystemUtil::instance().getScreenWidthInches();
    return width > 0 && width <= PHONE_INCHES;
}

static GRectangle getScreenOf(const IMurroCameraController& camera) {
    const GViewport& view = camera.getViewport();
    return view.getVisibleBounds();
}

/// Menus and popups see as much as the shape of the screen allows.
void ScreenShape::fitCameras() {
    // Of a screen that is higher than 4:3 they see the whole width, and more above and below.
    double shape = Screen::getRatioConverstion(), ratio = std::min(shape, 1.0),
           fullHd = Screen::getRatioConverstionFullHd(), narrow = std::min(fullHd, 1.0);
    double width = roundHalfUp(NATIVE_SCREEN_WIDTH / ratio), height = roundHalfUp(1536 * shape / ratio);
    double newWidth = roundHalfUp(NATIVE_FULL_HD_SCREEN_WIDTH / narrow),
           newHeight = roundHalfUp(NATIVE_FULL_HD_SCREEN_HEIGHT / (narrow / fullHd));
    for (IMurroCameraController* camera :
         {_uiCamera.get(), _uiCameraTop.get(), _popupCamera.get(), _popupCameraTop.get()})
        camera->setViewport(width, height);
    for (IMurroCameraController* camera : {_uiCameraNew.get(), _popupCameraNew.get()})
        camera->setViewport(newWidth, newHeight);
    _uiBounds = getScreenOf(*_uiCamera);
    _uiBoundsNew = getScreenOf(*_uiCameraNew);
}

IMurroCameraController* ScreenShape::getMineCamera() {
    if (!_mineCameraEvaluated && _mineCamera) evaluateMineZoom();
    return _mineCamera;
}

/// The player's own zoom, else the configured one, else what suits the screen.
void ScreenShape::evaluateMineZoom() {
    _mineCameraEvaluated = true;
    double zoom = PersistentStorageService::instance().getInt("zoom_in_mine", 0) / 1000.0;
    LoadersManager* tables = _core.getLoadersManager();
    ConfigMobilesLoaderCSV* config = tables ? tables->getConfigMobileLoader() : nullptr;
    if (zoom == 0 && config && config->isLoaded())
        zoom = MOBILE_SCREEN ? config->getMobileDefaultZoom() : config->getTabletDefaultZoom();
    if (zoom == 0) zoom = MOBILE_SCREEN ? 0.8 : 1;
    _mineCamera->setZoom(zoom, false);
}

// Screen shape

/// Views that filled the screen fill the new one.
static void resizeViews(GNode& node, const GRectangle& before, const GRectangle& now) {
    if (GUI* view = node.getComponent<GUI>(); view && view->getBoundsRectangle() == before) view->setBounds(now);
    for (int i = 0; i < node.getChildCount(); ++i) resizeViews(*node.getChildAt(i), before, now);
}

void ScreenShape::refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                                    bool isOrientationLeft) {
    _isOrientationLeft = isOrientationLeft;
    _hasBottomNotch = safeSize.y < size.y || safePosition.y != 0;
    _hasNotch = safeSize.x < size.x || safePosition.x != 0;
    if (_uiCamera) { // a window has got another shape
        GRectangle before = _uiBounds, beforeNew = _uiBoundsNew;
        fitCameras();
        resizeViews(*Engine::instance().root(), before, _uiBounds);
        resizeViews(*Engine::instance().root(), beforeNew, _uiBoundsNew);
    }
    MOBILE_SCREEN = isPhone();
    onNotchChanged.dispatch();
    if (PopupManager* popups = _core.getPopupManager()) // they share a camera: the one in front decides
        for (AbstractPopup* popup : popups->getVisiblePopups()) popup->refreshAutoZoom();
}

void ScreenShape::testNotch(bool hasNotch, bool isOrientationLeft) {
    _hasNotch = hasNotch;
    _isOrientationLeft = isOrientationLeft;
    MurroError::info(std::string("Test notch: _isOrientationLeft: ") + (isOrientationLeft ? "true" : "false") +
                     " _hasNotch: " + (hasNotch ? "true" : "false"));
    onNotchChanged.dispatch();
}

bool ScreenShape::hasIosHomeButton() const { return Config::isOperationSystem(Config::OS_IOS) && _hasBottomNotch; }
