/*
 * Turns the state of one mine tile into the cells, clips and marks that show it. updateAssets()
 * chooses the pictures and hands them to the caller's list; updateRenderers() then looks their
 * frames up by name in the "mine" atlas, which therefore has to be built in between. The cells are
 * made when first needed and reused afterwards. Between two updates, methods such as uncover(),
 * turnThing() and the digging queue's badge change those cells directly, without touching the
 * tile's status.
 */
#include "game/world/mine/TileView.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tilemap/GTile.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/BackgroundsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/AddonGClip.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "host/services/IDevConsole.h"
#include <algorithm>
#include <numbers>

namespace {

constexpr const char* ATLAS = "mine";
// Tiles with these ids get no tileAsset, so updateTile() draws nothing for them.
constexpr int TILES_WITHOUT_PICTURE[] = {0, 5, 11, 56};

std::vector<GTexture*> texturesOf(const AnimatedAsset& asset) {
    std::vector<GTexture*> textures;
    // Frames that the atlas lacks are left out, so the result may be shorter than the asset's own
    // list, or empty.
    for (const std::string& id : asset.getTextureIds(ATLAS))
        if (GTexture* texture = GTextureManager::getTexture(id)) textures.push_back(texture);
    return textures;
}

double radians(int degrees) { return degrees * std::numbers::pi / 180; }
// Milliseconds per frame: 25 frames per second give 40, and a rate of zero or less falls back to
// 100.
double frameTime(int framesPerSecond) { return framesPerSecond > 0 ? 1000.0 / framesPerSecond : 100; }

} // namespace

TileView::TileView(MineTile* tile) : _tile(tile) {}
MineLoader& TileView::floor() const { return *_tile->getFloor(); }
LoadersManager& TileView::tables() const { return *floor().getCore()->getLoadersManager(); }

// Bundles the fields of one layer so that updateAssets() and updateAddon() can treat the three
// layers alike. What they assign to the asset, spine, clip and renderer lands in this view's own
// fields.
TileView::Addon TileView::backgroundAddon() {
    return {AddonLayer::BACKGROUND,    _tile->backgroundAddonId, backgroundAddonAsset,
            backgroundAddonSpineAsset, _backgroundAddonClip,     backgroundAddonRenderer};
}
TileView::Addon TileView::foregroundAddon() {
    return {AddonLayer::FOREGROUND,    _tile->foregroundAddonId, foregroundAddonAsset,
            foregroundAddonSpineAsset, _foregroundAddonClip,     foregroundAddonRenderer};
}
TileView::Addon TileView::staticAddon() {
    return {AddonLayer::STATIC,    _tile->staticAddonId, staticAddonAsset,
            staticAddonSpineAsset, _staticAddonClip,     staticAddonRenderer};
}

// Assets

/// A picture of several cells hangs from its own cell to the right and down.
Ref<AnimatedAsset> TileView::generateTileAsset(int columns, int rows, const std::string& mobileAsset, int frames,
                                               int message, bool horizontalFlip, bool verticalFlip, int rotation) {
    // A size of zero or less counts as one cell; updateAddon() applies the same minimum to the
    // drawn size.
    columns = std::max(1, columns);
    rows = std::max(1, rows);
    // The message number serves just this warning: it tells which call asked for the picture.
    if (mobileAsset.empty())
        MurroError::warning("MineTile.generateTileAsset p_mobile_asset == null",
                            "id = " + formatNumber(_tile->getTileId()) + ", msg = " + formatNumber(message));
    // For 3 columns and 1 row the offset is (-SIZE, 0) and the area 3 * SIZE by SIZE; a single
    // cell has no offset.
    return floor().createAnimatedAsset(_tile->getTileId(), mobileAsset, frames, (1 - columns) * 0.5 * MineTile::SIZE,
                                       (1 - rows) * 0.5 * MineTile::SIZE, columns * MineTile::SIZE,
                                       rows * MineTile::SIZE, horizontalFlip, verticalFlip, rotation);
}

