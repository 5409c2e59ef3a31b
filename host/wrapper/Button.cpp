#include "host/wrapper/Button.h"
#include "base/Register.h"
#include "engine/context/GFilter.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "gui/utils/GuiUtils.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

namespace wrapper {

static const Register<Button, Component> registered("wrapper.Button", [](auto& c) {
    c.template members<&Button::Text, &Button::UnactiveImg, &Button::ContentHolder>();
    c.property("image", &Button::getImage, &Button::setImage);
    c.property("controller", &Button::getController, &Button::setController);
    c.property("method", &Button::getMethod, &Button::setMethod);
    c.property("overTint", &Button::overTint);
});

constexpr double SINKS = 7;

Callback<> Button::clickSound;

std::vector<const char*> Button::prototypeValues() const {
    return {"enabled", "controller", "method", "overTint", "Text", "image", "ContentHolder", "UnactiveImg"};
}

void Button::setController(HostObject* value) {
    _controller = value;
    CheckIfCallbackExists();
    SetDirty();
}

void Button::setMethod(const std::string& value) {
    _method = value;
    CheckIfCallbackExists();
    SetDirty();
}

void Button::CheckIfCallbackExists() {
    if (!_controller || _method.empty()) return;
    const Class& type = Class::of(*_controller);
    if (type.hasMethod(_method) || type.hasMethod(_method + "_withInput")) return;
    HostEngineWrapper::LogException("Method " + _method + " on " + type.getName() + " does not exists (" +
                                    (getUiObject() ? getUiObject()->getName() : "") + ")");
}

/// Looked up anew for each click: what the controller does for it may end both.
void Button::onClick(const GMouseInput& input) {
    if (!isEnabled()) return;
    Callback<> click = bindNamed<>(_controller, _method);
    Callback<const GMouseInput&> clickWithInput = bindNamed<const GMouseInput&>(_controller, _method + "_withInput");
    click();
    clickWithInput(input);
}

void Button::Invalidate() {
    Component::Invalidate();
    if (_callbackAdded || !_image || !_controller || _method.empty()) return;
    _callbackAdded = true;
    if (!bindNamed<>(_controller, _method) && !bindNamed<const GMouseInput&>(_controller, _method + "_withInput"))
        return;
    _image->AddCallbackWithInput(bind(this, &Button::onClick));
    _image->AddCallback(MouseEvents::MouseDown, bind(this, &Button::onMouseDown));
    _image->AddCallback(MouseEvents::MouseUp, bind(this, &Button::onMouseUp));
    _image->AddCallback(MouseEvents::MouseOut, bind(this, &Button::onMouseUp));
}

void Button::setImage(Image* value) {
    if (_image && std::exchange(_callbackAdded, false)) {
        _image->RemoveCallbackWithInput(bind(this, &Button::onClick));
        _image->RemoveCallback(MouseEvents::MouseDown, bind(this, &Button::onMouseDown));
        _image->RemoveCallback(MouseEvents::MouseUp, bind(this, &Button::onMouseUp));
        _image->RemoveCallback(MouseEvents::MouseOut, bind(this, &Button::onMouseUp));
    }
    _image = value;
    SetDirty();
}

void Button::sink(double by) {
    if (ContentHolder) ContentHolder->setAnchoredPositionY(ContentHolder->getAnchoredPositionY() - by);
    else if (_image) {
        GUIElement& element = *_image->getImageElement();
        // It is stretched over its object: then the insets move it.
        element.setAnchorY(element.getAnchorY() + by);
        element.setTop(element.getTop() + by);
        element.setBottom(element.getBottom() - by);
    }
}

void Button::onMouseDown() {
    if (!isEnabled()) return;
    clickSound();
    if (_image) _image->ShowTint();
    if (!std::exchange(_repositionedAfterDown, true)) sink(SINKS);
}

void Button::onMouseUp() {
    if (!isEnabled()) return;
    if (_image) _image->HideTint();
    if (std::exchange(_repositionedAfterDown, false)) sink(-SINKS);
}

void Button::InvalidateEnabledStatus() {
    if (!_image) return;
    if (UnactiveImg) {
        if (UiObject* inactive = UnactiveImg->getUiObject()) inactive->SetActive(!isEnabled());
        if (UiObject* active = _image->getUiObject()) active->SetActive(isEnabled());
        if (Text) Text->setA(isEnabled() ? 1 : 0.5);
        return;
    }
    if (_isGrey == !isEnabled()) return;
    _isGrey = !isEnabled();
    Ref<GFilter> filter;
    if (_isGrey) filter = make<GDesaturateFilter>();
    GuiUtils::setGUISkinFilter(filter, GetGUIElement(), true);
}

} // namespace wrapper
