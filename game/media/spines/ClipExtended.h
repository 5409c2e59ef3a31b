/*
 * Keeps a clip together with the node it sits on. Both exist only after init; before it the
 * getters for them return null and drawInGrey does nothing.
 */
#pragma once
#include "engine/components/clip/GClip.h"
#include "engine/context/GFilter.h"
#include "engine/node/GNode.h"
#include <string>

/// A node with a clip on it.
class ClipExtended : public Object {
public:
    void init() {
        _spine = GNode::createWithComponent<GClip>();
        _node = _spine->getNode();
    }
    void setId(const std::string& id) { _id = id; } // for messages
    const std::string& getId() const { return _id; }
    GClip* getSpine() const { return _spine.get(); }
    ClipStructure* getActiveStructure() const { return _spine ? _spine->getActiveStructure() : nullptr; }
    // Each symbol of the active structure gets a filter of its own. A structure made active later
    // isn't touched, so call this again after a switch.
    void drawInGrey() { // what shows now
        if (ClipStructure* shown = getActiveStructure())
            for (const Ref<Symbol>& symbol : shown->drawOrder2) symbol->setFilter(make<GDesaturateFilter>());
    }
    GNode* getNode() const { return _spine ? _spine->getNode() : nullptr; }

private:
    Ref<GClip> _spine;
    Ref<GNode> _node;
    std::string _id;
};
