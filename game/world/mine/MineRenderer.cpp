/*
 * Builds the layers of a mine's picture once, then fills them anew for each floor. A floor comes
 * in through prepare(), which makes one view per tile, and render(), which has the textures made
 * and ends in drawFloor(); clear() takes it down again. Views and shadow cells lie in vectors
 * indexed by the tile's mineIndex, and the tile maps use the same index. _rendering is true from
 * render() to clear() and tells late callbacks whether the floor still stands. Energy paid for a
 * tile that is still being dug is given back when the hero leaves.
 */
#include "game/world/mine/MineRenderer.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/components/GSprite.h"
#include "engine/components/GText.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tilemap/GTileMap.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/decals/DragableDecal.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/OffScreenIndicator.h"
#include "game/world/mine/ShadowType.h"
#include "game/world/mine/TextureGenerator.h"
#include "gui/cameras/CameraDragManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/services/IDevConsole.h"
#include <algorithm>
#include <cmath>

// The textures are created and disposed under this one name, so render() and disposeTexture() must
// both use it.
constexpr const char* ATLAS = "mine";
constexpr int SIZE = MineTile::SIZE;
constexpr int MINIGAME_INDICATOR_OFFSET_X = 4, MINIGAME_INDICATOR_OFFSET_Y = -25;

// Layers

GTileMap* MineRenderer::addMap(Layer layer) {
    // Each new map becomes the last child, so the order of the calls in setup() decides what is
    // drawn over what. _maps holds it weakly: the node tree keeps it alive.
    GTileMap* map = GNode::createWithComponent<GTileMap>();
    getNode()->addChild(map->getNode());
    _maps[layer] = map;
    return map;
}

GNode* MineRenderer::addContainer(const char* name) {
    // The local Ref holds the node until addChild() has taken it; the caller gets a plain pointer,
    // which is good for as long as the node stays in the tree.
    Ref<GNode> node = make<GNode>(name);
    getNode()->addChild(node);
    return node;
}

// The order of the children is the order of drawing, from the darkness at the back to the testers'
// marks in front. A new layer has to be put in at its right place here, not just at the end.
void MineRenderer::setup(Core* core) {
    _core = core;
    auto add = [&]<class T>(T* component) {
        getNode()->addChild(component->getNode());
        return component;
    };
    // beyond the floor's edges, as under the fog
    GSprite* darkness = add(GNode::createWithComponent<GSprite>("darkness"));
    darkness->setTextureId("g2d_white");
    darkness->getNode()->setColor(0x1a1020);
    // A white picture, tinted and stretched far beyond the floor, so that its edge doesn't come
    // into view.
    darkness->getNode()->setScale(10000, 10000);
    addMap(BACKGROUND);
    addMap(BACKGROUND_ADDON);
    addMap(BACKGROUND_ADDON_OVERRIDE);
    _addonClips[size_t(AddonLayer::BACKGROUND)] = addContainer("background clips");
    addMap(MISC);
    addMap(TILE);
    addMap(FOREGROUND_ADDON);
    _addonClips[size_t(AddonLayer::FOREGROUND)] = addContainer("foreground clips");
    _breakDecal = add(GNode::createWithComponent<GSprite>("break"));
    _breakDecal->getNode()->setVisible(false);
    _cracks = add(GNode::createWithComponent<GSprite>("cracks")); // they stay when the block has faded
    _cracks->getNode()->setScale(0.5, 0.5);
    _cracks->getNode()->setVisible(false);
    _clods = addContainer("clods");
    addMap(SHADOW);
    addMap(STATIC_ADDON);
    _addonClips[size_t(AddonLayer::STATIC)] = addContainer("static clips");
    addMap(DRAGGABLE);
    addMap(FOG);
    GTileMap* ui = addMap(UI);
    ui->getNode()->setMouseEnabled(true);
    // The place of the press is kept in world coordinates, because the ground may move under the
    // finger before it is lifted. If the finger leaves the map the press is forgotten, and
    // mouseUp_handler() falls back on the place of its own event.
    ui->getNode()->onMouseDown().add(bind(this, [this](const GMouseInput& input) {
        _pressed = {input.worldX, input.worldY};
    }));
    ui->getNode()->onMouseOut().add(bind(this, [this](const GMouseInput&) { _pressed.reset(); }));
    ui->getNode()->onMouseUp().add(bind(this, &MineRenderer::mouseUp_handler));
    addMap(DIGGING_QUEUE);
    _npcContainer = addContainer("people");
    addMap(MINI_GAME); // above whoever offers it
    _draggableDecal = add(GNode::createWithComponent<DragableDecal>("dragged"));
    _draggableDecal->getNode()->setVisible(false);
    _character = GNode::createWithComponent<Character>("hero");
    _character->setup(core, this);
    add(_character.get());
    _arrow = add(GameHelper::getArrowAnimation());
    _beamContainer = addContainer("beams");
    // One round takes 1.5 seconds: 0.9 down to an alpha of 0.75 and 0.6 back to 1. The tween works
    // on the container, so beams put in later pulse in step with the others.
    GTween::create(_beamContainer, 0.9) // light lives
        ->name("start")
        ->to("alpha", 0.75)
        ->ease(GQuad::easeInOut)
        ->next(0.6)
        ->to("alpha", 1)
        ->ease(GQuad::easeInOut)
        ->repeat("start");
    _npcDialogContainer = addContainer("dialogs");
    _decalManager = add(GNode::createWithComponent<DecalContainerHD>("decals"));
    _decalManager->setup(core);
    _tutorialContainer = addContainer("tutorial");
    _devContainer = addContainer("testers' marks");
}