void TileView::updateAssets(std::vector<Ref<Asset>>* usedAssets) {
    TilesLoaderCSV& tiles = *tables().getTilesLoader();
    AddonsLoaderCSV& addons = *tables().getAddonsLoader();
    BackgroundsLoaderCSV& backgrounds = *tables().getBackgroundsLoader();
    // The list is optional and is appended to, not cleared, so one list can gather the assets of
    // many tiles. Null assets are left out.
    auto use = [&](Asset* asset) {
        if (usedAssets && asset) usedAssets->push_back(asset);
    };
    backgroundAsset =
        floor().createTiledAsset(_tile->backgroundId, backgrounds.getName(_tile->backgroundId),
                                 backgrounds.getMobileAsset(_tile->backgroundId), MineTile::SIZE, MineTile::SIZE);
    use(backgroundAsset);

    // Cleared first, as the tile may have changed into one without a picture since the last call.
    tileAsset = tileBreakAsset = nullptr;
    if (std::find(std::begin(TILES_WITHOUT_PICTURE), std::end(TILES_WITHOUT_PICTURE), _tile->getTileId()) ==
        std::end(TILES_WITHOUT_PICTURE)) {
        TilesSubtypesLoaderCSV& looks = tiles.subtypes();
        tileAsset =
            generateTileAsset(1, 1, looks.getMobileAsset(_tile->tileSubtype), looks.getFrames(_tile->tileSubtype), 1);
        use(tileAsset);
        // Each other look of the tile is reported as used, so that it gets into the atlas, but
        // tileBreakAsset keeps just the last of them.
        if (looks.getBreakup(_tile->tileSubtype))
            for (int look : tiles.getSubtypeIds(_tile->getTileId()))
                if (look != _tile->tileSubtype)
                    use(tileBreakAsset = generateTileAsset(1, 1, looks.getMobileAsset(look), looks.getFrames(look), 2));
    }

    int message = 3;
    for (const Addon& addon : {backgroundAddon(), foregroundAddon(), staticAddon()}) {
        int id = addon.id;
        addon.asset = nullptr;
        // An addon with a spine asset gets no atlas picture; updateAddon() makes a clip for it
        // instead.
        addon.spine = id ? addons.getSpineAsset(id) : "";
        if (id && addon.spine.empty())
            use(addon.asset = generateTileAsset(addons.getColumns(id), addons.getRows(id), addons.getMobileAsset(id),
                                                addons.getFrames(id), message, addons.getHorizontalFlip(id),
                                                addons.getVerticalFlip(id), addons.getRotation(id)));
        ++message;
    }

    draggableAsset = miscAsset = nullptr;
    if (_tile->draggableId) {
        DraggablesLoaderCSV& things = *tables().getDraggablesLoader();
        // The size comes from the whole thing even when the picture is that of a segmented one.
        use(draggableAsset = generateTileAsset(
                things.getColumns(_tile->draggableId), things.getRows(_tile->draggableId),
                things.getMobileAsset(_tile->draggableSegmentedId ? _tile->draggableSegmentedId : _tile->draggableId),
                0, 6));
    }
    use(miscAsset = generateMiscAsset());
}

Ref<AnimatedAsset> TileView::generateMiscAsset() {
    // A beacon part takes precedence over miscId, and without a picture name it has no asset at
    // all.
    if (_tile->isBeaconPart()) {
        const BeaconPart& part = *_tile->beacon;
        if (part.beaconPartMobileAsset.empty()) return nullptr;
        return generateTileAsset(part.beaconPartColumns, part.beaconPartRows, part.beaconPartMobileAsset,
                                 part.beaconPartFrames, 7);
    }
    if (!_tile->miscId) return nullptr;
    MiscType type = _tile->miscType;
    // Other types leave the record empty and end in null below, which makes updateMisc() hide the
    // cell.
    Dynamic record = type == MiscType::HINT       ? floor().getPlan().getHint(_tile->miscId)
                     : type == MiscType::ENTRANCE ? floor().getPlan().getEntrance(_tile->miscId)
                     : type == MiscType::EXIT     ? floor().getPlan().getExit(_tile->miscId)
                                                  : Dynamic();
    if (!record.isObject()) return nullptr;
    return generateTileAsset(record["columns"].toInt(), record["rows"].toInt(), record["mobile_asset"].toText(),
                             record["frames"].toInt(),
                             type == MiscType::HINT       ? 10
                             : type == MiscType::ENTRANCE ? 8
                                                          : 9);
}

