// Digging, things that are moved, and light.
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/decals/DragableDecal.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include <algorithm>
#include <numbers>

// Draws what the player sees while blocks are dug, dragged or lit. A dig runs from showBreak,
// which starts the crack frames, the fade and the timers, through throwClods at the blow to
// hideBreak at the end. For dragging, showDraggingUI puts signs on the cells and notes them in
// _draggingUI, hideDraggingUI takes them away again, and showDraggingTile plays the move itself. A
// finished dig and a finished move both end in refreshBeamEmitters, which draws the light anew by
// tracing the emitters with sendBeam and then tells the sensors whether they were hit.
constexpr double QUARTER = std::numbers::pi / 2;

constexpr double BLOW = 0.55; // of the time for a block: then the pickaxe comes down

static std::vector<GTexture*> textures(const std::vector<std::string>& ids) {
    std::vector<GTexture*> found;
    for (const std::string& id : ids) found.push_back(GTextureManager::getTexture(id));
    return found;
}

static void play(GSprite& sprite, const std::vector<GTexture*>& frames, double seconds) {
    Ref<GFrameAnimation> animation = make<GFrameAnimation>();
    animation->setFrames(frames);
    animation->setRepeatable(false);
    animation->setSpeed(seconds * 1000 / double(std::max<size_t>(1, frames.size())));
    animation->gotoAndPlay(0);
    sprite.setFrameAnimation(animation);
}

// Digging: the tile's picture cracks and fades, or breaks in its own way

void MineRenderer::showBreak(MineTile* tile, const Callback<MineTile*>& afterBreak, double digTime, int staminaCost) {
    // Digging closes the signs for dragging, so the two are not on screen together.
    hideDraggingUI();
    if (_breakActuator) {
        MurroError::warning("MineRenderer.showBreak", "Break actuator called while breaking");
        GameHelper::disposeTween(_breakActuator, true);
    }
    // The fade of an earlier dig works on the same node and would go on lowering the alpha that is
    // set back to 1 below.
    GameHelper::disposeTween(_breakAlphaActuator);
    GNode& node = *_breakDecal->getNode();
    const TileView& view = *getView(*tile);
    GPoint place = middleOf(tile->mineX, tile->mineY);
    node.setPosition(place.x, place.y);
    node.setAlpha(1);
    node.setVisible(true);
    _cracks->getNode()->setPosition(place.x, place.y);
    // The cracks are a sprite of their own above or below the block, wanted just for a tile that
    // has a picture but no break animation.
    _cracks->getNode()->setVisible(!view.tileBreakAsset && view.tileAsset);
    _breakDecal->setTexture(nullptr);
    _breakDecal->setFrameAnimation(nullptr);
    if (view.tileBreakAsset) play(*_breakDecal, textures(view.tileBreakAsset->getTextureIds("mine")), digTime);
    else if (view.tileAsset) {
        std::vector<GTexture*> cracks;
        for (int i = 1; i <= 14; ++i) cracks.push_back(GTextureManager::getTexture("break_" + std::to_string(i)));
        play(*_cracks, cracks, digTime);
        _breakDecal->setTextureId(view.tileAsset->getTextureIds("mine")[0]);
        // Easing in keeps the block nearly solid at first: after half the time a cubic curve has
        // taken an eighth of its alpha.
        _breakAlphaActuator = GTween::create(&node, digTime)->to("alpha", 0)->ease(GCubic::easeIn);
        // With a digTime of 2 seconds the clods fly after 1.1. This timer isn't kept in a field,
        // so throwClods checks for itself whether the block still shows.
        GTween::delay(digTime * BLOW, bind(this, &MineRenderer::throwClods));
    } else
        MurroError::warning("MineRenderer.showBreak", "a tile without a picture: " + std::to_string(tile->getTileId()));
    _breakStaminaCost = staminaCost;
    // This timer ends the dig, whichever picture was chosen, even for a tile without one. The Ref
    // keeps the tile alive until hideBreak has passed it to afterBreak.
    _breakActuator = GTween::delay(
        digTime, bind(this, [this, tile = Ref<MineTile>(tile), afterBreak] { hideBreak(tile, afterBreak); }));
    // Of a list separated by commas the first sound is played; without a comma find gives npos and
    // substr takes the whole text.
    if (!tile->sound_dig.empty() && _core->getSoundManager())
        _core->getSoundManager()->playSound(tile->sound_dig.substr(0, tile->sound_dig.find(',')));
}

