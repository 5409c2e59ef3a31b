/*
 * Looks up and changes the properties of a prototype, which are told apart by name and state
 * together. The list is searched from the front, so the first match counts.
 */
#include "engine/gui/GPrototype.h"
#include "base/Numbers.h"

const GPrototype::Property* GPrototype::find(std::string_view property, std::string_view state) const {
    for (const Property& p : properties)
        if (p.name == property && p.state == state) return &p;
    return nullptr;
}

std::string GPrototype::get(std::string_view property, std::string_view fallback) const {
    const Property* found = find(property);
    return found ? found->value : std::string(fallback);
}

void GPrototype::set(std::string_view property, std::string_view value, std::string_view state) {
    if (const Property* found = find(property, state)) {
        // The const comes only from find; the property belongs to this object, which set may
        // change.
        const_cast<Property*>(found)->value = value;
        return;
    }
    properties.push_back({std::string(property), std::string(value), std::string(state), 0});
}

bool GPrototype::hasState(std::string_view state) const {
    for (const Property& p : properties)
        if (!p.state.empty() && p.state == state) return true;
    return false;
}

std::string GPrototype::place(int atLine) const {
    return (file.empty() ? "prototype" : file) + ":" + formatNumber(atLine ? atLine : line);
}