// A floor

std::vector<Ref<Asset>> MineRenderer::prepare(const MineLoader& floor) {
    std::vector<Ref<Asset>> wanted;
    // The old views are moved out of _views before they are disposed, so getView() finds none of
    // them while that goes on.
    for (const Ref<TileView>& view : std::exchange(_views, {})) view->dispose();
    _views.reserve(floor.getTiles().size());
    // getView() looks a view up by mineIndex, so the loader's list has to be in the order of that
    // index. The pictures that the views want are gathered in one list for the caller to load
    // before render().
    for (const Ref<MineTile>& tile : floor.getTiles()) _views.emplace_back(make<TileView>(tile))->updateAssets(&wanted);
    return wanted;
}

TileView* MineRenderer::getView(const MineTile& tile) const {
    // The cast turns a negative index into a huge one, which fails the same bounds check. A tile
    // of another floor may have a valid index here, so the view counts only if it was made for
    // this very tile.
    TileView* view = size_t(tile.mineIndex) < _views.size() ? _views[size_t(tile.mineIndex)].get() : nullptr;
    return view && &view->getTile() == &tile ? view : nullptr;
}

void MineRenderer::redraw(MineTile& tile, bool updateAssets) {
    TileView* view = getView(tile);
    // A tile of another floor has no view here and is passed over. For the others the order
    // matters: first the pictures, then the cells made from them, and last the maps that show
    // those cells.
    if (!view) return;
    if (updateAssets) view->updateAssets();
    view->updateRenderers();
    updateTileRenderer(*view);
}

void MineRenderer::render(const Callback<>& callback, MineLoader* loader) {
    _core->setLoadingProgressStep("mine_render");
    _renderCallback = callback;
    // Set before the energy textures are asked for, since the callback below takes a false value
    // as a sign that the floor was left in the meantime.
    _rendering = true;
    _mineLoader = loader;
    _character->setupInTowerFloor(loader->isTowerFloor());
    TextureGenerator::renderEnergyTile(
        loader->getStaminaValues(), bind(this, [this] {
            // The energy textures may be done only after clear() has run or loading has failed.
            // Then nothing is drawn, and the caller's callback isn't called.
            if (!_rendering || !_core || _core->getCurtain()->wasError()) return;
            std::string floor =
                "mine: " + std::to_string(_mineLoader->getMineId()) + "/" + std::to_string(_mineLoader->getFloorId());
            std::vector<std::string> missing; // testers play on without them
            // Only testers hand over a list for what is missing, which is then shown as a warning.
            // If the result is false, the floor isn't drawn and the error handler takes over.
            if (!TextureGenerator::createTextures(_mineLoader->getUsedAssets(), ATLAS, _mineLoader->isNoir(), floor,
                                                  Session::isTester() ? &missing : nullptr))
                return _core->IOError_handler();
            if (!missing.empty()) _core->showWarning("Missing graphics:\n" + join(missing, "\n"));
            drawFloor();
        }));
}

