/*
 * Keeps tiles in a flat list of cells, row by row, and draws those in the camera's view. A tile of
 * several cells stands in each of them by reference, and its `mapX` and `mapY` tell which one is
 * the anchor. `setTile` keeps cells and anchor in step through `fill`. `render` finds the range of
 * cells in view, advances each tile it meets there once a frame and draws its current texture.
 */
#include "engine/tilemap/GTileMap.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/components/GCamera.h"
#include "engine/context/IGContext.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include <algorithm>
#include <cmath>

static const Register<GTile> tile("GTile", [](auto& c) {
    c.property("rotation", &GTile::rotation);
    c.property("alpha", &GTile::alpha);
    c.property("scaleX", &GTile::scaleX);
    c.property("scaleY", &GTile::scaleY);
    c.property("red", &GTile::red);
    c.property("green", &GTile::green);
    c.property("blue", &GTile::blue);
    c.property("visible", &GTile::visible);
    c.property("g2d_speed", &GTile::getSpeed, &GTile::setSpeed);
});
static const Register<GTileMap, GComponent> map("GTileMap");

void GTile::setFrames(const std::vector<GTexture*>& frames) {
    _frames.assign(frames.begin(), frames.end());
    texture = frames.empty() ? nullptr : frames.front();
    _course.current = 0;
    _course.time = 0;
    _course.playing = frames.size() > 1;
}

void GTile::gotoFrame(int frame) {
    if (_frames.empty()) return;
    _course.current = std::clamp(frame, 0, int(_frames.size()) - 1);
    // Out of range goes to the nearest end: frame 9 of four becomes 3.
    _course.time = 0;
    texture = _frames[size_t(_course.current)];
}

void GTile::playOnce(bool fromTheEnd) {
    _course.repeatable = false;
    _course.yoyo = false;
    _course.reversed = fromTheEnd;
    gotoAndPlay(fromTheEnd ? int(_frames.size()) - 1 : 0);
}

void GTile::update(double delta) {
    if (_course.advance(delta, int(_frames.size()))) texture = _frames[size_t(_course.current)];
}

void GTileMap::setSize(int columns, int rows, double tileWidth, double tileHeight) {
    _columns = std::max(0, columns);
    _rows = std::max(0, rows);
    _tileWidth = tileWidth;
    _tileHeight = tileHeight;
    _tiles.assign(size_t(_columns) * size_t(_rows), nullptr);
}

GTile* GTileMap::getTile(int index) const {
    return index >= 0 && size_t(index) < _tiles.size() ? _tiles[size_t(index)].get() : nullptr;
}

// Without the test of x, a cell past the right edge would be found in the next row: with 10
// columns, x = 10 and y = 0 make index 10, which is the cell 0, 1.
GTile* GTileMap::getTile(int x, int y) const { return x >= 0 && x < _columns ? getTile(x + y * _columns) : nullptr; }

void GTileMap::setTile(int index, GTile* tile) {
    // An index within the list means there is at least one column, so the division is sound.
    if (index >= 0 && size_t(index) < _tiles.size()) setTile(index % _columns, index / _columns, tile);
}

void GTileMap::fill(int x, int y, const GTile& like, GTile* from, GTile* to) {
    for (int row = y; row < std::min(_rows, y + std::max(1, like.sizeY)); ++row)
        for (int column = x; column < std::min(_columns, x + std::max(1, like.sizeX)); ++column) {
            Ref<GTile>& cell = _tiles[size_t(column + row * _columns)];
            // With `from`, only cells that still hold it change, so tiles set over a large one
            // since then stay.
            if (!from || cell == from) cell = to;
        }
}

void GTileMap::setTile(int x, int y, GTile* tile) {
    if (x < 0 || y < 0 || x >= _columns || y >= _rows) return;
    // Held here because emptying the cells may drop the last other reference while the old tile's
    // sizes are still being read.
    Ref<GTile> old = getTile(x, y), next = tile;
    // A large tile that loses its anchor leaves all its cells.
    if (old && old != tile && old->mapX == x && old->mapY == y) fill(x, y, *old, old, nullptr);
    if (!tile) {
        _tiles[size_t(x + y * _columns)] = nullptr;
        return;
    }
    tile->mapX = x;
    tile->mapY = y;
    fill(x, y, *tile, nullptr, tile);
}

