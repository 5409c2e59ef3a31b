#pragma once
#include "base/Object.h"
#include <string>
#include <string_view>
#include <vector>

/// A description from which elements, skins, layouts, components and node trees are made, any number of times.
class GPrototype : public Object {
public:
    struct Property {
        std::string name, value, state; // state "" holds always
        int line = 0;
    };
    std::string name; // "element", "textureSkin" ...
    std::vector<Property> properties;
    std::vector<Ref<GPrototype>> children;
    std::string text; // between its tags
    std::string file; // for messages
    int line = 0;

    const Property* find(std::string_view property, std::string_view state = "") const;
    std::string get(std::string_view property, std::string_view fallback = "") const;
    void set(std::string_view property, std::string_view value, std::string_view state = "");
    bool hasState(std::string_view state) const;
    std::string place(int atLine = 0) const; // "skins.xml:12", for messages
};

/// Whatever can be made from a prototype.
class IGPrototypable {
public:
    virtual ~IGPrototypable() = default;
    virtual void bindPrototype(const GPrototype& prototype) = 0;
};
