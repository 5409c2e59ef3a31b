/*
 * Sets a component's attributes from a prototype and lets go of the node on disposal.
 */
#include "engine/components/GComponent.h"
#include "base/Register.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/node/GNode.h"

static const Register<GComponent> registered("GComponent");

void GComponent::bindPrototype(const GPrototype& prototype) {
    // A property that names a state is passed over here.
    for (const GPrototype::Property& p : prototype.properties)
        if (p.state.empty()) GPrototypeFactory::setAttribute(*this, prototype, p.name, p.value, p.line);
}

void GComponent::onDispose() {
    _node = nullptr;
    Object::onDispose();
}
