#include "host/wrapper/Component.h"
#include "base/Register.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"

static const Register<Component> registered("Component", [](auto& c) {
    c.property("enabled", &Component::isEnabled, &Component::setEnabled);
});
static const Register<Behaviour, Component> behaviour("Behaviour");
static const Register<UIBehaviour, Behaviour> uiBehaviour("UIBehaviour");

Transform* Component::getTransform() const { return _uiObject ? _uiObject->getTransform() : nullptr; }

GUIElement* Component::GetGUIElement() const {
    RectTransform* rectangle = _uiObject ? _uiObject->getRectTransform() : nullptr;
    return rectangle ? rectangle->GetGUIElement() : nullptr;
}

RectTransform* UIBehaviour::getRectTransform() const {
    return getUiObject() ? getUiObject()->getRectTransform() : nullptr;
}

bool Component::isEnabledAndActive() const { return _enabled && _uiObject && _uiObject->isActiveInHierarchy(); }

void Component::setEnabled(bool value) {
    if (_enabled == value) return;
    _enabled = value;
    InvalidateEnabledStatus();
    if (_uiObject) _uiObject->SendMessage(UiObjectMessages::ComponentEnabledChanged, this);
    TryToQueue();
}

void Component::SetDirty() {
    _isDirty = true;
    TryToQueue();
}

void Component::TryToQueue() {
    if (_isDirty && isEnabledAndActive()) HostEngineWrapper::AddToInvalidateList(this);
}