void MineRenderer::drawFloor() {
    const MineData& data = _mineLoader->getMineData();
    MurroSkinManager* skins = _core->getGameManagers() ? _core->getGameManagers()->getMurroSkinManager() : nullptr;
    // A hero who already wears the right skin only needs his state refreshed; otherwise he is set
    // up anew.
    if (skins && skins->isCorrectSkinDisplayed(_character->getActiveSkinId())) _character->refreshState();
    else _character->setup(_core, this);
    _character->setUnderWater(_mineLoader->isUnderwater());
    _character->setInSpace(_mineLoader->isInSpace());
    _character->setPosition(data.curColumn, data.curRow);
    _character->setForcedSkinId(_mineLoader->getForcedMurroSkin());
    _character->diggingQueue->clear();

    // Must come before the tiles are drawn and before updateShadows(): it gives the maps this
    // floor's size and fills _shadows with one empty place per tile.
    sizeMaps();
    _beamEmitters.clear();
    _beamSensors.clear();
    for (const WeakRef<GNode>& clips : _addonClips) clips->disposeChildren();
    _npcContainer->disposeChildren();
    _npcDialogContainer->disposeChildren();
    // Emitters and sensors are collected in the same pass, and refreshBeamEmitters() runs only
    // after it, when both lists are complete.
    for (const Ref<MineTile>& tile : _mineLoader->getTiles()) {
        tile->updateRenderers();
        if (tile->isBeamEmitter()) addBeamEmitter(tile);
        if (tile->isBeamSensor()) _beamSensors.push_back(tile);
    }
    if (_core->getUseNewDrags()) _mineLoader->checkMurrosStartingPositionBeacon();
    updateShadows();
    updateCamera();
    refreshBeamEmitters();
    parsePossibleNpcsForQuest();
    updateUi(data.curColumn, data.curRow);
    refreshDevUi();
    getNode()->setVisible(true);
    _isBeaconActionFocus = false;
    // clear() removes these two handlers again, so each drawn floor needs its clear() before the
    // next one is drawn.
    _character->onStateChange.add(bind(this, &MineRenderer::onCharacterStateChange));
    _core->getEnergyManager()->onEnergyChanged.add(bind(this, &MineRenderer::onStaminaChanged));
    // The member is emptied before the call, so a callback that starts another render() can store
    // a new one without losing it.
    std::exchange(_renderCallback, {})();
}

void MineRenderer::sizeMaps() {
    int columns = _mineLoader->getMineWidth(), rows = _mineLoader->getMineHeight();
    for (const WeakRef<GTileMap>& map : _maps) {
        map->setSize(columns, rows, SIZE, SIZE);
        // A map is placed by its middle: with 10 columns it stands at x = 5 * SIZE, and column 0
        // begins at world 0. middleOf() and the reckoning of taps rely on that.
        map->getNode()->setPosition(columns * SIZE / 2.0, rows * SIZE / 2.0);
    }
    _maps[MINI_GAME]->getNode()->setPosition(columns * SIZE / 2.0 + MINIGAME_INDICATOR_OFFSET_X,
                                             rows * SIZE / 2.0 + MINIGAME_INDICATOR_OFFSET_Y);
    // Cells of the last floor are dropped here; updateShadow() makes new ones where they are
    // needed.
    _shadows.assign(size_t(columns) * size_t(rows), nullptr);
}

