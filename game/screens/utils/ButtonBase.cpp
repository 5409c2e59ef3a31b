#include "game/screens/utils/ButtonBase.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/context/GFilter.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/media/sound/SoundManager.h"
#include "gui/scroll/PressedLayer.h"
#include "gui/utils/GuiUtils.h"

static const Register<ButtonBase> base("ButtonBase");
static const Register<Button, ButtonBase> button("Button");
static const Register<Button2, ButtonBase> button2("Button2");
static const Register<ButtonBack, Button> buttonBack("ButtonBack");

Ref<ButtonBase> ButtonBase::create(GUIElement* element, const Callback<ButtonBase*>& clickCallback, Core* core,
                                   const Class& buttonClass) {
    Ref<Object> made = element ? buttonClass.create() : nullptr;
    Ref<ButtonBase> button = dynamic_cast<ButtonBase*>(made.get());
    if (!button) {
        MurroError::info("Wrong type of button class p_class = " + buttonClass.getName());
        return nullptr;
    }
    button->init(element, clickCallback);
    button->core = core;
    return button;
}

Ref<Button> Button::create(GUIElement* element, const Callback<>& clickCallback, Core* core,
                           GUIElement* visualElement) {
    Ref<Button> button = make<Button>();
    button->init(element, clickCallback, visualElement);
    button->core = core;
    return button;
}

Ref<Button2> Button2::create(const Dynamic& data, GUIElement* element, const Callback<Button2*>& clickCallback,
                             Core* core, GUIElement* visualElement) {
    Ref<Button2> button = make<Button2>();
    button->init(element, clickCallback, visualElement);
    button->core = core;
    button->data = data;
    return button;
}

void ButtonBase::init(GUIElement* element, const Callback<ButtonBase*>& clickCallback, GUIElement* visualElement) {
    _clickAreaElement = element;
    _visualElement = visualElement ? visualElement : element;
    if (clickCallback) _onClick.add(clickCallback);
    if (!element) return;
    for (auto* list : {&element->onMouseUp(), &element->onMouseDown(), &element->onMouseOut()}) list->removeAll();
    element->onMouseUp().add(bind(this, &ButtonBase::mouseUp_handler));
    element->onMouseDown().add(bind(this, &ButtonBase::mouseDown_handler));
    element->onMouseOut().add(bind(this, &ButtonBase::mouseOut_handler));
    postInit();
}

void ButtonBase::setEnabledWithGrayscale(bool value) {
    setEnabled(value);
    if (!_visualElement) return;
    static const Ref<GFilter> grey = make<GDesaturateFilter>();
    GuiUtils::setGUISkinFilter(value ? nullptr : grey.get(), _visualElement, true);
}

void ButtonBase::setVisible(bool value) {
    if (_clickAreaElement) _clickAreaElement->setVisible(value);
    if (_visualElement) _visualElement->setVisible(value);
}

void ButtonBase::mouseDown_handler(const GMouseInput& input) {
    if (!_enabled || !dynamic_cast<GUIElement*>(input.target.get())) return;
    _currentMouseDown = input;
    processMouseDown();
}

void ButtonBase::processMouseDown() {
    if (!_visualElement) return;
    if (_soundEnabled && core && core->getSoundManager()) core->getSoundManager()->playSound(SoundManager::SND_BTN);
    if (_visualElement->hasState("pressed")) return _visualElement->setState("pressed");
    if (_repositionedAfterDown) return;
    _visualElement->setAnchorY(_visualElement->getAnchorY() + DOWN_ANIMATION_SHIFT);
    _repositionedAfterDown = true;
}

void ButtonBase::mouseUp_handler(const GMouseInput&) {
    if (_enabled && _currentMouseDown) processMouseUp();
}

void ButtonBase::processMouseUp() {
    if (!_visualElement) return;
    showReleased();
    _onClick.dispatch(this);
}

void ButtonBase::processMouseOut() { showReleased(); }

void ButtonBase::showReleased() {
    _currentMouseDown.reset();
    if (!_visualElement) return;
    if (_visualElement->hasState("pressed")) _visualElement->setState("default");
    if (_repositionedAfterDown) _visualElement->setAnchorY(_visualElement->getAnchorY() - DOWN_ANIMATION_SHIFT);
    _repositionedAfterDown = false;
}

void ButtonBase::mouseOut_handler(const GMouseInput& input) {
    if (!_enabled) return;
    bool sankAway = _repositionedAfterDown && wasPressedAt(input);
    IGContext* context = Engine::instance().getContext();
    if (!sankAway || !context || input.cancelled) return processMouseOut();
    // The finger is where it was; it is the button that moved. Lifted where the button was, that is the click.
    if (_listeningForAnyMouseUp) return;
    context->onMouseInput.add(bind(this, &ButtonBase::processGenomeMouseInput));
    _listeningForAnyMouseUp = true;
}

void ButtonBase::processGenomeMouseInput(const GMouseInput& input) {
    if (input.type != GMouseInput::UP) return;
    stopListeningForAnyMouseUp();
    if (_enabled && !input.cancelled && wasPressedAt(input)) processMouseUp();
    else processMouseOut();
}

/// Was this place on the button when it was pressed?
bool ButtonBase::wasPressedAt(const GMouseInput& input) const {
    const GUIElement* area = _clickAreaElement;
    if (!area || !_currentMouseDown) return false;
    GPoint at = PressedLayer(*_currentMouseDown).toWorld(input);
    return at.x >= area->getWorldLeft() && at.x <= area->getWorldRight() &&
           at.y >= area->getWorldTop() - DOWN_ANIMATION_SHIFT && at.y <= area->getWorldBottom();
}

void ButtonBase::stopListeningForAnyMouseUp() {
    if (!_listeningForAnyMouseUp) return;
    _listeningForAnyMouseUp = false;
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.remove(bind(this, &ButtonBase::processGenomeMouseInput));
}

void ButtonBase::dispose_protected() {
    if (GUIElement* element = _clickAreaElement) {
        element->onMouseUp().remove(bind(this, &ButtonBase::mouseUp_handler));
        element->onMouseDown().remove(bind(this, &ButtonBase::mouseDown_handler));
        element->onMouseOut().remove(bind(this, &ButtonBase::mouseOut_handler));
    }
    stopListeningForAnyMouseUp();
    data = {};
    _clickAreaElement = nullptr;
    _visualElement = nullptr;
    _currentMouseDown.reset();
    AbstractGameObject::dispose_protected();
}

void ButtonBack::postInit() {
    _clickAreaElement->setPreferredWidth(544);
    _clickAreaElement->setPreferredHeight(160);
}

void ButtonBack::processMouseDown() {
    if (_clickAreaElement) _clickAreaElement->setPreferredHeight(146);
    Button::processMouseDown();
}

void ButtonBack::processMouseUp() {
    if (_clickAreaElement) _clickAreaElement->setPreferredHeight(160);
    Button::processMouseUp();
}

void ButtonBack::processMouseOut() {
    if (_clickAreaElement) _clickAreaElement->setPreferredHeight(160);
    Button::processMouseOut();
}
