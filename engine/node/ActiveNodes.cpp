#include "engine/node/ActiveNodes.h"
#include "engine/node/GNode.h"

bool isActiveInTree(const GNode* node) {
    if (!node) return false;
    for (; node; node = node->getParent())
        if (!node->isActive()) return false;
    return true;
}
