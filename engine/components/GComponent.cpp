#include "engine/components/GComponent.h"
#include "base/Register.h"
#include "engine/gui/GPrototype.h"
#include "engine/node/GNode.h"

static const Register<GComponent> registered("GComponent");

Ref<GPrototype> GComponent::getPrototype(Ref<GPrototype> prototype) {
    if (!prototype) prototype = make<GPrototype>();
    if (prototype->name.empty()) prototype->name = Class::of(*this).getName();
    return prototype;
}

void GComponent::bindPrototype(const GPrototype& prototype) {
    for (const GPrototype::Property& property : prototype.properties)
        if (property.state.empty()) setProperty(*this, property.name, property.value);
}

void GComponent::onDispose() {
    _node = nullptr;
    Object::onDispose();
}
