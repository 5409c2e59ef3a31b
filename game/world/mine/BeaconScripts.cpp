/*
 * Runs the scripts of a floor's beacons and applies their steps to its tiles. processActions
 * builds a BeaconActionsManager from the floor's plan and listens to it: each step arrives in
 * executeNextAction, which moves the camera or hands the step's tiles to actOn. New ids, subtypes
 * and statuses are first gathered in the script's changingTiles, and flushChangingTiles writes
 * them together; the other layers act at once. A script stays in _beaconActions while it runs, and
 * onActionsFinished flushes what is left and lets it go. Parts have to be registered with addPart
 * before isBeaconActive or checkContractBeacon can find them.
 */
#include "game/world/mine/BeaconScripts.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/GlobalContractsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/media/sound/SoundManager.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconActionsManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

namespace {

int number(const std::string& text) { return ReflectUtil::stringToInt(text); }

/// With two values a tile that has the first gets the second: the script switches to and fro.
std::string choose(int current, const std::vector<std::string>& values) {
    if (values.empty()) return "";
    // With the values 5 and 9, a tile that has 5 gets 9, and a tile that has 9 or anything else
    // gets 5. A single value is taken whatever the tile has; values after the second are ignored.
    return values.size() > 1 && current == number(values[0]) ? values[1] : values[0];
}

bool draws(const MineRenderer* renderer) { return renderer && renderer->isRendering(); }

} // namespace

BeaconScripts::BeaconScripts(MineLoader& floor) : _floor(floor) {}

// The map holds plain pointers that keep no tile alive, so it must be emptied before the tiles are
// destroyed.
void BeaconScripts::forgetBeacons() { _beacons.clear(); }
void BeaconScripts::addPart(int beaconId, MineTile* tile) { _beacons[beaconId].push_back(tile); }

// A beacon without registered parts counts as inactive. Each registered tile must have its part,
// since it is read here without a check.
bool BeaconScripts::isBeaconActive(int id) const {
    auto found = _beacons.find(id);
    return found != _beacons.end() && std::all_of(found->second.begin(), found->second.end(),
                                                  [](const MineTile* tile) { return tile->beacon->beaconActive; });
}

bool BeaconScripts::processActions(int beaconId) {
    Ref<BeaconActionsManager> script = make<BeaconActionsManager>();
    // Listed before it starts, so that onActionsFinished finds it to remove even if the script
    // ends within start().
    _beaconActions.push_back(script);
    bool takesTime = script->init(FloorPlan::getActions(_floor.getPlan().getBeacon(beaconId))),
         movesCamera = script->hasFocusOrFoceFocus();
    // The camera's place in tiles rather than pixels, taken before the first step moves it; focus
    // steps pass it on as the place to return to.
    if (IMurroCameraController* camera = _floor.getCore() ? _floor.getCore()->getMineCamera() : nullptr)
        script->startPosition = {camera->getNode()->getX() / MineTile::SIZE,
                                 camera->getNode()->getY() / MineTile::SIZE};
    // Connected before start(), or steps that run within that call would reach nobody.
    script->onActionExecute.add(bind(this, &BeaconScripts::executeNextAction));
    script->onFlushChangingTiles.add(bind(this, &BeaconScripts::flushChangingTiles));
    script->onActionsFinished.add(bind(this, &BeaconScripts::onActionsFinished), true);
    script->start();
    MineRenderer* renderer = _floor.getRenderer();
    // A script that moves the camera also drops the digs that the hero has queued.
    if (movesCamera && renderer && renderer->getCharacter()) renderer->getCharacter()->diggingQueue->clear();
    return takesTime;
}

void BeaconScripts::executeAllBeaconActions() {
    // Goes over a copy, because a script that finishes here is erased from _beaconActions by
    // onActionsFinished, which would invalidate a loop over the list itself. The copy also keeps
    // the scripts alive meanwhile.
    for (const Ref<BeaconActionsManager>& script : std::vector(_beaconActions)) script->start(true);
    _beaconActions.clear();
}

// Unlike executeAllBeaconActions, this neither runs the remaining steps nor flushes the changes
// gathered so far.
void BeaconScripts::stop() { _beaconActions.clear(); }

void BeaconScripts::onActionsFinished(BeaconActionsManager& script) {
    if (_floor.getRenderer()) _floor.getRenderer()->setBeaconActionFocus(false);
    // Tile changes gathered since the last flush would otherwise be lost with the script.
    flushChangingTiles(script);
    // The list may own the last reference; this one keeps the script alive past the erase, so that
    // dispose() still has an object to work on.
    Ref<BeaconActionsManager> held = &script;
    std::erase_if(_beaconActions, [&](const Ref<BeaconActionsManager>& each) { return each.get() == &script; });
    held->dispose();
}

