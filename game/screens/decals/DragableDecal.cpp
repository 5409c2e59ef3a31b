/*
 * Shows a picture on a tile of the mine and slides it to another. setMinePosition places it at
 * once, while go() takes time and dispatches onMoved on arrival; both store the tile from which
 * the next go() counts.
 */
#include "game/screens/decals/DragableDecal.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include <cstdlib>
#include <numbers>

static const Register<DragableDecal, GComponent> registered("DragableDecal", [](auto& c) {
    c.property("texture", &DragableDecal::getTexture, &DragableDecal::setTexture);
});

static constexpr double TILE = 60;

void DragableDecal::init() { sprite = getNode()->addComponent<GSprite>(); }

GTexture* DragableDecal::getTexture() const { return sprite ? sprite->getTexture() : nullptr; }

void DragableDecal::setTexture(GTexture* value) {
    if (sprite) sprite->setTexture(value);
}

void DragableDecal::setMinePosition(int x, int y) {
    mineX = x;
    mineY = y;
    getNode()->setPosition(x * TILE + TILE / 2, y * TILE + TILE / 2);
}

void DragableDecal::go(double secondsPerTile, int x, int y, bool rotate) {
    GNode* node = getNode();
    if (!node)
        return MurroError::warning("DragableDecal.go", "Node is null. Position:  [" + formatNumber(mineX) + "," +
                                                           formatNumber(mineY) + "] to [" + formatNumber(x) + "," +
                                                           formatNumber(y) + "]");
    // Along a row or column this counts the tiles: from (2,5) to (5,5) it is |7 - 10| = 3.
    GTweenStep* slide = GTween::create(node, secondsPerTile * std::abs(mineX + mineY - x - y));
    slide->to("x", x * TILE + TILE / 2)->to("y", y * TILE + TILE / 2);
    if (rotate) slide->to("rotation", node->getRotation() + std::numbers::pi / 2 * (x - mineX));
    slide->onComplete(bind(this, [this] { onMoved.dispatch(); }));
    // Stored at the start of the slide, not on arrival, and only after time and rotation were
    // worked out from the old tile.
    mineX = x;
    mineY = y;
}

void DragableDecal::onDispose() {
    sprite = nullptr;
    GComponent::onDispose();
}