void MineRenderer::updateTileRenderer(const TileView& view) {
    const MineTile& tile = view.getTile();
    auto put = [&](Layer layer, const Ref<GTile>& cell) { _maps[layer]->setTile(tile.mineIndex, cell); };
    // A picture of several cells stays in those that it covers until its own tile takes it away.
    auto putAddon = [&](Layer layer, const Ref<GTile>& cell) {
        // Say a picture two cells wide belongs to tile (4,7) and also lies in the cell of (5,7).
        // An update of (5,7) leaves it there, since mapX is 4; an update of (4,7) replaces what is
        // in its own cell.
        const GTile* there = _maps[layer]->getTile(tile.mineIndex);
        if (!there || (there->sizeX == 1 && there->sizeY == 1) ||
            (there->mapX == tile.mineX && there->mapY == tile.mineY))
            put(layer, cell);
    };
    put(BACKGROUND, view.backgroundRenderer);
    putAddon(BACKGROUND_ADDON, view.backgroundAddonRenderer);
    putAddon(FOREGROUND_ADDON, view.foregroundAddonRenderer);
    putAddon(STATIC_ADDON, view.staticAddonRenderer);
    put(BACKGROUND_ADDON_OVERRIDE, view.backgroundAddonOverrideRenderer);
    put(TILE, view.tileRenderer);
    // A large thing is drawn from its own cell, even if that one is off the screen.
    GTileMap& things = *_maps[DRAGGABLE];
    // A thing three cells long asks for a margin of 2 * SIZE. The margin only grows here, because
    // one small thing must not take away what a larger one needs.
    things.horizontalMargin = things.verticalMargin =
        std::max(things.horizontalMargin, double(std::max(view.getDragSizeX(), view.getDragSizeY()) - 1) * SIZE);
    put(DRAGGABLE, view.draggableRenderer);
    put(MISC, view.miscRenderer);
    put(UI, view.uiRenderer);
    put(MINI_GAME, view.miniGameRenderer);
    put(DIGGING_QUEUE, view.diggingQueueRenderer);
    put(FOG, view.fogRenderer);
}

void MineRenderer::refreshDevUi() {
    // The old marks go first, so they also vanish when the tester has turned the switch off.
    _devContainer->disposeChildren();
    IDevConsole* console = DevConsoleFactory::getDevConsole();
    if (!console || !console->getTESTER_markBeacons()) return;
    for (const Ref<MineTile>& tile : _mineLoader->getTiles()) {
        if (!tile->miscId) continue;
        auto* text = GNode::createWithComponent<GText>();
        text->setFont("oswald_bold");
        text->getRenderer().setFontScale(0.3);
        // A tile of type 'A' with id 12 reads "A_12", and "A_12_3" if it is part 3 of a beacon.
        text->setText(std::string(1, char(tile->miscType)) + "_" + std::to_string(tile->miscId) +
                      (tile->isBeaconPart() ? "_" + std::to_string(tile->beacon->beaconPart) : ""));
        text->getNode()->setPosition(tile->mineX * SIZE, tile->mineY * SIZE);
        _devContainer->addChild(text->getNode());
    }
}

// Shadows

void MineRenderer::updateShadows(std::optional<int> index) {
    if (!_mineLoader) return;
    int width = _mineLoader->getMineWidth(), height = _mineLoader->getMineHeight();
    // The width is a divisor below, so an empty floor has to stop here.
    if (width < 1) return;
    // A tile's shadow depends on its eight neighbours, so a change touches a block of 3 by 3. On a
    // floor 10 wide, index 23 is column 3, row 2, which gives columns 2 to 4 and rows 1 to 3; the
    // loops cut off what lies beyond the floor.
    int left = index ? *index % width - 1 : 0, top = index ? *index / width - 1 : 0;
    int right = index ? left + 2 : width - 1, bottom = index ? top + 2 : height - 1;
    for (int y = std::max(0, top); y <= std::min(height - 1, bottom); ++y)
        for (int x = std::max(0, left); x <= std::min(width - 1, right); ++x) updateShadow(x, y);
}

