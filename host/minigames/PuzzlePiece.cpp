/*
 * Keeps a piece's state in pieces' widths and turns it into two nodes, the picture and its shadow.
 * Picking, dropping and locking change flags, the place and the drawing order; update then brings
 * height, tilt, shine and, unless a finger holds it, the place nearer to what the flags ask for.
 */
#include "host/minigames/PuzzlePiece.h"
#include "base/Random.h"
#include "engine/components/GSprite.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double GLIDE = 16, SETTLE = 20; // how quickly a distance shrinks, a second
constexpr double HIGHEST = 1, LYING = 0.3, TILT = 0.09; // radians

// The share that remains depends on the time alone, not on the number of frames. At a rate of 16,
// a frame of 1/60 second leaves about 77 percent of the distance.
double approach(double value, double target, double rate, double seconds) {
    return target + (value - target) * std::exp(-rate * seconds);
}

} // namespace

PuzzlePiece::PuzzlePiece(GNode* holder, GTexture* texture, const GPoint& correctPosition, double size)
    : CorrectPosition(correctPosition), StartPosition(correctPosition), _size(size), _position(correctPosition) {
    auto addPicture = [&](const char* name) {
        auto* sprite = GNode::createWithComponent<GSprite>(name);
        sprite->setTexture(texture);
        holder->addChild(sprite->getNode());
        return Ref<GNode>(sprite->getNode());
    };
    _shadow = addPicture("shadow");
    _shadow->setColor(0x1a1020);
    _node = addPicture("piece");
    update(0);
}

// Only the target changes here, so the piece is seen gliding out of the picture.
void PuzzlePiece::SetOutsidePosition(const GPoint& anchor) {
    StartPosition = anchor;
    IsLockedIn = false;
    _tilt = Random::between(-TILT, TILT);
}

/// It comes on top of all others, and under the finger within a moment.
void PuzzlePiece::pick(const GPoint& pointer) {
    _selected = true;
    // The spot that was touched stays under the finger, so the piece doesn't jump when it is
    // picked.
    _grip = {_position.x - pointer.x, _position.y - pointer.y};
    _shadow->getParent()->putChildToFront(_shadow);
    _node->getParent()->putChildToFront(_node);
    follow(pointer);
}

void PuzzlePiece::follow(const GPoint& pointer) { _position = {pointer.x + _grip.x, pointer.y + _grip.y}; }

bool PuzzlePiece::drop() {
    _selected = false;
    // A distance of exactly 0.5 is a miss. The piece then keeps its StartPosition as its home and
    // glides back.
    return std::hypot(_position.x - CorrectPosition.x, _position.y - CorrectPosition.y) < SNAP_DISTANCE &&
           LockInPuzzle();
}

bool PuzzlePiece::LockInPuzzle() {
    if (IsLockedIn) return false;
    IsLockedIn = true;
    _selected = false;
    _shine = 1;
    // Below whatever still lies about
    _node->getParent()->setChildIndex(_node, 0);
    // Going to the bottom after the piece, the shadow ends up beneath it.
    _shadow->getParent()->setChildIndex(_shadow, 0);
    return true;
}

bool PuzzlePiece::contains(const GPoint& point) const {
    return std::max(std::abs(point.x - _position.x), std::abs(point.y - _position.y)) < 0.6;
}

void PuzzlePiece::update(double seconds) {
    double height = _selected ? HIGHEST : IsLockedIn ? 0 : LYING;
    _height = approach(_height, height, SETTLE, seconds);
    // A held piece is placed by follow alone; gliding would pull it from the finger.
    if (!_selected) {
        const GPoint& home = IsLockedIn ? CorrectPosition : StartPosition;
        _position = {approach(_position.x, home.x, GLIDE, seconds), approach(_position.y, home.y, GLIDE, seconds)};
    }
    double tilt = _selected || IsLockedIn ? 0 : _tilt, x = _position.x * _size, y = _position.y * _size,
           scale = 1 + 0.07 * std::max(0.0, _height - LYING);
    _node->setRotation(approach(_node->getRotation(), tilt, SETTLE, seconds));
    _node->setPosition(x, y);
    _node->setScale(scale, scale);
    _shadow->setRotation(_node->getRotation());
    _shadow->setPosition(x + 20 * _height, y + 28 * _height);
    _shadow->setScale(scale, scale);
    _shadow->setAlpha(0.4 * std::min(1.0, _height * 4));
    _shadow->setVisible(_height > 0.02);

    // Above 1 it only waits, a second for each unit; from 1 down it is a flash that fades in a
    // third of a second. So 1.2 waits 0.2 seconds first.
    _shine = std::max(0.0, _shine - seconds * (_shine > 1 ? 1 : 3));
    double light = 1 + (_shine > 1 ? 0 : _shine * 0.9);
    _node->setRed(light);
    _node->setGreen(light);
    _node->setBlue(light);
}

void PuzzlePiece::onDispose() {
    _node->dispose();
    _shadow->dispose();
    Object::onDispose();
}
