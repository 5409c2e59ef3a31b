/*
 * Carries a full-screen view through its visits. `show` keeps the data and callback, waits until
 * the pictures of the master screen and then its own are ready, and hands over to `showStart`,
 * which has to end in `showEnd`. `hide` goes the other way through `hideStart`, `hideEnd` and
 * `hideFinish`, where slaves are hidden and the content is disposed. Since loading and animations
 * may finish later, a few shared flags tell each late step whether it still applies. The asset
 * wrapper and the GUI root stay for the next visit, while content, labels and signal slots do not.
 */
#include "game/screens/AbstractScreen.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/DecalContainer.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/text/GUITextLabel.h"
#include <algorithm>

static const Register<AbstractScreen, GComponent> registered("AbstractScreen");

void AbstractScreen::setup(Core* core) {
    _core = core;
    if (!core) return;
    core->getScreenShape()->onNotchChanged.add(bind(this, [this] {
        if (!_isShown) return;
        // In the next frame: by then elements have their new places.
        GTween::delay(0, bind(this, [this] {
                          // Asked again because a frame has passed. While a hiding animation runs,
                          // `_isShown` is still true and only `_isHidden` tells that the screen is
                          // leaving.
                          if (_isShown && !_isHidden) fitScreen();
                      }));
    }));
}

// Showing

void AbstractScreen::show(const Dynamic& data, const Done& callback) {
    _isHidden = _started = false;
    _data = data;
    _showCallback = callback;
    assetWrapperInitialize();
}

/// Who is left and visited again while his pictures come waits for them twice, and begins once.
void AbstractScreen::assetWrapperInitialize() {
    if (!_core || _isHidden || _started) return;
    Callback<> again = bind(this, &AbstractScreen::assetWrapperInitialize);
    // Each wait returns here and starts from the top, so the master's pictures are ready before
    // its own are asked for, and a screen hidden meanwhile stops at the first check.
    if (_masterScreen && !_masterScreen->isAssetWrapperInitialized())
        return _masterScreen->initializeAssetWrapper(again);
    if (!isAssetWrapperInitialized()) return initializeAssetWrapper(again);
    if (!std::exchange(_wasInit, true)) initBeforeFirstShow_custom();
    _started = true;
    showStart();
}

void AbstractScreen::initializeAssetWrapper(const Callback<>& callback) {
    if (!_assetWrapper) _assetWrapper = getAssetWrapperInstance();
    // told already; it goes on without pictures of its own
    if (!_assetWrapper) _assetWrapper = make<ScreenAssetWrapper>(_core.get());
    _assetWrapper->initialize(callback);
}

Ref<ScreenAssetWrapper> AbstractScreen::getAssetWrapperInstance() {
    MurroError::error("AbstractScreen.getAssetWrapperInstance",
                      "Nedefinovany asset wrapper: " + Class::of(*this).getName());
    return nullptr;
}

bool AbstractScreen::isAssetWrapperInitialized() const { return _assetWrapper && _assetWrapper->isInitialized(); }

void AbstractScreen::showEnd() {
    if (_isHidden) return; // the player has gone elsewhere meanwhile
    getNode()->setActive(true);
    fitScreen();
    // The member is emptied before the call, so a callback that shows the screen again can store a
    // new one without losing it.
    std::exchange(_showCallback, {})(this);
    // The callback may have hidden the screen; then it must not count as shown.
    _isShown = !_isHidden;
    unpauseScreen();
    // The shade goes with the content, so each visit's new content needs its own; the parsed
    // prototype is shared.
    if (_prototypeInstance && !_prototypeInstance->getChildByName("shade")) {
        static const Ref<GPrototype> shade =
            GXmlPrototypeParser::fromXml("<element name=\"shade\" skin=\"@shade_black\" anchorLeft=\"0\" "
                                         "anchorRight=\"1\" anchorTop=\"0\" anchorBottom=\"1\" visible=\"false\"/>");
        _prototypeInstance->addChild(GPrototypeFactory::create<GUIElement>(*shade));
    }
    onShowEnd.dispatch();
    if (_core && _core->getSoundManager()) _core->getSoundManager()->showScreen(screenId);
}

// Hiding

void AbstractScreen::hide(const Done& callback) {
    if (_isHidden) {
        // A second call during the animation replaces the waiting callback. A screen that was
        // never shown has `_hiding` false and answers at once.
        if (_hiding) _hideCallback = callback; // it is on its way
        else callback(this);
        return;
    }
    _hideCallback = callback;
    _isHidden = _hiding = true;
    if (_core)
        for (DecalContainer* layer : {_core->getDecalManagerUI(), _core->getDecalManagerPopup()})
            if (layer) layer->removeAll();
    hideTextInputs();
    // If `hideStart` gets to `hideFinish` before it returns, `_hiding` is already false and the
    // callback is called below, after the whole override has run. If an animation ends later,
    // `_lettingGo` is false by then and `hideFinish` calls it.
    _lettingGo = true;
    if (_started) hideStart();
    else hideEnd(); // nothing of it is there yet
    _lettingGo = false;
    if (!_hiding) std::exchange(_hideCallback, {})(this);
}

