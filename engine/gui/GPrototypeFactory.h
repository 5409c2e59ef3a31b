#pragma once
#include "base/Class.h"
#include <string>

class GPrototype;

/// Makes objects from prototypes. A class is found by its short name, its full name with "_" for ".", or an alias.
class GPrototypeFactory {
public:
    static Ref<Object> createInstance(const GPrototype& prototype); // null: no such class
    template<class T> static Ref<T> create(const GPrototype& prototype) {
        Ref<Object> made = createInstance(prototype);
        return Ref<T>(dynamic_cast<T*>(made.get()));
    }
    static const Class* getPrototypeClass(const std::string& name);
    static void setPrototypeClass(const std::string& name, const Class& type);

    /// Sets one attribute as a prototype writes it: numbers as 0x630050 too. Unknown ones are a warning.
    static bool setAttribute(Object& object, const GPrototype& prototype, const std::string& name,
                             const std::string& value, int line = 0);
    static Dynamic valueOf(const std::string& text);
};
