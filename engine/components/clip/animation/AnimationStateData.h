#pragma once
#include "engine/components/clip/ClipStructureData.h"

/// The document whose animations a state plays.
class AnimationStateData : public Object {
public:
    explicit AnimationStateData(ClipStructureData* data) : _structureData(data) {}
    ClipStructureData* getStructureData() const { return _structureData.get(); }

protected:
    void onDispose() override {
        _structureData = nullptr; // other clips may still use it
        Object::onDispose();
    }

private:
    Ref<ClipStructureData> _structureData;
};