void BeaconScripts::executeNextAction(BeaconActionsManager& script, const BeaconActionInstance& action) {
    // While the floor isn't drawn a step is skipped, not put off. The code below relies on this
    // check when it uses the core and the renderer.
    if (!_floor.getCore() || !draws(_floor.getRenderer())) return;
    if (action.isFocus()) {
        if (action.tiles.empty()) return;
        // Only the first tile of a focus step is looked at. Steps name row before column, while
        // focus() and getTileAt() take the column first.
        auto [row, column] = action.tiles.front();
        double delay = action.values.empty() ? 0 : ReflectUtil::stringToFloat(action.values[0]);
        _floor.getRenderer()->focus(column, row,
                                    {.force = action.layer != "focus",
                                     .immediate = action.layer == "instant_focus",
                                     .returns = action.is_last_focus,
                                     .delay = delay,
                                     .returnPosition = script.startPosition});
        // Stays set between the focus steps of a script and is cleared by the last one;
        // onActionsFinished clears it too, for scripts without a last focus.
        _floor.getRenderer()->setBeaconActionFocus(!action.is_last_focus);
        return;
    }
    for (auto [row, column] : action.tiles) {
        // A cell that the floor lacks is reported, and the step goes on with its other cells.
        if (MineTile* tile = _floor.getTileAt(column, row)) actOn(*tile, script, action);
        else
            _floor.leaveOut("cell " + std::to_string(row) + "," + std::to_string(column) +
                            " of a script: " + action.layer);
        // One text is enough: the step ends with its first cell, whether or not there is a tile.
        if (action.layer == "force_idle_text") return;
    }
    // Done once after the loop, when all tiles of the step have their new visibility.
    if (action.layer == "vision") _floor.getRenderer()->updateCameraBounds();
}

void BeaconScripts::actOn(MineTile& tile, BeaconActionsManager& script, const BeaconActionInstance& action) {
    const std::vector<std::string>& values = action.values;
    const std::string& layer = action.layer;
    if (layer == "vision") {
        // A single value sets the visibility, where anything but "1" hides the tile; no value or
        // several flip it.
        tile.setVisible(values.size() == 1 ? values[0] == "1" : !tile.isVisible());
        tile.updateRenderers();
    } else if (layer == "id") script.changingTiles[tile.mineIndex].id = number(choose(tile.getTileId(), values));
    else if (layer == "subtype")
        script.changingTiles[tile.mineIndex].subtype = number(choose(tile.tileSubtype, values));
    else if (layer == "status") {
        // This makes an entry even if no status is chosen below, so the flush still redraws the
        // tile and renews its loot. Id, subtype and status of one tile share the entry.
        BeaconActionsManager::Change& change = script.changingTiles[tile.mineIndex];
        std::string chosen = choose(tile.tileStatus, values);
        // Otherwise the status stays unset, and the flush keeps the one that the tile has.
        if (!chosen.empty() && chosen != "{}") change.status = number(chosen);
    } else if (layer == "misc") changeMisc(tile, values);
    else if (layer == "drag" || layer == "drag_swap") changeDraggable(tile, values, layer == "drag");
    else if (layer == "npc") changeNpc(tile, values);
    else if (layer == "loot") _floor.giveLoot(tile, true);
    else if (layer == "force_idle_text") tile.showNpcText();
}

/// "0" takes away what is there; otherwise it is a part of a beacon that is switched, as in "B_4_2_1".
void BeaconScripts::changeMisc(MineTile& tile, const std::vector<std::string>& values) {
    BeaconPart* part = tile.beacon;
    if (values.size() == 1 && values[0] == "0") {
        _floor.removeStairs(tile);
        if (tile.miscType == MiscType::BEACON) {
            tile.miscType = MiscType::NONE;
            part->beaconActivation = BeaconActivationType::NONE;
        }
        tile.miscId = 0;
    } else if (part) {
        std::vector<std::string> fields = values.size() == 1 ? split(values[0], "_") : std::vector<std::string>();
        // "B_4_2_1" splits into B, 4, 2 and 1, and the fourth field switches the part on; a text
        // with fewer fields switches it off. No value or several flip the present state.
        bool active = values.size() == 1 ? fields.size() > 3 && number(fields[3]) == 1 : !part->beaconActive;
        // Compared before the new state is written, so that setting the state it already has
        // starts no movement.
        if (active != part->beaconActive) part->beaconChanging = true;
        part->beaconActive = active;
    }
    if (part && part->beaconChanging) {
        // A part that is off is held by nobody, so the thing or hero that switched it is
        // forgotten.
        if (!part->beaconActive) part->beaconPartActivatedBy = -1;
        if (!part->sound_beacon.empty() && tile.isVisible() && _floor.getCore()->getSoundManager())
            _floor.getCore()->getSoundManager()->playSound(part->sound_beacon);
    }
    tile.updateRenderers(true);
}

