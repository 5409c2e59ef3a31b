/*
 * Holds a block's place on the board and slides it there in a straight line at an even speed. The
 * owner starts a slide and has to call update until it returns true, which happens once for each
 * slide.
 */
#include "host/minigames/SlidingPuzzleBlock.h"
#include "engine/components/GSprite.h"
#include <algorithm>

SlidingPuzzleBlock::SlidingPuzzleBlock(GNode* holder, GTexture* texture, const SlidingPuzzleCell& startingCoord,
                                       const GPoint& position)
    : startingCoords(startingCoord), coord(startingCoord) {
    auto* sprite = GNode::createWithComponent<GSprite>("block");
    sprite->setTexture(texture);
    _node = sprite->getNode();
    holder->addChild(_node);
    setPosition(position);
}

void SlidingPuzzleBlock::setPosition(const GPoint& position) {
    _position = position;
    // Nodes count y downwards.
    _node->setPosition(position.x, -position.y);
}

// A slide begins wherever the block is now, even amid another. A duration of 0 moves nothing.
void SlidingPuzzleBlock::MoveToPosition(const GPoint& target, double duration) {
    _from = _position;
    _to = target;
    _progress = 0;
    _duration = duration;
}

/// It is there one frame before it says so.
bool SlidingPuzzleBlock::update(double seconds) {
    if (_duration <= 0) return false;
    // A slide of 0.2 seconds at 60 frames takes about 12 updates to arrive and one more to report.
    if (_progress >= 1) {
        _duration = 0;
        return true;
    }
    _progress += seconds / _duration;
    double t = std::clamp(_progress, 0.0, 1.0);
    setPosition({_from.x + (_to.x - _from.x) * t, _from.y + (_to.y - _from.y) * t});
    return false;
}

void SlidingPuzzleBlock::onDispose() {
    _node->dispose();
    Object::onDispose();
}
