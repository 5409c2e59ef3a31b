// What is drawn of a tile: one cell for each layer of the mine.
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
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "host/services/IDevConsole.h"
#include <numbers>

namespace {

// Turns the state of a tile into cells, clips and marks on the screen. `updateAssets` first
// chooses pictures from the loaders' tables, then `updateRenderers` goes through the layers and
// gives each cell its texture, turn and visibility. A layer without an asset gets no cell, so a
// change of what lies on the tile needs its assets renewed before drawing. Marks for the player
// are prepared along with the layers, but `setUi` and the digging queue methods decide when they
// show. Tweens end some of these changes later and call back into the tile.
constexpr const char* ATLAS = "mine";
// For these ids `updateAssets` leaves `tileAsset` null, so `updateTile` draws no cover.
constexpr int TILES_WITHOUT_PICTURE[] = {0, 5, 11, 56};

// Ids without a loaded texture are left out, so the list can be shorter than the asset's own or
// empty. Callers must count frames on this result.
std::vector<GTexture*> texturesOf(const AnimatedAsset& asset) {
    std::vector<GTexture*> textures;
    for (const std::string& id : asset.getTextureIds(ATLAS))
        if (GTexture* texture = GTextureManager::getTexture(id)) textures.push_back(texture);
    return textures;
}

double radians(int degrees) { return degrees * std::numbers::pi / 180; }
// Milliseconds for one frame: 25 frames per second give 40. A rate of zero or less gives 100,
// which also avoids a division by zero.
double frameTime(int framesPerSecond) { return framesPerSecond > 0 ? 1000.0 / framesPerSecond : 100; }

} // namespace

// Bundles one layer's id with its fields, so that the same code can serve all three addon layers.
// What is written through the bundle lands in the tile itself.
MineTile::Addon MineTile::backgroundAddon() {
    return {"background_addon",        backgroundAddonId,   backgroundAddonAsset,
            backgroundAddonSpineAsset, backgroundAddonClip, backgroundAddonRenderer};
}
MineTile::Addon MineTile::foregroundAddon() {
    return {"foreground_addon",        foregroundAddonId,   foregroundAddonAsset,
            foregroundAddonSpineAsset, foregroundAddonClip, foregroundAddonRenderer};
}
MineTile::Addon MineTile::staticAddon() {
    return {"static_addon",        staticAddonId,   staticAddonAsset,
            staticAddonSpineAsset, staticAddonClip, staticAddonRenderer};
}

// Assets

bool MineTile::hasCustomBreak() const { return tables().getTilesLoader()->subtypes().getBreakup(tileSubtype) != 0; }

/// A picture of several cells hangs from its own cell to the right and down.
Ref<AnimatedAsset> MineTile::generateTileAsset(int columns, int rows, const std::string& mobileAsset, int frames,
                                               int message, bool horizontalFlip, bool verticalFlip, int rotation) {
    // A table entry of zero still gives a picture of one cell rather than one without a size.
    columns = std::max(1, columns);
    rows = std::max(1, rows);
    if (mobileAsset.empty())
        MurroError::warning("MineTile.generateTileAsset p_mobile_asset == null",
                            "id = " + formatNumber(_tileId) + ", msg = " + formatNumber(message));
    // The offset grows by half a cell for each further column or row: 1 column gives offset 0 and
    // width 60, 2 give -30 and 120, 3 give -60 and 180.
    return _mineLoader->createAnimatedAsset(_tileId, mobileAsset, frames, (1 - columns) * 0.5 * SIZE,
                                            (1 - rows) * 0.5 * SIZE, columns * SIZE, rows * SIZE, horizontalFlip,
                                            verticalFlip, rotation);
}

