#pragma once
#include "base/Class.h"
#include "base/Object.h"
#include <string>

class GPrototype;

/// Makes objects from prototypes. A class is found by its short name, its full name with "_" for ".", or an alias.
class GPrototypeFactory {
public:
    static Ref<Object> createInstance(const GPrototype& prototype);   // null: no such class
    template<class T> static Ref<T> create(const GPrototype& prototype) {
        Ref<Object> made = createInstance(prototype);
        return Ref<T>(dynamic_cast<T*>(made.get()));
    }
    static void initializePrototypes();
    static const Class* getPrototypeClass(const std::string& name);
    static void setPrototypeClass(const std::string& name, const Class& type);
};