/// The next thing of a cycle, with its orientation if it is written "12_3".
void BeaconScripts::changeDraggable(MineTile& tile, const std::vector<std::string>& values, bool hidesUI) {
    if (values.empty()) return;
    DraggablesLoaderCSV& things = *_floor.getCore()->getLoadersManager()->getDraggablesLoader();
    int before = tile.draggableId;
    auto current = std::find(values.begin(), values.end(), std::to_string(before));
    // With the values 7, 9 and 0, a 7 becomes 9, a 9 becomes 0 and a 0 becomes 7 again. A thing
    // that isn't in the list, such as 5, becomes the first.
    const std::string& next = current == values.end() || current + 1 == values.end() ? values.front() : current[1];
    size_t mark = next.find('_');
    tile.draggableId = number(next.substr(0, mark));
    // "12_3" gives thing 12 the heading 3, which is LEFT. Without the underscore the whole text is
    // the id, and the tile keeps its old orientation.
    if (mark != std::string::npos) tile.draggableStatus = Heading(number(next.substr(mark + 1)));
    tile.draggableSegmentedId = things.getSegmentedId(tile.draggableId, _floor.getSegmentedRegionId());
    std::string sounds = tile.draggableId > 0 ? things.getMobileSoundAsset(tile.draggableId) : "";
    // The table may list several sounds between commas; the first is used.
    tile.sound_draggable = sounds.substr(0, sounds.find(','));
    // The thing has vanished while the hero was handling it, so its controls must go as well. A
    // "drag_swap" step leaves them.
    if (hidesUI && tile.draggableId < 1 && before && _floor.getRenderer()->getCharacter() &&
        _floor.getRenderer()->getCharacter()->getHandlingTile() == &tile)
        _floor.getRenderer()->hideDraggingUI();
    // Asked after the new id is written, so it is about the new thing. Its colour is set before
    // the beams are worked out again.
    if (tile.isBeamEmitter()) {
        tile.lightColor = things.getColorLight(tile.draggableId);
        _floor.getRenderer()->addBeamEmitter(&tile);
        _floor.getRenderer()->refreshBeamEmitters();
    }
    tile.updateRenderers(true);
}

void BeaconScripts::changeNpc(MineTile& tile, const std::vector<std::string>& values) {
    if (values.empty() || values[0] == "0") return tile.removeNpc(true);
    _floor.spawnNpc(number(values[0]), tile.mineX, tile.mineY);
    // Spawning may leave the tile without a person, hence the check.
    if (tile.npc) tile.npc->refreshQuestMark();
    if (tile.miscId > 0) {
        tile.miscId = 0;
        _floor.getRenderer()->refreshBeamEmitters();
    }
    tile.updateRenderers(true);
}

void BeaconScripts::flushChangingTiles(BeaconActionsManager& script) {
    // Returns before the changes are taken out, so they remain with the script for a later flush.
    if (!_floor.getCore() || !draws(_floor.getRenderer())) return;
    TilesLoaderCSV& kinds = *_floor.getCore()->getLoadersManager()->getTilesLoader();
    // The exchange empties the script's map first; changes gathered during the loop go to the new
    // map and can't disturb this one.
    for (auto& [index, change] : std::exchange(script.changingTiles, {})) {
        MineTile& tile = *_floor.getTiles()[size_t(index)];
        // An unknown id drops the tile's whole change, subtype and status included. Zero isn't
        // looked up and goes through.
        if (change.id && *change.id > 0 && !kinds.exists(*change.id)) { // what was there stays
            _floor.leaveOut("tile " + std::to_string(*change.id) + " of a script");
            continue;
        }
        // The id goes first, with the old subtype; a new subtype and status are then written over
        // what it leaves.
        if (change.id) tile.setTileID(*change.id, tile.tileSubtype, _floor.getSegmentedRegionId());
        if (change.subtype) tile.tileSubtype = *change.subtype;
        if (change.status) tile.tileStatus = *change.status;
        _floor.renewDigLoot(tile);
        tile.updateRenderers(true);
        _floor.getRenderer()->updateShadows(index);
    }
    // Once for all tiles, after the last of them has changed.
    _floor.getRenderer()->refreshBeamEmitters();
}

void BeaconScripts::checkContractBeacon(int contractId, const std::vector<GlobalContractLevelDef>& levels,
                                        int reachedLevel) {
    // Floors and beacons are paired by position, and the shorter list sets the end. With floors 3
    // and 5 and beacons 40 and 41, floor 5 switches only beacon 41. Levels above the reached one
    // are passed over by the inner loop's condition.
    for (const GlobalContractLevelDef& level : levels)
        for (size_t i = 0;
             level.level_id <= reachedLevel && i < std::min(level.floor_ids.size(), level.beacon_ids.size()); ++i) {
            auto beacon = _beacons.find(level.beacon_ids[i]);
            if (level.floor_ids[i] != _floor.getFloorId() || beacon == _beacons.end()) continue;
            // Parts that are already on are left out, so a repeated call doesn't switch them
            // again. The copy keeps the loop valid if switching a part changes the registered
            // list.
            for (MineTile* tile : std::vector(beacon->second))
                if (!tile->beacon->beaconActive) tile->beacon->runContractBeacon(contractId);
        }
}
