#include "host/stage/HostNativeStage.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "host/IGameSession.h"
#include "host/services/IFacebookSdk.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include "host/storage/HostPreferences.h"

namespace {
WeakRef<HostNativeStage> stage;
}

HostNativeStage* HostNativeStage::instance() { return stage; }

HostNativeStage::HostNativeStage(Object* native) : NativeStage(native) {
    _isGenomeReady = _isStageReady = true; // the engine runs already
    _nativeOrientation = HostDevice::screen.orientation;
    _orientation =
        _nativeOrientation == HostDevice::LANDSCAPE_LEFT_UP ? ORIENTATION_LEFT_SIDE_UP : ORIENTATION_RIGHT_SIDE_UP;
    HostDevice::onFocusChanged().add(bind(this, &HostNativeStage::onFocusChanged));
    onActivateSignal.add(bind(this, &HostNativeStage::onActivate));
    onDeactivateSignal.add(bind(this, &HostNativeStage::onDeactivate));
    onHostResize();
    Engine& engine = Engine::instance();
    engine.onPreRender.add(bind(this, &HostNativeStage::onResizeChecker));
    engine.onUpdate.add(bind(this, &HostNativeStage::genomeUpdate_handler));
    engine.onUpdate.add(bind(&IdTimer::processTick));
    if (IGContext* context = engine.getContext())
        context->onMouseInput.add(bind(this, &HostNativeStage::onMouseDownHandler));
    stage = this;
}

void HostNativeStage::onDispose() {
    HostDevice::onFocusChanged().remove(bind(this, &HostNativeStage::onFocusChanged));
    NativeStage::onDispose();
}

// What the root component tells

void HostNativeStage::OnTouches(const std::vector<HostTouch>& touches) {
    if (stage) stage->onTouches.dispatch(touches);
}

void HostNativeStage::OnEscapeKeyDown() {
    if (stage) stage->onBackButtonDown.dispatch(bind([] {}));
}

void HostNativeStage::OnMouseScrollDelta(double, double dy) {
    if (stage) stage->onMouseScrollDelta.dispatch(dy);
}

void HostNativeStage::OnUncaughtException(const std::string& message, const std::string& stackTrace) {
    if (stage) stage->onUncaughtError.dispatch(AbstractError::create("0", message, stackTrace));
}

void HostNativeStage::OnApplicationPauseChanged(bool pauseStatus) {
    if (stage) stage->onFocusChanged(!pauseStatus);
}

// Frames

void HostNativeStage::genomeUpdate_handler(double delta) {
    if (!_isActive) return;
    if (IGameSession* game = IGameSession::instance()) game->update(delta);
}

void HostNativeStage::onMouseDownHandler(const GMouseInput& mouseInput) {
    if (mouseInput.type == GMouseInput::DOWN) onMouseDown.dispatch(mouseInput);
}

// Screen

void HostNativeStage::onResizeChecker() {
    const HostDevice::Screen& screen = HostDevice::screen;
    if (screen.orientation != _nativeOrientation) {
        onOrientationChange();
        onHostResize();
    } else if (_width != roundHalfUp(screen.width) || _height != roundHalfUp(screen.height)) {
        onHostResize();
    }
}

void HostNativeStage::onOrientationChange() {
    _nativeOrientation = HostDevice::screen.orientation;
    if (_nativeOrientation == HostDevice::LANDSCAPE_RIGHT_UP) _orientation = ORIENTATION_RIGHT_SIDE_UP;
    if (_nativeOrientation == HostDevice::LANDSCAPE_LEFT_UP) _orientation = ORIENTATION_LEFT_SIDE_UP;
    onOrientationChanged.dispatch(_orientation);
}

void HostNativeStage::onHostResize() {
    const HostDevice::Screen& screen = HostDevice::screen;
    int x = roundHalfUp(screen.safeArea.x);
    _x = _orientation == ORIENTATION_RIGHT_SIDE_UP ? -x : x;
    _y = -roundHalfUp(screen.safeArea.y);
    _width = roundHalfUp(screen.width);
    _height = roundHalfUp(screen.height);
    _safeWidth = roundHalfUp(screen.safeArea.width);
    _safeHeight = roundHalfUp(screen.safeArea.height);
    onStageResize();
}

// Focus

void HostNativeStage::onFocusChanged(bool hasFocus) {
    if (!hasFocus) { // what he was pressing when the call came isn't meant any more
        HostDevice::cancelTouches();
        GPointer::forgetPress();
    }
    StaticNativeExtension::instance().videoRewardsExtension()->setActive(hasFocus);
    if (hasFocus && IFacebookSdk::instance().isInitialized())
        IFacebookSdk::instance().activateApp(); // counts who comes back
    (hasFocus ? onActivateSignal : onDeactivateSignal).dispatch();
    if (!hasFocus) HostPreferences::flushNow();
}

void HostNativeStage::onActivate() {
    GetTimer::unpause();
    _isActive = true;
    if (Engine::instance().isInitialized()) Engine::instance().setAutoUpdateAndRender(true);
}

void HostNativeStage::onDeactivate() {
    GetTimer::pause();
    _isActive = false;
    if (Engine::instance().isInitialized()) Engine::instance().setAutoUpdateAndRender(false);
}
