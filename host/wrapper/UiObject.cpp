#include "host/wrapper/UiObject.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>

static const Register<UiObject> registered("UiObject",
                                           [](auto& c) { c.property("name", &UiObject::getName, &UiObject::setName); });

UiObject::UiObject(const std::string& name) : _name(name) {
    _rectTransform = make<RectTransform>();
    AddComponentInternal(_rectTransform);
}

void UiObject::setName(const std::string& value) {
    _name = value;
    if (_rectTransform) _rectTransform->GetGUIElement()->setName(value);
}

Transform* UiObject::getTransform() const { return _rectTransform; }

UiObject* UiObject::getRoot() {
    UiObject* top = this;
    while (top->_parent) top = top->_parent;
    return top;
}

void UiObject::detach() {
    UiObject* above = _parent;
    if (!above) return;
    std::erase_if(above->_children, [&](const Ref<UiObject>& child) { return child.get() == this; });
    _parent = nullptr;
    above->SendMessage(UiObjectMessages::ChildRemoved, _rectTransform);
    above->InvalidateBehaviourWithUpdateInHierarchy();
}

// Components

Component* UiObject::AddComponent(const Ref<Component>& component, bool destroyNewComponentIfExist) {
    if (!component || isDisposed()) return nullptr;
    if (_rectTransform && dynamic_cast<Transform*>(component.get())) {
        if (destroyNewComponentIfExist) component->Destroy();
        return _rectTransform;
    }
    return AddComponentInternal(component);
}

Component* UiObject::AddComponentInternal(const Ref<Component>& component) {
    _components.push_back(component);
    component->_uiObject = this;
    component->Init();
    component->SetDirty();
    component->InvalidateEnabledStatus();
    if (auto* behaviour = dynamic_cast<Behaviour*>(component.get())) {
        if (dynamic_cast<IUpdate*>(behaviour)) InvalidateBehaviourWithUpdateInHierarchy();
        TryCallAwake(*behaviour);
        TryCallStart(*behaviour);
    }
    for (const Ref<Component>& other : std::vector(_components))
        if (other != component) other->ReceiveMessage(UiObjectMessages::ComponentAdded, nullptr);
    return component;
}

void UiObject::DestroyComponent(Component* component) {
    auto found = std::find_if(_components.begin(), _components.end(),
                              [&](const Ref<Component>& c) { return c.get() == component; });
    if (found == _components.end()) return;
    Ref<Component> held = *found;
    _components.erase(found);
    held->Destroy();
    for (const Ref<Component>& other : std::vector(_components))
        other->ReceiveMessage(UiObjectMessages::ComponentRemoved, nullptr);
    InvalidateBehaviourWithUpdateInHierarchy();
}

// Active or not

void UiObject::SetActive(bool value) {
    if (isDestroyed()) return;
    _activeSelf = value;
    InvalidateActive();
}

void UiObject::InvalidateActive() {
    if (isDestroyed()) return;
    std::vector<Ref<Behaviour>> woken;
    InvalidateActiveInternal(woken);
    for (const Ref<Behaviour>& behaviour : woken) TryCallAwake(*behaviour);
    for (const Ref<Behaviour>& behaviour : woken) TryCallStart(*behaviour);
}

void UiObject::InvalidateActiveInternal(std::vector<Ref<Behaviour>>& woken) {
    if (isDestroyed()) return;
    bool active = _activeSelf && (!_parent || _parent->_activeInHierarchy), changed = active != _activeInHierarchy;
    _activeInHierarchy = active;
    // By index: what is told may add components and children.
    for (size_t i = 0; i < _components.size(); ++i) Ref<Component>(_components[i])->InvalidateEnabledStatus();
    if (changed) {
        for (size_t i = 0; i < _components.size(); ++i) _components[i]->TryToQueue();
        onChangedActiveInHierarchy.dispatch();
    }
    if (active)
        for (const Ref<Component>& component : _components)
            if (auto* behaviour = dynamic_cast<Behaviour*>(component.get());
                behaviour && (behaviour->CanAwake() || behaviour->CanStart()))
                woken.push_back(behaviour);
    for (size_t i = 0; i < _children.size(); ++i) Ref<UiObject>(_children[i])->InvalidateActiveInternal(woken);
}

void UiObject::TryCallAwake(Behaviour& behaviour) {
    if (isDestroyed() || !behaviour.CanAwake()) return;
    behaviour._wasAwake = true;
    behaviour.Awake();
}

void UiObject::TryCallStart(Behaviour& behaviour) {
    if (isDestroyed() || !behaviour.CanStart()) return;
    behaviour._wasStart = true;
    behaviour.Start();
}

// Messages and frames

void UiObject::SendMessage(UiObjectMessages message, HostObject* data) {
    if (isDestroyed()) return;
    if (message == UiObjectMessages::ComponentEnabledChanged)
        if (auto* behaviour = dynamic_cast<Behaviour*>(data)) {
            TryCallAwake(*behaviour);
            TryCallStart(*behaviour);
        }
    for (size_t i = 0; i < _components.size(); ++i) Ref<Component>(_components[i])->ReceiveMessage(message, data);
}

void UiObject::ForceInvalidate() {
    for (const Ref<Component>& component : _components) component->SetDirty();
    for (const Ref<UiObject>& child : _children) child->ForceInvalidate();
}

void UiObject::Update(double deltaMilliseconds) {
    if (isDestroyed() || !_activeInHierarchy || !_hasBehaviourWithUpdateInHierarchy) return;
    for (size_t i = 0; i < _components.size(); ++i) {
        Ref<Component> component = _components[i];
        if (auto* updated = dynamic_cast<IUpdate*>(component.get()); updated && component->isEnabled())
            updated->Update(deltaMilliseconds);
    }
    for (size_t i = 0; i < _children.size(); ++i) Ref<UiObject>(_children[i])->Update(deltaMilliseconds);
}

void UiObject::InvalidateBehaviourWithUpdateInHierarchy() {
    auto updates = [](const Ref<Component>& c) { return dynamic_cast<IUpdate*>(c.get()) != nullptr; };
    auto has = [](const Ref<UiObject>& child) { return child->_hasBehaviourWithUpdateInHierarchy; };
    for (UiObject* o = this; o; o = o->_parent)
        o->_hasBehaviourWithUpdateInHierarchy = std::any_of(o->_components.begin(), o->_components.end(), updates) ||
                                                std::any_of(o->_children.begin(), o->_children.end(), has);
}

// Its end

void UiObject::OnDestroySchedule() {
    _activeSelf = _activeInHierarchy = false;
    for (const Ref<Component>& component : std::vector(_components)) component->setEnabled(false);
    for (const Ref<UiObject>& child : std::vector(_children)) child->ScheduleDestroy();
}

void UiObject::OnDestroy() {
    _activeSelf = _activeInHierarchy = false;
    for (const Ref<UiObject>& child : std::vector(_children)) child->Destroy();
    _children.clear();
    detach();
    HostEngineWrapper::RemoveFromUpdateList(this);
    for (const Ref<Component>& component : std::exchange(_components, {})) component->Destroy();
}
