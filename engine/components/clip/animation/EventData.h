/*
 * Holds a named kind of event and the default values that go with it. A missing name throws, while
 * an empty one is accepted. Disposing it also empties the name that its events report through
 * toString.
 */
#pragma once
#include "base/Object.h"
#include "engine/components/clip/Exception.h"
#include <optional>
#include <string>

/// A kind of event that an animation can fire, with its default values.
class EventData : public Object {
public:
    explicit EventData(const std::optional<std::string>& name) {
        if (!name) throw Exception("name cannot be null.");
        _name = *name;
    }
    const std::string& getName() const { return _name; }
    const std::string& toString() const { return _name; }
    int intValue = 0;
    double floatValue = 0;
    std::string stringValue;

protected:
    void onDispose() override {
        _name.clear();
        stringValue.clear();
        Object::onDispose();
    }

private:
    std::string _name;
};