void AbstractScreen::hideStart() { hideEnd(); }

void AbstractScreen::hideEnd() {
    _isShown = false;
    hideFinish();
}

void AbstractScreen::hideFinish() {
    _hiding = false;
    for (const WeakRef<AbstractScreen>& slave : _slaveScreens)
        if (slave) slave->hide();
    hideTextInputs();
    // The list is moved out first, so a slot that is disposed can't disturb the loop.
    for (const Ref<event::Slot>& slot : std::exchange(_signalSlots, {})) slot->dispose();
    if (_textLabelContainer) _textLabelContainer->dispose();
    _textLabelContainer = nullptr;
    getNode()->setActive(false);
    pauseScreen();
    if (_prototypeInstance) _prototypeInstance->dispose();
    // Whoever waits may show it again at once: not before it has let go of everything.
    if (!_lettingGo) std::exchange(_hideCallback, {})(this);
}

void AbstractScreen::pauseScreen() {
    _isPaused = true;
    // Unpausing in the base only clears the flag, so drag controllers have to be added again after
    // a pause.
    for (const Ref<Object>& controller : std::exchange(_dragControllers, {})) controller->dispose();
}

void AbstractScreen::update(double delta) {
    // Frames stop as soon as hiding begins, not when its animation ends, and start only after
    // `showEnd`.
    if (!_isHidden && !_isPaused && _isShown) update_protected(delta);
}

void AbstractScreen::addSlaveScreen(AbstractScreen* screen) {
    if (std::none_of(_slaveScreens.begin(), _slaveScreens.end(),
                     [&](const WeakRef<AbstractScreen>& slave) { return slave == screen; }))
        _slaveScreens.push_back(screen);
    // This link makes the slave wait for the master's pictures. Both directions are weak, so
    // neither screen keeps the other alive.
    screen->_masterScreen = this;
}

// Content

IMurroCameraController* AbstractScreen::getCamera() const { return _core ? _core->getUiCamera() : nullptr; }

void AbstractScreen::setupUI() {
    _ui = GNode::createWithComponent<GUI>(screenId);
    if (IMurroCameraController* camera = getCamera()) {
        const GViewport& view = camera->getViewport();
        _ui->setBounds(view.getVisibleBounds());
        // The node takes the camera's mask so that it belongs to the group this camera draws.
        getNode()->setCameraGroup(camera->getContextCamera().mask);
    }
    _ui->getNode()->setMouseEnabled(true);
    getNode()->addChild(_ui->getNode());
}

GUIElement* AbstractScreen::setContent(const std::string& prototypeId) {
    // The root is built on the first visit and used again later. The asset wrapper must exist by
    // now, as it does from `showStart` on.
    if (!_ui) setupUI();
    _prototypeInstance = _assetWrapper->getViewInstance(prototypeId);
    _prototypeInstance->setController(this);
    _ui->getRoot()->addChild(_prototypeInstance);
    return _prototypeInstance;
}

GUIElement* AbstractScreen::getGUIElement(const std::string& name) const {
    // Null before `setContent` and again once the screen has hidden, so late callbacks must check.
    return _prototypeInstance ? _prototypeInstance->getChildByName(name, true) : nullptr;
}

GUITextLabel* AbstractScreen::addTextLabel(const Ref<GUITextLabel>& label) {
    if (!_textLabelContainer) _textLabelContainer = make<TextLabelContainer>();
    return _textLabelContainer->addTextLabel(label);
}

GUITextLabel* AbstractScreen::getTextLabel(const GUIElement* element) const {
    return _textLabelContainer ? _textLabelContainer->getTextLabel(element) : nullptr;
}
void AbstractScreen::addSignalSlot(const Ref<event::Slot>& slot) { _signalSlots.push_back(slot); }

void AbstractScreen::onDispose() {
    // Covers a screen that is disposed while still on, when `hideFinish` has not let go of these.
    for (const Ref<event::Slot>& slot : std::exchange(_signalSlots, {})) slot->dispose();
    for (const Ref<Object>& controller : std::exchange(_dragControllers, {})) controller->dispose();
    if (_textLabelContainer) _textLabelContainer->dispose();
    if (_assetWrapper) _assetWrapper->dispose();
    GComponent::onDispose();
}