void MineRenderer::updateShadow(int x, int y) {
    MineTile& tile = *_mineLoader->getTileAt(x, y);
    if (tile.castShadow()) return;
    int neighbours = 0, bit = 1;
    for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx) {
            // The centre is skipped before the bit is doubled, so the neighbours get 1, 2, 4 for
            // the row above, 8 and 16 for left and right, and 32, 64, 128 for the row below. With
            // blocks above and to the left, the sum is 2 + 8 = 10.
            if (!dx && !dy) continue;
            const MineTile* neighbour = _mineLoader->getTileAt(x + dx, y + dy);
            if (neighbour && neighbour->castShadow()) neighbours |= bit;
            bit *= 2;
        }
    int receiveShadow = ShadowType::withoutHiddenCorners(neighbours);
    Ref<GTile>& shadow = _shadows[size_t(tile.mineIndex)];
    // A cell is made only when a tile first receives a shadow. Later it is hidden and shown again,
    // not taken out of the map.
    if (!shadow && !receiveShadow) return;
    if (!shadow) _maps[SHADOW]->setTile(tile.mineIndex, shadow = make<GTile>());
    shadow->visible = receiveShadow;
    if (!receiveShadow) return;
    ShadowType type = ShadowType::of(receiveShadow);
    shadow->texture = GTextureManager::getTexture(type.textureId);
    shadow->rotation = type.rotation;
}

// Prices around the hero

void MineRenderer::updateUi(int column, int row) {
    // The last prices are switched off first, even if no new ones follow: while the hero moves a
    // thing, none are shown. The references are weak because the views may have gone with their
    // floor.
    for (const WeakRef<TileView>& view : _visibleUiTiles)
        if (view) view->setUi(false, 0, 0);
    _visibleUiTiles.clear();
    if (!_mineLoader || isHeroMovingThings()) return;
    for (int dy = -3; dy <= 3; ++dy)
        for (int dx = -3; dx <= 3; ++dx) {
            int distance = dx * dx + dy * dy;
            // The distance is squared, which makes the area round: (3,1) gives 10 and belongs to
            // it, (3,2) gives 13 and doesn't.
            MineTile* tile = distance <= 10 ? _mineLoader->getTileAt(column + dx, row + dy) : nullptr;
            if (!tile || !tile->isVisible() || (!distance && (tile->isEntrance() || tile->isExit()))) continue;
            TileView* view = getView(*tile);
            // A price that glows in a tutorial is left alone, and it isn't noted down for
            // switching off either.
            if (!view || (view->uiRenderer && TutorialUtils::isGlowing(view->uiRenderer))) continue;
            _visibleUiTiles.push_back(view);
            // The eight tiles next to the hero (1 or 2) get the full value, (2,0) and (2,1) with 4
            // and 5 get 0.66, and those farther out, such as (2,2) with 8, get 0.33.
            view->setUi(true, distance <= 2 ? 1 : distance <= 5 ? 0.66 : 0.33, 0);
            view->updateStaminaUI();
        }
}

int MineRenderer::energyKind() const {
    return _mineLoader && _mineLoader->isTowerFloor() ? EnergyManagers::TOWER_ENERGY : EnergyManagers::STAMINA;
}

void MineRenderer::onStaminaChanged(int energyId, bool /*byItself*/) {
    // Towers and mines spend different energies; a change of the one that isn't used on this floor
    // leaves the prices as they are.
    if (energyId != energyKind()) return;
    for (const WeakRef<TileView>& view : _visibleUiTiles)
        if (view) view->updateStaminaUI();
}

bool MineRenderer::isHeroMovingThings() const {
    return _character->isState(CharacterState::DRAGGING) || _character->isState(CharacterState::START_DRAG);
}
bool MineRenderer::isHeroTurningThings() const {
    return _character && _character->isState(CharacterState::MANIPULATING);
}

void MineRenderer::onCharacterStateChange() {
    // START_DRAG and DRAGGING both count as moving, so the signs stay through the change from one
    // to the other.
    if (_isDraggingUI && !isHeroMovingThings()) hideDraggingUI();
}

// The end of a floor

/// What a lever, a crack or a key has set going is done at once, while the floor still stands.
void MineRenderer::finishScripts() {
    // Does nothing once _rendering is false, so clear() has to call it before it resets that flag.
    // The use is finished first because it may still set a script going, which the next call then
    // carries out.
    if (!_rendering || !_mineLoader) return;
    _character->finishUse();
    _mineLoader->getScripts().executeAllBeaconActions();
}