// Drawing

void TileView::updateRenderers() {
    // The background must come first, because the cell that covers the background addon borrows
    // its texture a few lines below.
    updateBackground();
    updateAddon(backgroundAddon(), true);
    if (!backgroundAddonOverrideRenderer && backgroundRenderer) backgroundAddonOverrideRenderer = make<GTile>();
    if (backgroundAddonOverrideRenderer) { // covers the addon until the tile is dug
        backgroundAddonOverrideRenderer->texture = backgroundRenderer ? backgroundRenderer->texture : nullptr;
        backgroundAddonOverrideRenderer->visible = _tile->tileStatus != MineTile::DUG && _tile->backgroundAddonId;
    }
    updateTile();
    updateAddon(foregroundAddon(), _tile->tileStatus == MineTile::UNDUG);
    updateAddon(staticAddon(), true);
    updateFog();
    updateDraggable();
    updateMisc();
    updateUI();
    updateNpc();
}

/// Makes the cell when it is first drawn; one that isn't drawn any more is hidden.
bool TileView::needsCell(Ref<GTile>& cell, bool drawn) {
    // A true result guarantees that the cell exists, but its visibility is left to the caller. A
    // false one has already hidden it, so callers can return at once.
    if (drawn && !cell) cell = make<GTile>();
    if (!drawn && cell) cell->visible = false;
    return drawn;
}

void TileView::updateBackground() {
    if (!needsCell(backgroundRenderer, _tile->isVisible() && backgroundAsset)) return;
    // The picture repeats every four cells: the tile at (5, 2) takes frame 1 + 2 * 4 = 9. Neither
    // coordinate may be negative, as the result is used as an index. With another number of frames
    // the texture stays as it was.
    std::vector<std::string> ids = backgroundAsset->getTextureIds(ATLAS);
    // 4 x 4 cells make one picture
    if (ids.size() == 16)
        backgroundRenderer->texture = GTextureManager::getTexture(ids[size_t(_tile->mineX % 4 + _tile->mineY % 4 * 4)]);
    else
        MurroError::warningUnique("MineTile.updateRenderers: " + backgroundAsset->getId(),
                                  "MineTile.updateRenderers: frames != 16",
                                  "tile " + backgroundAsset->getId() + " - invalid background texture frames " +
                                      formatNumber(int(ids.size())));
    // Behind an undug tile the background shows only if the tile's look has its alpha entry set to
    // 1.
    backgroundRenderer->visible =
        _tile->tileStatus == MineTile::DUG ||
        (_tile->tileSubtype && tables().getTilesLoader()->subtypes().getAlpha(_tile->tileSubtype) == 1);
}

void TileView::updateTile() {
    if (!needsCell(tileRenderer, _tile->isVisible() && tileAsset)) return;
    TilesSubtypesLoaderCSV& looks = tables().getTilesLoader()->subtypes();
    tileRenderer->setFrames(texturesOf(*tileAsset));
    tileRenderer->setYoyo(looks.getAnimationType(_tile->tileSubtype) == "yoyo");
    tileRenderer->setSpeed(frameTime(looks.getFrameRate(_tile->tileSubtype)));
    tileRenderer->rotation = radians(looks.getRotation(_tile->tileSubtype));
    tileRenderer->visible = _tile->tileStatus == MineTile::UNDUG;
}

void TileView::updateAddon(const Addon& addon, bool visible) {
    // The clip is made on demand, and again if its node is gone. The code then goes on to
    // needsCell(), where the missing asset hides a picture cell left from an earlier addon.
    if (!addon.spine.empty() && addon.id > 0) {
        if (!addon.clip || !addon.clip->getNode())
            addon.clip = floor().getRenderer()->createAddonClip(*_tile, addon.id, addon.layer);
        if (addon.clip && addon.clip->getNode()) addon.clip->getNode()->setVisible(visible && _tile->isVisible());
    }
    if (!needsCell(addon.renderer, addon.asset)) return;
    AddonsLoaderCSV& addons = *tables().getAddonsLoader();
    GTile& cell = *addon.renderer;
    cell.setFrames(texturesOf(*addon.asset));
    cell.sizeX = std::max(1, addons.getColumns(addon.id));
    cell.sizeY = std::max(1, addons.getRows(addon.id));
    cell.setSpeed(frameTime(addons.getFrameRate(addon.id)));
    cell.setYoyo(addons.getAnimationType(addon.id) == "yoyo");
    // Unlike the clip above, the picture cell does not depend on the tile's isVisible().
    cell.visible = visible;
}