// Chooses the pictures without drawing them. With `usedAssets` given, every asset found here is
// also added to that list, those of the loot included, though the loot's own are not made here.
void MineTile::updateAssets(std::vector<Ref<Asset>>* usedAssets) {
    TilesLoaderCSV& tiles = *tables().getTilesLoader();
    AddonsLoaderCSV& addons = *tables().getAddonsLoader();
    BackgroundsLoaderCSV& backgrounds = *tables().getBackgroundsLoader();
    auto use = [&](Asset* asset) {
        if (usedAssets && asset) usedAssets->push_back(asset);
    };
    backgroundAsset = _mineLoader->createTiledAsset(backgroundId, backgrounds.getName(backgroundId),
                                                    backgrounds.getMobileAsset(backgroundId), SIZE, SIZE);
    use(backgroundAsset);

    // Cleared first, so that a tile that has lost its cover doesn't keep the old picture.
    tileAsset = tileBreakAsset = nullptr;
    if (std::find(std::begin(TILES_WITHOUT_PICTURE), std::end(TILES_WITHOUT_PICTURE), _tileId) ==
        std::end(TILES_WITHOUT_PICTURE)) {
        TilesSubtypesLoaderCSV& looks = tiles.subtypes();
        tileAsset = generateTileAsset(1, 1, looks.getMobileAsset(tileSubtype), looks.getFrames(tileSubtype), 1);
        use(tileAsset);
        // Each look of this tile other than its present one is made and reported. `tileBreakAsset`
        // holds the last of them.
        if (hasCustomBreak())
            for (int look : tiles.getSubtypeIds(_tileId))
                if (look != tileSubtype)
                    use(tileBreakAsset = generateTileAsset(1, 1, looks.getMobileAsset(look), looks.getFrames(look), 2));
    }

    // This number goes into the warning about an empty asset name and tells which layer it came
    // from: 3 background, 4 foreground, 5 static. It goes up for an empty layer too, so the
    // numbers stay fixed.
    int message = 3;
    for (const Addon& addon : {backgroundAddon(), foregroundAddon(), staticAddon()}) {
        int id = addon.id;
        addon.asset = nullptr;
        // An addon is either a spine clip or a picture. With a spine name the asset stays null,
        // and `updateAddon` then makes a clip instead of a cell.
        addon.spine = id ? addons.getSpineAsset(id) : "";
        if (id && addon.spine.empty())
            use(addon.asset = generateTileAsset(addons.getColumns(id), addons.getRows(id), addons.getMobileAsset(id),
                                                addons.getFrames(id), message, addons.getHorizontalFlip(id),
                                                addons.getVerticalFlip(id), addons.getRotation(id)));
        ++message;
    }

    draggableAsset = miscAsset = nullptr;
    if (draggableId) {
        DraggablesLoaderCSV& things = *tables().getDraggablesLoader();
        // A segment brings its own picture, but the size is still that of the whole thing.
        use(draggableAsset = generateTileAsset(
                things.getColumns(draggableId), things.getRows(draggableId),
                things.getMobileAsset(draggableSegmentedId ? draggableSegmentedId : draggableId), 0, 6));
    }
    // A part that a script has taken away has `miscId` 0 and passes both branches; `miscAsset`
    // stays null and `updateMisc` hides the cell.
    if (isBeaconPart()) {
        if (!beaconPartMobileAsset.empty())
            miscAsset =
                generateTileAsset(beaconPartColumns, beaconPartRows, beaconPartMobileAsset, beaconPartFrames, 7);
    } else if (miscId) {
        Dynamic record = miscType == "H"   ? _mineLoader->getHint(miscId)
                         : miscType == "N" ? _mineLoader->getEntrance(miscId)
                         : miscType == "X" ? _mineLoader->getExit(miscId)
                                           : Dynamic();
        if (record.isObject())
            miscAsset = generateTileAsset(record["columns"].toInt(), record["rows"].toInt(),
                                          record["mobile_asset"].toText(), record["frames"].toInt(),
                                          miscType == "H"   ? 10
                                          : miscType == "N" ? 8
                                                            : 9);
    }
    use(miscAsset);
    for (const std::vector<Ref<Loot>>* list : {&loot, &npcLoot})
        for (const Ref<Loot>& each : *list) use(each->asset);
}

// Drawing

void MineTile::updateRenderers(bool updatesAssets) {
    if (!_mineLoader) return MurroError::warning("MineTile.updateRenderers", "already disposed!");
    MineRenderer* renderer = _mineLoader->getRenderer();
    // While the floor isn't drawn nothing below happens, not even the update of walkability.
    if (!renderer || !renderer->isRendering()) return;
    if (updatesAssets) updateAssets();
    updateBackground();
    updateAddon(backgroundAddon(), true);
    // Has to follow `updateBackground`, whose cell and texture it borrows.
    if (!backgroundAddonOverrideRenderer && backgroundRenderer) backgroundAddonOverrideRenderer = make<GTile>();
    if (backgroundAddonOverrideRenderer) {                 // covers the addon until the tile is dug
        backgroundAddonOverrideRenderer->texture = backgroundRenderer ? backgroundRenderer->texture : nullptr;
        backgroundAddonOverrideRenderer->visible = tileStatus != DUG && backgroundAddonId;
    }
    updateTile();
    updateAddon(foregroundAddon(), tileStatus == UNDUG);
    updateAddon(staticAddon(), true);
    updateFog();
    updateDraggable();
    updateMisc();
    updateUI();
    updateNpc();
    // Comes after `updateMisc`, which ends the change of a part that is switched off; before that,
    // `isBeaconSolid` would answer for a door still changing.
    updateWalkability();
    if (updateRenderersCallback) updateRenderersCallback(*this);
}

