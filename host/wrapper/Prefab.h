#pragma once
#include "host/wrapper/UiObject.h"

/// A template that another one refers to, for parts that a behaviour makes at run time: cards, rows, rewards.
class Prefab : public Object {
public:
    explicit Prefab(std::string name) : _prefabName(std::move(name)) {}
    const std::string& getName() const { return _prefabName; }
    Ref<UiObject> InstantiatePrefab(Transform* parentTransform) const; // throws without a parent

private:
    std::string _prefabName;
};