void TileView::updateFog() {
    if (!fogRenderer) fogRenderer = make<GTile>(GTextureManager::getTexture("fog"));
    // Markers are looked up for beacon parts alone. One that is found replaces the fog texture and
    // shows even on a visible tile.
    IDevConsole* console = _tile->isBeaconPart() ? DevConsoleFactory::getDevConsole() : nullptr;
    GTexture* marker = console && console->getTESTER_markBeacons() ? console->getBeaconMarker(_tile.get()) : nullptr;
    fogRenderer->texture = marker ? marker : GTextureManager::getTexture("fog");
    fogRenderer->visible = marker || !_tile->isVisible();
}

void TileView::updateDraggable() {
    DraggablesLoaderCSV& things = *tables().getDraggablesLoader();
    // The size is set before the early return below, so it is right even when the thing isn't
    // drawn; without a thing it is 0.
    _dragSizeX = _tile->draggableId > 0 ? std::max(0, things.getColumns(_tile->draggableId)) : 0;
    _dragSizeY = _tile->draggableId > 0 ? std::max(0, things.getRows(_tile->draggableId)) : 0;
    // Dropped rather than hidden, so that the next thing starts with a new cell and inherits no
    // rotation.
    if (!_tile->draggableId) draggableRenderer = nullptr; // it has moved on
    if (!needsCell(draggableRenderer, _tile->isVisible() && draggableAsset)) return;
    draggableRenderer->setFrames(texturesOf(*draggableAsset));
    // While the hero is turning things, turnThing() animates the rotation, and setting it here
    // would make the picture jump. Otherwise status 1 means no turn and status 2 a quarter turn.
    if (!floor().getRenderer()->isHeroTurningThings())
        draggableRenderer->rotation = (int(_tile->draggableStatus) - 1) * std::numbers::pi / 2;
    draggableRenderer->visible = true;
}

/// Frame 0 of a beacon's part is the switched one, the last frame the other.
void TileView::updateMisc() {
    if (!needsCell(miscRenderer, miscAsset)) return;
    GTile& cell = *miscRenderer;
    std::vector<GTexture*> frames = texturesOf(*miscAsset);
    // Frames are set only if their count or the first one differs, so that a repeated update
    // doesn't disturb an animation under way.
    if (cell.getFrames().size() != frames.size() || cell.getFrames().empty() || cell.getFrames()[0] != frames[0])
        cell.setFrames(frames);
    cell.visible = _tile->tileStatus == MineTile::DUG;
    if (!_tile->isBeaconPart()) return;
    BeaconPart& part = *_tile->beacon;
    cell.rotation = radians(part.beaconPartRotation);
    int last = std::max(0, int(frames.size()) - 1);
    // Outside a change the part simply stands on its end frame; with no frames or one, last is 0.
    if (!part.beaconChanging) return cell.gotoAndStop(part.beaconActive ? 0 : last);
    cell.setSpeed(frameTime(part.beaconPartFrameRate));
    cell.playOnce(part.beaconActive);
    // Switching off clears the flag at once, while switching on waits until the frames have
    // played: 10 frames at 20 per second take 0.5 seconds. With a single frame there is nothing to
    // wait for.
    if (!part.beaconActive) part.beaconChanging = false;
    else if (!last) part.finishBeaconChange();
    else
        GTween::delay(double(frames.size()) / std::max(1, part.beaconPartFrameRate),
                      bind(&part, &BeaconPart::finishBeaconChange));
}