/// Makes the cell when it is first drawn; one that isn't drawn any more is hidden.
bool MineTile::needsCell(Ref<GTile>& cell, bool drawn) {
    // A cell that was hidden is not shown again here. A caller that gets true must set `visible`
    // itself.
    if (drawn && !cell) cell = make<GTile>();
    if (!drawn && cell) cell->visible = false;
    return drawn;
}

void MineTile::updateBackground() {
    if (!needsCell(backgroundRenderer, isVisible() && backgroundAsset)) return;
    // The place in the mine picks the piece, so neighbours fit together: cell (5, 6) takes 1 + 2 *
    // 4 = 9. With any other number of pieces the cell keeps its texture and a warning is logged.
    std::vector<std::string> ids = backgroundAsset->getTextureIds(ATLAS);
    // 4 x 4 cells make one picture
    if (ids.size() == 16)
        backgroundRenderer->texture = GTextureManager::getTexture(ids[size_t(mineX % 4 + mineY % 4 * 4)]);
    else
        MurroError::warningUnique("MineTile.updateRenderers: " + backgroundAsset->getId(),
                                  "MineTile.updateRenderers: frames != 16",
                                  "tile " + backgroundAsset->getId() + " - invalid background texture frames " +
                                      formatNumber(int(ids.size())));
    // Until the tile is dug, the ground is drawn only if the table marks the cover's look with
    // alpha 1.
    backgroundRenderer->visible =
        tileStatus == DUG || (tileSubtype && tables().getTilesLoader()->subtypes().getAlpha(tileSubtype) == 1);
}

void MineTile::updateTile() {
    castShadow = _tileId && _shadow && tileStatus == UNDUG;
    if (!needsCell(tileRenderer, isVisible() && tileAsset)) return;
    TilesSubtypesLoaderCSV& looks = tables().getTilesLoader()->subtypes();
    tileRenderer->setFrames(texturesOf(*tileAsset));
    tileRenderer->setYoyo(looks.getAnimationType(tileSubtype) == "yoyo");
    tileRenderer->setSpeed(frameTime(looks.getFrameRate(tileSubtype)));
    tileRenderer->rotation = radians(looks.getRotation(tileSubtype));
    // The cover goes as soon as digging begins, since `BREAKING` is no longer `UNDUG`.
    tileRenderer->visible = tileStatus == UNDUG;
}

void MineTile::updateAddon(const Addon& addon, bool visible) {
    MineRenderer* renderer = _mineLoader->getRenderer();
    if (!addon.spine.empty() && addon.id > 0) {
        // The clip is made again if its node has gone. The node is tested once more below, because
        // creating it may not have given one.
        if (!addon.clip || !addon.clip->getNode()) renderer->createAddonClip(this, addon.id, addon.kind);
        if (addon.clip && addon.clip->getNode()) addon.clip->getNode()->setVisible(visible && isVisible());
    }
    // Also reached after a clip was drawn: its asset is null, so a cell left from an earlier
    // picture is hidden.
    if (!needsCell(addon.renderer, addon.asset)) return;
    AddonsLoaderCSV& addons = *tables().getAddonsLoader();
    GTile& cell = *addon.renderer;
    cell.setFrames(texturesOf(*addon.asset));
    cell.sizeX = std::max(1, addons.getColumns(addon.id));
    cell.sizeY = std::max(1, addons.getRows(addon.id));
    cell.setSpeed(frameTime(addons.getFrameRate(addon.id)));
    cell.setYoyo(addons.getAnimationType(addon.id) == "yoyo");
    cell.visible = visible;
}

void MineTile::updateFog() {
    if (!fogRenderer) fogRenderer = make<GTile>(GTextureManager::getTexture("fog"));
    IDevConsole* console = isBeaconPart() ? DevConsoleFactory::getDevConsole() : nullptr;
    // With the tester's option on, a beacon's part may get a marker in place of the fog. It shows
    // even where the fog has gone, and the next update without a marker puts the fog texture back.
    GTexture* marker = console && console->getTESTER_markBeacons() ? console->getBeaconMarker(this) : nullptr;
    fogRenderer->texture = marker ? marker : GTextureManager::getTexture("fog");
    fogRenderer->visible = marker || !isVisible();
}

