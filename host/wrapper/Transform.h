#pragma once
#include "host/wrapper/Component.h"

/// The place of a `UiObject` in the tree.
class Transform : public Component {
public:
    Transform* getParent() const;
    std::vector<Transform*> getChildren() const;
    /// As its last child; out of an earlier parent first. Null takes it out, for its holder to keep.
    void SetParent(Transform* parent);
};