void TileView::updateNpc() {
    // The npc is created again if its node has been disposed of, and is then shown or hidden with
    // the tile.
    if (_tile->npcId > 0 && (!_tile->npc || !_tile->npc->getNode())) floor().getRenderer()->createNpc(_tile);
    if (_tile->npc && _tile->npc->getNode()) _tile->npc->getNode()->setVisible(_tile->isVisible());
}

// What moves

void TileView::uncover() {
    // Shows what lies beneath before the status becomes DUG, which updateRenderers() would
    // otherwise wait for. Cells that were not made yet are skipped.
    for (GTile* cell : {miscRenderer.get(), backgroundRenderer.get()})
        if (cell) cell->visible = true;
    // An addon with a delay stays behind its covering cell; without one the addon appears and the
    // cover goes.
    bool delayed = _tile->backgroundAddonId && tables().getAddonsLoader()->getDelay(_tile->backgroundAddonId);
    if (backgroundAddonRenderer) backgroundAddonRenderer->visible = !delayed;
    if (backgroundAddonOverrideRenderer) backgroundAddonOverrideRenderer->visible = delayed; // until it is dug
}

void TileView::turnThing(bool left) {
    // The turn is relative to the current rotation and takes half a second; updateDraggable() must
    // not set the angle meanwhile.
    if (draggableRenderer)
        GTween::create(draggableRenderer, 0.5)->by("rotation", left ? -std::numbers::pi / 2 : std::numbers::pi / 2);
}

// Seconds that the misc cell's frames take: 10 frames of 50 milliseconds give 0.5. A single frame,
// or no cell, takes no time.
double TileView::getSwitchTime() const {
    size_t frames = miscRenderer ? miscRenderer->getFrames().size() : 0;
    return frames > 1 ? double(frames) * miscRenderer->getSpeed() / 1000 : 0;
}

// Marks for the player

void TileView::updateUI() {
    // Both cells start hidden. This method chooses what the mark looks like, while setUi() decides
    // whether it is seen.
    for (Ref<GTile>* cell : {&uiRenderer, &diggingQueueRenderer})
        if (!*cell) {
            *cell = make<GTile>();
            (*cell)->visible = false;
        }
    if (needsCell(miniGameRenderer, _tile->hasActiveNpcMiniGame() && _tile->isVisible())) {
        miniGameRenderer->texture = GTextureManager::getTexture("minigame");
        miniGameRenderer->visible = true;
    }
    if (_tile->getActiveMiniGame()) return; // it shows by itself
    // An undug tile with a price shows the price instead of the marks below.
    if (_tile->tileStatus == MineTile::UNDUG && _tile->getStaminaCost() > 0) return updateStaminaUI();
    // The first match wins, so a usable beacon keeps its mark even if the tile could also be moved
    // or broken. The beacon is read without a test, so isUsable() must imply that there is one.
    const char* mark = _tile->isUsable() ? (_tile->beacon->beaconReqMat < 1 ? "selected_5" : "mine_door")
                       : _tile->isHint() ? "selected_5"
                       : _tile->canMove() || _tile->canManipulate()                    ? "mine_draggable"
                       : _tile->isBreakable()                                          ? "mine_beacon"
                       : _tile->isExit() || _tile->isEntrance() || _tile->isTeleport() ? "mine_entrance"
                                                                                       : "";
    uiRenderer->setFrames({});
    uiRenderer->texture = GTextureManager::getTexture(mark);
    _currentEnergyTexture = nullptr;
}

void TileView::updateStaminaUI() {
    // Does nothing on a dug tile or one without a price, so a call from outside updateUI() can't
    // overwrite another mark.
    if (!_tile->getFloor() || _tile->tileStatus != MineTile::UNDUG || _tile->getStaminaCost() < 1 || !uiRenderer)
        return;
    EnergyManagers* energy = floor().getCore()->getEnergyManager();
    // Without an energy manager the price counts as affordable. Floors of a tower are measured
    // against their own kind of energy.
    bool enough = !energy || energy->getCurrentEnergy(floor().isTowerFloor() ? EnergyManagers::TOWER_ENERGY
                                                                             : EnergyManagers::STAMINA,
                                                      true) >= _tile->getStaminaCost();
    // These names must match the ones registered by TextureGenerator::renderEnergyTile(). A price
    // that wasn't rendered there gets the substitute texture below.
    GTexture* texture = GTextureManager::getTexture(
        (enough ? "mine_energy_tile_energy_" : "mine_energy_tile_energy_red_") + formatNumber(_tile->getStaminaCost()));
    if (!texture) texture = GTextureManager::getTexture("tile_energy_otazniky");
    if (texture == _currentEnergyTexture && uiRenderer->texture == texture) return;
    _currentEnergyTexture = texture;
    uiRenderer->texture = texture;
}

