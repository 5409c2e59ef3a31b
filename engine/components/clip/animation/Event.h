#pragma once
#include "engine/components/clip/animation/EventData.h"

/// An event that an animation fired.
class Event : public Object {
public:
    explicit Event(EventData* data) : _data(data) {
        if (!data) throw Exception("data cannot be null.");
    }
    EventData* getData() const { return _data.get(); }
    std::string toString() const { return _data ? _data->getName() : ""; }
    int intValue = 0;
    double floatValue = 0;
    std::string stringValue;

protected:
    void onDispose() override {
        _data = nullptr; // shared by all events of its kind
        stringValue.clear();
        Object::onDispose();
    }

private:
    Ref<EventData> _data;
};
