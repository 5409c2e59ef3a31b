#pragma once
#include "client/AbstractGameObject.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTweenStep.h"
#include <unordered_map>
#include <vector>

/// Knows all tweens that move a decal. Whoever takes a decal away stops them here, and what should have followed them
/// happens at once: no reward stays on the screen or misses its counter because its flight was cut short.
class TweenController : public AbstractGameObject {
public:
    /// Takes the place of the tween's own completion.
    void addTween(GNode* node, GTweenStep* tween, const Callback<>& callback = {});
    void removeTweens(GNode* node); // forgets them; they run to their end
    void stopTweens(GNode* node); // runs their callbacks now
    void stopAllTweens();
    std::vector<Ref<GNode>> getNodes() const;

private:
    struct TweenControllerData : Object {
        WeakRef<GNode> node;
        WeakRef<GTweenStep> tween;
        Callback<> callback;
    };
    struct Entry {
        Ref<GNode> node;
        std::vector<Ref<TweenControllerData>> tweens; // in the order of registration
    };
    void finishTween(TweenControllerData& data);
    std::unordered_map<GNode*, Entry> _tweens;
};
