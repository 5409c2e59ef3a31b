#pragma once
#include "base/Object.h"
#include <string>

class GNode;
class GPrototype;

/// Something that a node can do. Derive, register the class, and override `init` and `onDispose`.
class GComponent : public Object {
public:
    /// Null once the node is gone.
    GNode* getNode() const { return _node.get(); }
    /// Called once the component sits on its node.
    virtual void init() {}
    /// Writes the component into a prototype, and takes its values from one.
    virtual Ref<GPrototype> getPrototype(Ref<GPrototype> prototype = nullptr);
    virtual void bindPrototype(const GPrototype& prototype);

protected:
    void onDispose() override;   // an override ends with its base's

private:
    friend class GNode;
    WeakRef<GNode> _node;
};