void MineRenderer::clear() {
    if (SoundManager* sounds = _core->getSoundManager()) {
        sounds->stopDragSound();
        sounds->stopWalkSound();
    }
    _character->stopWalk(); // a lever that he holds starts its script
    finishScripts();
    // Listeners are told after the scripts are done and before anything is taken down. A second
    // clear() tells them nothing.
    if (_rendering) onFloorLeft.dispatch();
    _rendering = false;
    CameraDragManager::disposeInstance();
    endFocus();
    _isBeaconActionFocus = false;
    hideDraggingUI();
    for (const WeakRef<TileView>& view : _visibleUiTiles)
        if (view) view->setUi(false, 0, 0);
    // Emptied before refundDigging(), whose energy change would otherwise refresh prices that are
    // no longer shown.
    _visibleUiTiles.clear();
    _decalManager->hideDialog();
    _decalManager->removeAll();
    refundDigging();
    _character->onStateChange.remove(bind(this, &MineRenderer::onCharacterStateChange));
    _npcContainer->disposeChildren();
    _tutorialContainer->disposeChildren();
    _addonClips[size_t(AddonLayer::BACKGROUND)]->disposeChildren();
    if (_core->getEnergyManager())
        _core->getEnergyManager()->onEnergyChanged.remove(bind(this, &MineRenderer::onStaminaChanged));
    if (IMurroCameraController* camera = _core->getMineCamera())
        camera->getZoomChangeCallback().remove(bind(this, &MineRenderer::viewChanged));
    GameHelper::disposeTween(_wordsTimer);
    _wordsTimer = nullptr;
    if (_offscreenIndicator) _offscreenIndicator->dispose();
    _offscreenIndicator = nullptr;
    getNode()->setVisible(false);
}

/// A tile that he is digging isn't dug yet, but paid for. Who comes back goes on digging, and pays again.
void MineRenderer::prepareToLeave() {
    finishScripts();
    // With a refund still open, a second call gives nothing more.
    if (!_breakActuator || _refunded) return;
    _refunded = _breakStaminaCost;
    // Removing a negative amount gives energy: a cost of 5 adds 5 now, and payRefundBack() takes
    // the 5 again when the tweens next run. If the app never comes back, the player has kept them.
    _core->getEnergyManager()->removeEnergy(energyKind(), -_refunded, "breakTileRefund"); // tasks don't count it
    GTween::delay(0, bind(this, &MineRenderer::payRefundBack));
}

void MineRenderer::payRefundBack() {
    // The amount is set to 0 as it is read, so it is charged once, whether the timer or
    // refundDigging() comes first.
    if (int energy = std::exchange(_refunded, 0))
        _core->getEnergyManager()->removeEnergy(energyKind(), energy, "breakTile");
}

/// The energy for a tile that he was still digging.
void MineRenderer::refundDigging() {
    // A refund from prepareToLeave() may still be open. It is charged back first, or the player
    // would get the same tile's energy twice: with a cost of 5, he has 5 more, then 0, then 5
    // again.
    payRefundBack();
    if (_breakActuator && _breakStaminaCost > 0) {
        MurroError::info("refunding stamina on cancelled break tile: " + std::to_string(_breakStaminaCost));
        _core->getEnergyManager()->removeEnergy(energyKind(), -_breakStaminaCost, "breakTileRefund");
    }
    // With the cost and the actuators reset, another call finds nothing to give back.
    _breakStaminaCost = 0;
    GameHelper::disposeTween(_breakActuator);
    GameHelper::disposeTween(_breakAlphaActuator);
    _breakActuator = _breakAlphaActuator = nullptr;
    _breakDecal->getNode()->setVisible(false);
    _cracks->getNode()->setVisible(false);
}

// clear() leaves the atlas alone, so whoever is done with the pictures has to call this as well.
void MineRenderer::disposeTexture() { GTextureManager::disposeTexture(ATLAS); }

void MineRenderer::onDispose() {
    // The badge is not added to this node's children here, so it is disposed by hand in case
    // clear() hasn't done so.
    if (_offscreenIndicator) _offscreenIndicator->dispose();
    GComponent::onDispose();
}