/// Pieces of the block itself fly from the blow, and outlast it.
void MineRenderer::throwClods() {
    // Where each clod flies, measured from the middle of the block with y downwards, and the scale
    // it is drawn at.
    constexpr struct {
        double x, y, size;
    } CLODS[] = {{-34, -28, 0.32}, {-44, 6, 0.22}, {28, -34, 0.26}, {45, -6, 0.34}, {2, -44, 0.22}, {22, 22, 0.2}};
    GNode& block = *_breakDecal->getNode();
    // The block is invisible once hideBreak has run, and then there is nothing for pieces to come
    // from.
    if (!block.isVisible() || !_core->getPlayerSettings()->isEnabledParticleEffects()) return;
    for (const auto& [x, y, size] : CLODS) {
        GSprite *edge = GNode::createWithComponent<GSprite>("clod"), *clod = GNode::createWithComponent<GSprite>();
        edge->setTextureId("clod_edge");
        // Taken from the block at this moment, so the clods look like the tile that is being dug.
        clod->setTexture(_breakDecal->getTexture());
        clod->getNode()->setScale(0.78, 0.78);
        GNode* node = edge->getNode();
        node->addChild(clod->getNode());
        // A clod starts a third of the way out and then moves by the full offset. The one with x
        // 45 starts at 15 and ends at 60 from the middle, turned by 45 / 15 = 3 radians; those
        // with a negative x turn the other way.
        node->setPosition(block.getX() + x / 3, block.getY() + y / 3);
        node->setScale(size, size);
        _clods->addChild(node);
        GTween::create(node, 0.2)
            ->by("x", x)
            ->by("y", y)
            ->to("rotation", x / 15)
            ->ease(GQuad::easeOut)
            ->next(0.2)
            ->by("y", 28)
            ->to("alpha", 0)
            ->ease(GQuad::easeIn)
            ->onComplete(bind(node, &GNode::dispose));
    }
}

/// What follows may begin to dig the next tile, so this one's picture goes first.
void MineRenderer::hideBreak(MineTile* tile, const Callback<MineTile*>& afterBreak) {
    payRefundBack();
    // Cleared before afterBreak, which may call showBreak again: a handle still set would be taken
    // for a dig in progress, and clearing it later would lose the new one.
    _breakActuator = _breakAlphaActuator = nullptr;
    _breakStaminaCost = 0;
    _breakDecal->getNode()->setVisible(false);
    _cracks->getNode()->setVisible(false);
    afterBreak(tile);
    // Comes after afterBreak, so that the light is traced through the mine as that call leaves it.
    refreshBeamEmitters();
}

// Where a thing can be moved to

GNode* MineRenderer::addDraggingUI(const char* textureId, int x, int y, const std::string& id, double rotation,
                                   double offsetX, double offsetY) {
    // The id has to begin with "drag" or "energy", since hideDraggingUI removes the decals by
    // these prefixes. The cell is noted beside the decal because the offsets may move the picture
    // off the cell's middle.
    GPoint place = middleOf(x, y);
    GNode* decal = _decalManager->createSpriteDecal(textureId, place.x + offsetX, place.y + offsetY, id, rotation);
    _draggingUI.push_back({decal, x, y});
    return decal;
}

