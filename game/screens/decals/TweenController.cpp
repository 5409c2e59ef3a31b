/*
 * Keeps for each node the tweens that move it, with the callback that belongs to each, and holds
 * the node as long as its entry stands. addTween makes finishTween the tween's completion, which
 * drops the record and then runs the callback. stopTweens runs the callbacks itself before it
 * disposes the tweens.
 */
#include "game/screens/decals/TweenController.h"
#include "game/screens/utils/GameHelper.h"

void TweenController::addTween(GNode* node, GTweenStep* tween, const Callback<>& callback) {
    Ref<TweenControllerData> data = make<TweenControllerData>();
    data->node = node;
    data->tween = tween;
    data->callback = callback;
    Entry& entry = _tweens[node];
    entry.node = node;
    entry.tweens.push_back(data);
    tween->onComplete(bind(this, [this, data] { finishTween(*data); }));
}

void TweenController::finishTween(TweenControllerData& data) {
    // After removeTweens nothing is found here, yet the callback still runs, because the
    // completion holds the record itself.
    if (auto found = _tweens.find(data.node.get()); found != _tweens.end())
        std::erase_if(found->second.tweens, [&](const Ref<TweenControllerData>& held) { return held.get() == &data; });
    data.callback();
}

void TweenController::removeTweens(GNode* node) { _tweens.erase(node); }

void TweenController::stopTweens(GNode* node) {
    auto found = _tweens.find(node);
    if (found == _tweens.end()) return;
    Entry stopped = std::move(found->second); // a callback may register the node anew
    _tweens.erase(found);
    for (const Ref<TweenControllerData>& data : stopped.tweens) {
        data->callback();
        GameHelper::disposeTween(data->tween);
    }
}

void TweenController::stopAllTweens() {
    // Works on a copy of the nodes, since stopTweens erases from the map and its callbacks may add
    // to it.
    for (const Ref<GNode>& node : getNodes()) stopTweens(node);
}

std::vector<Ref<GNode>> TweenController::getNodes() const {
    std::vector<Ref<GNode>> nodes;
    for (const auto& [key, entry] : _tweens) nodes.push_back(entry.node);
    return nodes;
}