void TileView::setUi(bool visible, double alpha, int autoFadeMilliseconds) {
    // A request that fades by itself doesn't replace a mark shown for good, but it may restart an
    // earlier fade. With 0 milliseconds the request takes effect whenever the cell exists.
    if (!uiRenderer || (autoFadeMilliseconds && uiRenderer->visible && !_uiAutoFade)) return;
    uiRenderer->visible = visible;
    uiRenderer->alpha = alpha;
    _uiAutoFade = autoFadeMilliseconds != 0;
    // Stopped before anything else is started, since the end of an old fade would hide the new
    // mark.
    _uiAutoFadeTween.stop();
    if (!_uiAutoFade) return;
    // Half of the time the mark stands, in the other half it fades: 2000 milliseconds become 1
    // second each.
    double half = autoFadeMilliseconds / 2000.0;
    _uiAutoFadeTween = GTween::create(uiRenderer, half)->next(half)->to("alpha", 0)->onComplete(bind(this, [this] {
        if (uiRenderer) uiRenderer->visible = false;
    }));
}

void TileView::showDiggingQueueUISelected(int indexInQueue, bool withAnimation) {
    if (!diggingQueueRenderer) return;
    // A removal still running would hide the badge when it ends, so it is stopped before the new
    // picture is shown.
    _diggingQueueTween.stop();
    GTile& badge = *diggingQueueRenderer;
    // Places 0 to 3 show "selected_1" to "selected_4"; a negative index or one from 4 on shows
    // "selected_5".
    badge.texture = GTextureManager::getTexture(
        "selected_" + formatNumber(indexInQueue >= 0 && indexInQueue < 4 ? indexInQueue + 1 : 5));
    badge.visible = true;
    // With animation the badge grows from nothing to 1.2 and settles at 1; without it, it has its
    // full size at once.
    badge.scaleX = badge.scaleY = withAnimation ? 0 : 1;
    if (withAnimation)
        _diggingQueueTween = GTween::create(&badge, 0.1)
                                 ->to("scaleX", 1.2)
                                 ->to("scaleY", 1.2)
                                 ->wait(0.1)
                                 ->next(&badge, 0.05)
                                 ->to("scaleX", 1)
                                 ->to("scaleY", 1);
}

void TileView::showDiggingQueueUIRemoved() {
    if (!diggingQueueRenderer) return;
    _diggingQueueTween.stop();
    GTile& badge = *diggingQueueRenderer;
    badge.texture = GTextureManager::getTexture("not_in_queue");
    // An appearance cut short may have left another size, so the shrinking starts from 1 again.
    badge.scaleX = badge.scaleY = 1;
    _diggingQueueTween = GTween::create(&badge, 0.2)
                             ->to("scaleX", 0)
                             ->to("scaleY", 0)
                             ->wait(0.1)
                             ->onComplete(bind(this, &TileView::hideDiggingQueueUI));
}

void TileView::hideDiggingQueueUI() {
    if (!diggingQueueRenderer) return;
    // Also runs at the end of the removal's tween, when the scale is 0; putting it back to 1
    // leaves the cell ready for its next use.
    diggingQueueRenderer->texture = nullptr;
    diggingQueueRenderer->visible = false;
    diggingQueueRenderer->scaleX = diggingQueueRenderer->scaleY = 1;
}

void TileView::onDispose() {
    // Both tweens act on this view's cells and can call back into it, so they are stopped before
    // the base class disposes of the object.
    _diggingQueueTween.stop();
    _uiAutoFadeTween.stop();
    Object::onDispose();
}