// The first cell is where the tile's own signs go. With `turn` and at least three cells, the next
// two carry the handles for rotating, and the places to move to begin at index 3; otherwise they
// begin at 1.
void MineRenderer::showDraggingUI(const DraggablePositions& positions, bool turn, MineTile* tile) {
    hideDraggingUI();
    const auto& cells = positions.positions;
    if (cells.empty()) return;
    auto [x0, y0] = cells[0];
    size_t first = 1; // that it can be moved to
    if (turn && cells.size() >= 3) {
        // Two handles in one row lie left and right of the tile, else they lie above and below it,
        // and the pictures differ accordingly.
        bool beside = cells[1].y == cells[2].y;
        addDraggingUI(beside ? "drag_rotateLeftSide" : "drag_rotateLeftTop", cells[1].x, cells[1].y, "dragLeft");
        addDraggingUI(beside ? "drag_rotateRightSide" : "drag_rotateRightBottom", cells[2].x, cells[2].y, "dragRight");
        first = 3;
    } else if (!turn) {
        constexpr double OFFSET = 27;
        constexpr const char* ARROW = "sipka_na_draggable";
        // The arrow's picture points right when unturned, so left is half a turn and up a quarter
        // turn back. The offset pushes it from the middle towards its side.
        if (positions.arrow_left) addDraggingUI(ARROW, x0, y0, "drag_left", -2 * QUARTER, -OFFSET, 0);
        if (positions.arrow_right) addDraggingUI(ARROW, x0, y0, "drag_right", 0, OFFSET, 0);
        if (positions.arrow_top) addDraggingUI(ARROW, x0, y0, "drag_top", -QUARTER, 0, -OFFSET);
        if (positions.arrow_bottom) addDraggingUI(ARROW, x0, y0, "drag_bottom", QUARTER, 0, OFFSET);
    }
    int price = tile->getDraggableStaminaCost();
    for (size_t i = first; i < cells.size(); ++i) {
        auto [x, y] = cells[i];
        addDraggingUI("mine_drag_place", x, y, "drag" + std::to_string(i));
        // Steps across plus steps down, times the price of one: from (4, 7) to (6, 6) at a price
        // of 5 it is (2 + 1) * 5 = 15. A cost of zero gets no number.
        int cost = (std::abs(x - tile->mineX) + std::abs(y - tile->mineY)) * price;
        if (cost > 0) addDraggingUI(getStaminaRenderDecalName(cost).c_str(), x, y, "energy" + std::to_string(i));
    }
    // No place is left to move to, though the tile is a movable one: the tile itself gets the
    // cancel sign instead.
    if (cells.size() <= first && tile->canMove()) addDraggingUI("mine_drag_cancel", x0, y0, "dragCancel");
    _isDraggingUI = true;
}

// The cost is part of the texture's name, so a picture must exist for each number that can come
// up. Energy that exactly equals the cost counts as enough.
std::string MineRenderer::getStaminaRenderDecalName(int cost) const {
    bool enough = _core->getEnergyManager()->getCurrentEnergy(energyKind()) >= cost;
    return (enough ? "mine_energy_tile_energy_" : "mine_energy_tile_energy_red_") + formatNumber(cost);
}

void MineRenderer::hideDraggingUI() {
    _isDraggingUI = false;
    _decalManager->removeDecalsByPrefix("drag");
    _decalManager->removeDecalsByPrefix("energy");
    // Emptied along with the decals, so that getDraggingUI doesn't hand out signs that are gone.
    _draggingUI.clear();
    updateUi(_character->mineX, _character->mineY);
}

// A cell can hold several signs, such as a place and its cost, so the texture tells them apart.
// The four arrows share cell and texture; for them the one added first is returned.
GNode* MineRenderer::getDraggingUI(const std::string& textureId, int x, int y) const {
    for (const DraggingDecal& entry : _draggingUI) {
        GSprite* sprite = entry.decal && entry.x == x && entry.y == y ? entry.decal->getComponent<GSprite>() : nullptr;
        if (sprite && sprite->getTexture() && sprite->getTexture()->getId() == textureId) return entry.decal;
    }
    return nullptr;
}

void MineRenderer::showDraggingTile(MineTile* from, MineTile* to, double secondsPerTile) {
    const TileView* view = getView(*from);
    if (!view || !view->draggableAsset) return;
    _draggableDecal->getNode()->setVisible(true);
    _draggableDecal->setMinePosition(from->mineX, from->mineY);
    // A status of 1 is drawn unturned, and each step above it adds a quarter turn: 3 gives half a
    // turn.
    _draggableDecal->getNode()->setRotation(QUARTER * (int(from->draggableStatus) - 1));
    _draggableDecal->setTexture(GTextureManager::getTexture(view->draggableAsset->getTextureIds("mine")[0]));
    // Listens before go is called, so that the end of even a very short move isn't missed. addOnce
    // keeps listeners from piling up on the decal, which is used again for the next move.
    _draggableDecal->onMoved.addOnce(bind(this, [this] {
        _draggableDecal->getNode()->setVisible(false);
        refreshBeamEmitters();
    }));
    _draggableDecal->go(secondsPerTile, to->mineX, to->mineY, from->canRotate());
}

// Light

void MineRenderer::addBeamEmitter(MineTile* tile) { addUnique(_beamEmitters, tile); }

