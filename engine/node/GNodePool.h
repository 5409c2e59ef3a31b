#pragma once
#include "base/Object.h"

class GNode;
class GPrototype;

/// Copies of one node tree for things that come and go all the time. Setting a node inactive gives it back.
class GNodePool : public Object {
public:
    GNodePool(Ref<GPrototype> prototype, int maxCount, int precacheCount = 0);
    /// An inactive node made active again, a new one below the limit, or null. New ones are added to `parent`.
    GNode* getNext(GNode* parent = nullptr);

protected:
    void onDispose() override; // disposes all its nodes

private:
    GNode* create();
    Ref<GPrototype> _prototype;
    std::vector<Ref<GNode>> _nodes;
    int _maxCount;
};