void MineTile::updateDraggable() {
    DraggablesLoaderCSV& things = *tables().getDraggablesLoader();
    // Set before the early return below, so the size is right for a thing under fog too, and 0
    // when there is none.
    _dragSizeX = draggableId > 0 ? std::max(0, things.getColumns(draggableId)) : 0;
    _dragSizeY = draggableId > 0 ? std::max(0, things.getRows(draggableId)) : 0;
    if (!draggableId) draggableRenderer = nullptr;         // it has moved on
    // This goes by the asset, not by `draggableId`. When a thing comes or goes, call
    // `updateRenderers(true)`, or the old picture is drawn again.
    if (!needsCell(draggableRenderer, isVisible() && draggableAsset)) return;
    draggableRenderer->setFrames(texturesOf(*draggableAsset));
    // Value 1 is the picture unturned, and each further one adds a quarter turn, so 3 gives half a
    // turn. While the hero is turning things the rotation is left alone.
    if (!_mineLoader->getRenderer()->isHeroTurningThings())
        draggableRenderer->rotation = (draggableStatus - 1) * std::numbers::pi / 2;
    draggableRenderer->visible = true;
}

/// Frame 0 of a beacon's part is the switched one, the last frame the other.
void MineTile::updateMisc() {
    if (!needsCell(miscRenderer, miscAsset)) return;
    GTile& cell = *miscRenderer;
    std::vector<GTexture*> frames = texturesOf(*miscAsset);
    // `frames[0]` is read only if both lists have the same size and the cell's isn't empty, so an
    // empty `frames` is harmless here.
    if (cell.getFrames().size() != frames.size() || cell.getFrames().empty() || cell.getFrames()[0] != frames[0])
        cell.setFrames(frames);
    cell.visible = tileStatus == DUG;
    if (!isBeaconPart()) return;
    cell.rotation = radians(beaconPartRotation);
    // Five frames give 4: a part at rest stands on frame 0 when active and on frame 4 when not. No
    // frames give 0.
    int last = std::max(0, int(frames.size()) - 1);
    if (!beaconChanging) return cell.gotoAndStop(beaconActive ? 0 : last);
    cell.setSpeed(frameTime(beaconPartFrameRate));
    cell.playOnce(beaconActive);
    // Switching off counts as done at once, so a closing door is solid from the start. Switching
    // on is done only when the frames have played: 6 frames at 12 per second take half a second.
    // With one frame or none there is nothing to wait for.
    if (!beaconActive) beaconChanging = false;
    else if (!last) finishBeaconChange();
    else
        GTween::delay(double(frames.size()) / std::max(1, beaconPartFrameRate),
                      bind(this, &MineTile::finishBeaconChange));
}

void MineTile::updateNpc() {
    // Needs the floor's renderer, which `updateRenderers` has checked before it comes here.
    if (npcId > 0 && (!npc || !npc->getNode())) _mineLoader->getRenderer()->createNpc(this);
    if (npc && npc->getNode()) npc->getNode()->setVisible(isVisible());
}

// Marks for the player

void MineTile::updateUI() {
    // These two cells are made hidden and stay so until `setUi` or a digging queue method shows
    // them.
    for (Ref<GTile>* cell : {&uiRenderer, &diggingQueueRenderer})
        if (!*cell) {
            *cell = make<GTile>();
            (*cell)->visible = false;
        }
    if (needsCell(miniGameRenderer, hasActiveNpcMiniGame() && isVisible())) {
        miniGameRenderer->texture = GTextureManager::getTexture("minigame");
        miniGameRenderer->visible = true;
    }
    if (getActiveMiniGame()) return;                       // it shows by itself
    if (tileStatus == UNDUG && _stamina > 0) return updateStaminaUI();
    // The first match wins, so a usable switch hides every later mark. `isBreakable` can hold here
    // only for a tile that costs nothing to dig, as one with a cost has returned above.
    const char* mark = isUsable()                                 ? (beaconReqMat < 1 ? "selected_5" : "mine_door")
                       : isHint()                                 ? "selected_5"
                       : canMove() || canRotate()                 ? "mine_draggable"
                       : isBreakable()                            ? "mine_beacon"
                       : isExit() || isEntrance() || isTeleport() ? "mine_entrance"
                                                                  : "";
    uiRenderer->setFrames({});
    uiRenderer->texture = GTextureManager::getTexture(mark);
    // The cell no longer shows a cost, so the remembered texture is dropped.
    _currentEnergyTexture = nullptr;
}

