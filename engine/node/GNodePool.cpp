/*
 * Hands out copies of one prototype's node tree and uses them again: a node counts as free once it
 * is inactive, and new copies are made only while the pool is below its limit.
 */
#include "engine/node/GNodePool.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/node/GNode.h"

GNodePool::GNodePool(Ref<GPrototype> prototype, int maxCount, int precacheCount)
    : _prototype(prototype), _maxCount(maxCount) {
    for (int i = 0; i < precacheCount && i < maxCount; ++i)
        if (GNode* node = create()) node->setActive(false);
}

GNode* GNodePool::create() {
    Ref<GNode> node = GPrototypeFactory::create<GNode>(*_prototype);
    if (node) _nodes.push_back(node);
    return node;
}

GNode* GNodePool::getNext(GNode* parent) {
    // Nodes that somebody disposed elsewhere leave first, so they are not handed out and do not
    // count towards the limit.
    std::erase_if(_nodes, [](const Ref<GNode>& node) { return node->isDisposed(); });
    GNode* free = nullptr;
    for (const Ref<GNode>& node : _nodes)
        if (!node->isActive()) {
            free = node;
            break;
        }
    if (!free && int(_nodes.size()) < _maxCount) free = create();
    if (!free) return nullptr;
    free->setActive(true);
    if (parent && free->getParent() != parent) parent->addChild(free);
    return free;
}

void GNodePool::onDispose() {
    for (const Ref<GNode>& node : std::exchange(_nodes, {})) node->dispose();
    Object::onDispose();
}
