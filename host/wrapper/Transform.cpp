#include "host/wrapper/Transform.h"
#include "base/Register.h"
#include "host/wrapper/HostEngineWrapper.h"

static const Register<Transform, Component> registered("Transform");

Transform* Transform::getParent() const {
    UiObject* parent = getUiObject() ? getUiObject()->getParent() : nullptr;
    return parent ? parent->getTransform() : nullptr;
}

std::vector<Transform*> Transform::getChildren() const {
    std::vector<Transform*> children;
    if (getUiObject())
        for (const Ref<UiObject>& child : getUiObject()->getChildren()) children.push_back(child->getTransform());
    return children;
}

void Transform::SetParent(Transform* parent) {
    Ref<UiObject> object = getUiObject();
    UiObject* above = parent ? parent->getUiObject() : nullptr;
    if (!object || (parent && !above)) return;
    for (UiObject* o = above; o; o = o->getParent())
        if (o == object) return; // nothing hangs below itself
    object->detach();
    if (above) {
        HostEngineWrapper::RemoveFromUpdateList(object);
        object->_parent = above;
        above->_children.push_back(object);
    }
    object->InvalidateActive();
    object->InvalidateBehaviourWithUpdateInHierarchy();
    if (above) above->SendMessage(UiObjectMessages::ChildAdded, this);
}