void GTileMap::render(GCamera& camera, bool) {
    IGContext* context = Engine::instance().getContext();
    if (!context || _tiles.empty() || _tileWidth <= 0 || _tileHeight <= 0) return;
    GNode& node = *getNode();
    double scaleX = node.getWorldScaleX(), scaleY = node.getWorldScaleY(), angle = node.getWorldRotation();
    // The cell range below divides by these.
    if (scaleX == 0 || scaleY == 0) return;
    double left = node.getWorldX() - _columns * _tileWidth * scaleX / 2,
           top = node.getWorldY() - _rows * _tileHeight * scaleY / 2;

    int firstX = 0, firstY = 0, lastX = _columns - 1, lastY = _rows - 1;
    // The range holds only for an upright view; once node or camera is turned, all cells are
    // drawn.
    if (angle == 0 && camera.rotation == 0) {
        GRectangle stage = context->getStageViewRect();
        double halfWidth = stage.width * camera.normalizedViewWidth / 2 / camera.scaleX + horizontalMargin;
        double halfHeight = stage.height * camera.normalizedViewHeight / 2 / camera.scaleY + verticalMargin;
        // With 20 columns of 100 around 0, `left` is -1000; a camera at 0 with a half width of 400
        // sees columns 6 to 14. Rounding down matters for a map wholly to the right of the view:
        // the last column becomes -1 and nothing is drawn, where a plain cast could give 0.
        firstX = std::max(firstX, int(std::floor((camera.x - halfWidth - left) / (_tileWidth * scaleX))));
        lastX = std::min(lastX, int(std::floor((camera.x + halfWidth - left) / (_tileWidth * scaleX))));
        firstY = std::max(firstY, int(std::floor((camera.y - halfHeight - top) / (_tileHeight * scaleY))));
        lastY = std::min(lastY, int(std::floor((camera.y + halfHeight - top) / (_tileHeight * scaleY))));
    }
    int frame = Engine::instance().getCurrentFrameId();
    double delta = Engine::instance().getCurrentFrameDeltaTime(), s = std::sin(angle), c = std::cos(angle);
    GColor above{node.getWorldRed(), node.getWorldGreen(), node.getWorldBlue(), node.getWorldAlpha()};
    for (int y = firstY; y <= lastY; ++y)
        for (int x = firstX; x <= lastX; ++x) {
            GTile* tile = _tiles[size_t(x + y * _columns)];
            if (!tile) continue;
            // A large tile is drawn once: by the first of its cells in view.
            if ((tile->sizeX > 1 || tile->sizeY > 1) &&
                (x != std::max(firstX, tile->mapX) || y != std::max(firstY, tile->mapY)))
                continue;
            // Comes before the test of visibility, so hidden tiles in view play on. Those out of
            // view stand still and don't catch up later.
            if (tile->_advancedFrame != frame) {
                tile->_advancedFrame = frame;
                tile->update(delta);
            }
            GTexture* texture = tile->texture;
            if (!tile->visible || !texture || texture->isEmpty()) continue;
            // A small tile may be set in many cells, and its `mapX` and `mapY` know only the
            // latest, so the cell itself counts.
            int anchorX = tile->sizeX > 1 || tile->sizeY > 1 ? tile->mapX : x,
                anchorY = tile->sizeX > 1 || tile->sizeY > 1 ? tile->mapY : y;
            // The middle of the anchor cell: column 3 of that map lies at -1000 + 3.5 * 100 =
            // -650.
            double px = left + (anchorX + 0.5) * _tileWidth * scaleX, py = top + (anchorY + 0.5) * _tileHeight * scaleY;
            if (angle != 0) {
                // The grid was laid out upright, so each position is turned around the node.
                double dx = px - node.getWorldX(), dy = py - node.getWorldY();
                px = node.getWorldX() + dx * c - dy * s;
                py = node.getWorldY() + dx * s + dy * c;
            }
            context->draw(*texture, px, py, scaleX * tile->scaleX, scaleY * tile->scaleY, angle + tile->rotation,
                          above * GColor{tile->red, tile->green, tile->blue, tile->alpha}, blendMode, nullptr);
        }
}

void GTileMap::captureMouseInput(GMouseInput& input) { input.captured = true; }

void GTileMap::onDispose() {
    // With no cells left, `render` returns at once and `getTile` gives null.
    _tiles.clear();
    GRenderable::onDispose();
}