// Order matters here: the flags are zeroed, the beams add their colours to them, and then the
// sensors are checked. A sensor in the list must have a beacon. The flag _refreshingEmitters makes
// a call that comes back here during the refresh return at once.
void MineRenderer::refreshBeamEmitters() {
    if (_refreshingEmitters || !_rendering || !_mineLoader) return;
    _refreshingEmitters = true;
    for (const WeakRef<MineTile>& sensor : _beamSensors)
        if (sensor) sensor->beacon->beamFlag = 0;
    _beamContainer->disposeChildren();
    std::vector<MineTile*> hits;
    for (const WeakRef<MineTile>& emitter : _beamEmitters)
        if (emitter && emitter->isBeamEmitter())
            if (MineTile* hit = sendBeam(*emitter)) hits.push_back(hit);
    TilesLoaderCSV& tiles = *_core->getLoadersManager()->getTilesLoader();
    // Goes through a copy, because checking a sensor may lead to changes in the list itself.
    for (const WeakRef<MineTile>& sensor : std::vector(_beamSensors)) {
        if (!sensor) continue;
        bool lit = contains(hits, sensor.get());
        // Sensors that aren't hit are told so too, which lets them go off again. A hit counts if
        // the block is dug away or its kind lets light in.
        sensor->beacon->checkSensorBeacon(
            lit && (sensor->tileStatus == MineTile::DUG || tiles.getTranslucent(sensor->getTileId()) == 1));
    }
    _refreshingEmitters = false;
}

/// Where light goes on that meets a mirror; none: its back stops it.
static Heading reflect(Heading way, Heading mirror) {
    if (way == turnRight(mirror)) return mirror;
    return way == turnRight(mirror, 2) ? turnLeft(mirror) : Heading::NONE;
}

// Follows one beam cell by cell, drawing it on the way, and returns the tile that stops it, or
// null if it leaves the mine or never ends. The emitter's own cell is stepped over before the
// first look.
MineTile* MineRenderer::sendBeam(const MineTile& emitter) {
    constexpr int COLORS[] = {0, 0xFFFF00, 0xFF0000, 0x00FFFF, 0x00FF00};
    Heading way = emitter.draggableStatus;
    if (way < Heading::RIGHT || way > Heading::UP) return nullptr;
    // Clamped because it is an index into COLORS and BEAM_COLOR_FLAGS.
    int color = std::clamp(emitter.lightColor, 0, 4), x = emitter.mineX, y = emitter.mineY;
    GSprite* last = nullptr;
    // mirrors may send it in a circle
    for (int steps = 0; steps < _mineLoader->getMineWidth() * _mineLoader->getMineHeight() * 4; ++steps) {
        x += dx(way), y += dy(way);
        MineTile* tile = _mineLoader->getTileAt(x, y);
        if (!tile) return nullptr;
        // A tile that lets the beam pass is asked for neither mirror nor filter; a mirror in turn
        // goes before a filter.
        bool passes = tile->isBeamPass();
        Heading mirror = passes ? Heading::NONE : tile->getMirror();
        bool isMirror = mirror != Heading::NONE;
        int filter = passes || isMirror ? 0 : tile->getFilter();
        Heading turned = isMirror ? reflect(way, mirror) : way;
        bool isStopped = turned == Heading::NONE || (!passes && !isMirror && !filter);
        if (isStopped) {
            // Added with OR, since beams of several colours may end on the same tile.
            if (tile->beacon) tile->beacon->beamFlag |= BEAM_COLOR_FLAGS[color];
            // The piece before the obstacle becomes the end piece, but a corner stays a corner.
            // Through three open cells to a wall the beam is start, simple, end.
            if (last && last->getTextureId() != "laser_yellow_corner") last->setTextureId("laser_yellow_end");
            return tile;
        }
        if (!filter) {
            auto add = [&](const char* texture) {
                GSprite* sprite = GNode::createWithComponent<GSprite>("beam");
                GPoint place = middleOf(x, y);
                sprite->setTextureId(texture);
                sprite->getNode()->setPosition(place.x, place.y);
                sprite->getNode()->setRotation(QUARTER * (int(isMirror ? mirror : way) - 1));
                sprite->getNode()->setVisible(tile->isVisible());
                _beamContainer->addChild(sprite->getNode());
                return sprite;
            };
            // Just this outer piece is kept in `last` and coloured; the core is added after it
            // with its own colour unchanged.
            last = add(isMirror ? "laser_yellow_corner" : last ? "laser_yellow_simple" : "laser_yellow_start");
            last->getNode()->setColor(COLORS[color]);
            add(isMirror ? "laser_core_corner" : "laser_core");
        } else color = std::clamp(filter, 0, 4);
        way = turned;
    }
    return nullptr;
}
