#pragma once
#include "engine/gui/GPrototype.h"
#include <string>

class GNode;

/// Something that a node can do. Derive, register the class, and override `init` and `onDispose`.
class GComponent : public Object, public IGPrototypable {
public:
    /// Null once the node is gone.
    GNode* getNode() const { return _node.get(); }
    /// Called once the component sits on its node.
    virtual void init() {}
    void bindPrototype(const GPrototype& prototype) override;

protected:
    void onDispose() override; // an override ends with its base's

private:
    friend class GNode;
    WeakRef<GNode> _node;
};