void MineTile::updateStaminaUI() {
    if (!_mineLoader || tileStatus != UNDUG || _stamina < 1 || !uiRenderer) return;
    EnergyManagers* energy = _mineLoader->getCore()->getEnergyManager();
    // A tower floor is paid from its own energy. Without an energy manager the cost counts as
    // affordable.
    bool enough = !energy || energy->getCurrentEnergy(_mineLoader->isTowerFloor() ? EnergyManagers::TOWER_ENERGY
                                                                                  : EnergyManagers::STAMINA,
                                                      true) >= _stamina;
    // A cost of 3 with an energy of 2 gives `mine_energy_tile_energy_red_3`. A cost that has no
    // texture gets the common one below.
    GTexture* texture = GTextureManager::getTexture(
        (enough ? "mine_energy_tile_energy_" : "mine_energy_tile_energy_red_") + formatNumber(_stamina));
    if (!texture) texture = GTextureManager::getTexture("tile_energy_otazniky");
    // Both are compared, because the cell may have been given another texture since the cost was
    // last set.
    if (texture == _currentEnergyTexture && uiRenderer->texture == texture) return;
    _currentEnergyTexture = texture;
    uiRenderer->texture = texture;
}

void MineTile::setUi(bool visible, double alpha, int autoFadeMilliseconds) {
    // A mark that fades by itself never replaces one that is shown steadily; it may only restart
    // another fading one.
    if (!uiRenderer || (autoFadeMilliseconds && uiRenderer->visible && !_uiAutoFade)) return;
    uiRenderer->visible = visible;
    uiRenderer->alpha = alpha;
    _uiAutoFade = autoFadeMilliseconds != 0;
    // The old tween must go before a steady mark is left standing, or its end would hide that
    // mark.
    GameHelper::disposeTween(_uiAutoFadeTween);
    if (!_uiAutoFade) return;
    // Half of the time in seconds: for 3000 the mark stays as it is for 1.5 seconds and fades
    // during the next 1.5.
    double half = autoFadeMilliseconds / 2000.0;
    _uiAutoFadeTween = GTween::create(uiRenderer, half)->next(half)->to("alpha", 0)->onComplete(bind(this, [this] {
        if (uiRenderer) uiRenderer->visible = false;
    }));
}

void MineTile::showDiggingQueueUISelected(int indexInQueue, bool withAnimation) {
    if (!diggingQueueRenderer) return;
    // Stops a removal still under way, whose end would call `hideDiggingQueueUI` and take the new
    // badge away.
    GameHelper::disposeTween(_diggingQueueTween);
    GTile& badge = *diggingQueueRenderer;
    // Places 0 to 3 show `selected_1` to `selected_4`. Any other index, a negative one included,
    // shows `selected_5`.
    badge.texture = GTextureManager::getTexture(
        "selected_" + formatNumber(indexInQueue >= 0 && indexInQueue < 4 ? indexInQueue + 1 : 5));
    badge.visible = true;
    // With animation the badge grows from nothing to a little over its size and then settles at 1.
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

void MineTile::showDiggingQueueUIRemoved() {
    if (!diggingQueueRenderer) return;
    GameHelper::disposeTween(_diggingQueueTween);
    GTile& badge = *diggingQueueRenderer;
    badge.texture = GTextureManager::getTexture("not_in_queue");
    // The tween stopped above may have left the badge at any size, so shrinking starts from the
    // full one.
    badge.scaleX = badge.scaleY = 1;
    _diggingQueueTween = GTween::create(&badge, 0.2)
                             ->to("scaleX", 0)
                             ->to("scaleY", 0)
                             ->wait(0.1)
                             ->onComplete(bind(this, &MineTile::hideDiggingQueueUI));
}

void MineTile::hideDiggingQueueUI() {
    if (!diggingQueueRenderer) return;
    diggingQueueRenderer->texture = nullptr;
    diggingQueueRenderer->visible = false;
    // A removal ends at scale 0. Without this reset the cell would keep that scale when it is used
    // again.
    diggingQueueRenderer->scaleX = diggingQueueRenderer->scaleY = 1;
}
