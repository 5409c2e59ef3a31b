/*
 * Makes objects from prototypes: the name leads to a class, the class to an instance, and the
 * instance is then filled from the prototype. An object that binds prototypes itself does so; a
 * plain node gets its attributes, components and child nodes here. Names that were resolved or set
 * by hand share one map.
 */
#include "engine/gui/GPrototypeFactory.h"
#include "engine/GDebug.h"
#include "engine/components/GComponent.h"
#include "engine/gui/GPrototype.h"
#include "engine/node/GNode.h"
#include <cstdlib>
#include <unordered_map>

namespace {

std::unordered_map<std::string, const Class*>& classes() {
    // Made at the first call and never deleted, so it can be used while other static objects are
    // still being set up or taken down.
    static auto* map = new std::unordered_map<std::string, const Class*>;
    return *map;
}

/// A node's prototype holds other nodes and components.
void bindNode(GNode& node, const GPrototype& prototype) {
    for (const GPrototype::Property& p : prototype.properties)
        if (p.state.empty()) GPrototypeFactory::setAttribute(node, prototype, p.name, p.value, p.line);
    for (const Ref<GPrototype>& child : prototype.children) {
        const Class* type = GPrototypeFactory::getPrototypeClass(child->name);
        if (type && type->isA(Class::of<GComponent>())) {
            // A component is added to this node directly; createInstance would wrap it in a node
            // of its own.
            if (GComponent* component = node.addComponent(*type)) component->bindPrototype(*child);
        } else if (Ref<GNode> below = GPrototypeFactory::create<GNode>(*child)) {
            node.addChild(below);
        }
    }
}

} // namespace

const Class* GPrototypeFactory::getPrototypeClass(const std::string& name) {
    auto found = classes().find(name);
    if (found != classes().end()) return found->second;
    const Class* type = Class::find(name);
    // "com_game_ui_Button" is looked up as "Button", the part after the last underscore.
    if (!type && name.starts_with("com_")) type = Class::find(name.substr(name.rfind('_') + 1)); // its full name
    // A miss isn't remembered, so a class that becomes known later is still found.
    if (type) classes()[name] = type;
    return type;
}

void GPrototypeFactory::setPrototypeClass(const std::string& name, const Class& type) { classes()[name] = &type; }

Ref<Object> GPrototypeFactory::createInstance(const GPrototype& prototype) {
    const Class* type = getPrototypeClass(prototype.name);
    Ref<Object> made = type ? type->create() : nullptr;
    // The first instance only shows that the class is a component; it is replaced by a node that
    // holds a new one.
    if (dynamic_cast<GComponent*>(made.get())) made = GNode::createWithComponent(*type); // it lives in a node
    if (!made) {
        GDebug::warning(prototype.place() + ": nothing can be made from <" + prototype.name + ">");
        return nullptr;
    }
    if (auto* prototypable = dynamic_cast<IGPrototypable*>(made.get())) prototypable->bindPrototype(prototype);
    else if (auto* node = dynamic_cast<GNode*>(made.get())) bindNode(*node, prototype);
    return made;
}

Dynamic GPrototypeFactory::valueOf(const std::string& text) {
    // "0x10" becomes the number 16, and "0xFFFFFFFF" becomes -1, as the 32 bits are kept and read
    // as signed. A bare "0x" stays text, like everything else.
    if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X'))
        return int32_t(uint32_t(std::strtoul(text.c_str(), nullptr, 16)));
    return text;
}

bool GPrototypeFactory::setAttribute(Object& object, const GPrototype& prototype, const std::string& name,
                                     const std::string& value, int line) {
    if (setProperty(object, name, valueOf(value))) return true;
    GDebug::warning(prototype.place(line) + ": <" + prototype.name + "> has no attribute " + name);
    return false;
}
