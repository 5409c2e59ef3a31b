// What the scripts of beacons do to a floor.
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/GlobalContractsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/unlocks/EventPassXp.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconActionsManager.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>

namespace {

int number(const std::string& text) { return ReflectUtil::stringToInt(text); }

/// With two values a tile that has the first gets the second: the script switches to and fro.
int choose(int current, const std::vector<std::string>& values) {
    if (values.empty()) return 0;
    return number(values.size() > 1 && current == number(values[0]) ? values[1] : values[0]);
}

bool draws(const MineRenderer* renderer) { return renderer && renderer->isRendering(); }

} // namespace

bool MineLoader::isBeaconActive(int id) const {
    auto found = _beacons.find(id);
    return found != _beacons.end() && std::all_of(found->second.begin(), found->second.end(),
                                                  [](const MineTile* part) { return part->beaconActive; });
}

bool MineLoader::hasBeaconFocus(int id) const {
    Dynamic beacon = getBeacon(id);
    if (!beacon.isObject()) MurroError::warning("MineLoader.hasBeaconFocus beacon == null", std::to_string(id), false);
    std::vector<Dynamic> actions = list(beacon, "actions", "action").items();
    return std::any_of(actions.begin(), actions.end(),
                       [](const Dynamic& action) { return action["layer"].toText() == "vision"; });
}

bool MineLoader::processActions(int beaconId) {
    Ref<BeaconActionsManager> script = make<BeaconActionsManager>();
    _beaconActions.push_back(script);
    bool takesTime = script->init(list(getBeacon(beaconId), "actions", "action")),
         movesCamera = script->hasFocusOrFoceFocus();
    if (IMurroCameraController* camera = _core ? _core->getMineCamera() : nullptr)
        script->startPosition = {camera->getNode()->getX() / MineTile::SIZE,
                                 camera->getNode()->getY() / MineTile::SIZE};
    script->onActionExecute.add(bind(this, &MineLoader::executeNextAction));
    script->onFlushChangingTiles.add(bind(this, &MineLoader::flushChangingTiles));
    script->onActionsFinished.add(bind(this, &MineLoader::onActionsFinished), true);
    script->start();
    if (movesCamera && _renderer && _renderer->getCharacter()) _renderer->getCharacter()->diggingQueue->clear();
    return takesTime;
}

void MineLoader::executeAllBeaconActions() {
    for (const Ref<BeaconActionsManager>& script : std::vector(_beaconActions)) script->start(true);
    _beaconActions.clear();
}

void MineLoader::onActionsFinished(BeaconActionsManager& script) {
    if (_renderer) _renderer->setBeaconActionFocus(false);
    flushChangingTiles(script);
    Ref<BeaconActionsManager> held = &script;
    std::erase_if(_beaconActions, [&](const Ref<BeaconActionsManager>& each) { return each.get() == &script; });
    held->dispose();
}

void MineLoader::executeNextAction(BeaconActionsManager& script, const BeaconActionInstance& action) {
    if (!_core || !draws(_renderer)) return;
    if (action.isFocus()) {
        if (action.tiles.empty()) return;
        auto [row, column] = action.tiles.front();
        double delay = action.values.empty() ? 0 : ReflectUtil::stringToFloat(action.values[0]);
        _renderer->focus(column, row, delay, action.layer != "focus", action.is_last_focus,
                         action.layer == "instant_focus", {}, script.startPosition);
        _renderer->setBeaconActionFocus(!action.is_last_focus);
        return;
    }
    for (auto [row, column] : action.tiles) {
        if (MineTile* tile = getTileAt(column, row)) actOn(*tile, script, action);
        else leaveOut("cell " + std::to_string(row) + "," + std::to_string(column) + " of a script: " + action.layer);
        if (action.layer == "force_idle_text") return;
    }
    if (action.layer == "vision") _renderer->updateCameraBounds();
}

void MineLoader::actOn(MineTile& tile, BeaconActionsManager& script, const BeaconActionInstance& action) {
    const std::vector<std::string>& values = action.values;
    const std::string& layer = action.layer;
    if (layer == "vision") {
        tile.setVisible(values.size() == 1 ? values[0] == "1" : !tile.isVisible());
        tile.updateRenderers();
    } else if (layer == "id") script.changingTiles[tile.mineIndex].id = choose(tile.getTileId(), values);
    else if (layer == "subtype") script.changingTiles[tile.mineIndex].subtype = choose(tile.tileSubtype, values);
    else if (layer == "status") {
        BeaconActionsManager::Change& change = script.changingTiles[tile.mineIndex];
        if (!values.empty() && !values[0].empty() && values[0] != "{}") change.status = choose(tile.tileStatus, values);
    } else if (layer == "misc") changeMisc(tile, values);
    else if (layer == "drag" || layer == "drag_swap") changeDraggable(tile, values, layer == "drag");
    else if (layer == "npc") changeNpc(tile, values);
    else if (layer == "loot") onLoot.dispatch(&tile, true);
    else if (layer == "force_idle_text") tile.showNpcText();
}

/// "0" takes away what is there; otherwise it is a part of a beacon that is switched, as in "B_4_2_1".
void MineLoader::changeMisc(MineTile& tile, const std::vector<std::string>& values) {
    if (values.size() == 1 && values[0] == "0") {
        if (tile.miscType == "N") std::erase(_entrances, tile.miscId);
        if (tile.miscType == "X") std::erase(_exits, tile.miscId);
        if (tile.miscType == "B") tile.miscType = tile.beaconActivation = "";
        tile.miscId = 0;
        tile.miscAsset = nullptr;
    } else {
        std::vector<std::string> parts = values.size() == 1 ? split(values[0], "_") : std::vector<std::string>();
        bool active = values.size() == 1 ? parts.size() > 3 && number(parts[3]) == 1 : !tile.beaconActive;
        if (active != tile.beaconActive) tile.beaconChanging = true;
        tile.beaconActive = active;
    }
    if (tile.beaconChanging) {
        if (!tile.beaconActive) tile.beaconPartActivatedBy = -1;
        if (!tile.sound_beacon.empty() && tile.isVisible() && _core->getSoundManager())
            _core->getSoundManager()->playSound(tile.sound_beacon);
    }
    tile.updateRenderers(true);
}

/// The next thing of a cycle, with its orientation if it is written "12_3".
void MineLoader::changeDraggable(MineTile& tile, const std::vector<std::string>& values, bool hidesUI) {
    if (values.empty()) return;
    DraggablesLoaderCSV& things = *_core->getLoadersManager()->getDraggablesLoader();
    int before = tile.draggableId;
    auto current = std::find(values.begin(), values.end(), std::to_string(before));
    const std::string& next = current == values.end() || current + 1 == values.end() ? values.front() : current[1];
    size_t mark = next.find('_');
    tile.draggableId = number(next.substr(0, mark));
    if (mark != std::string::npos) tile.draggableStatus = number(next.substr(mark + 1));
    tile.draggableSegmentedId = things.getSegmentedId(tile.draggableId, _segmented_region_id);
    std::string sounds = tile.draggableId > 0 ? things.getMobileSoundAsset(tile.draggableId) : "";
    tile.sound_draggable = sounds.substr(0, sounds.find(','));
    if (hidesUI && tile.draggableId < 1 && before && _renderer->getCharacter() &&
        _renderer->getCharacter()->getHandlingTile() == &tile)
        _renderer->hideDraggingUI();
    if (tile.isBeamEmitter()) {
        tile.lightColor = things.getColorLight(tile.draggableId);
        _renderer->addBeamEmitter(&tile);
        _renderer->refreshBeamEmitters();
    }
    tile.draggableAsset = nullptr;
    tile.updateRenderers(true);
}

void MineLoader::changeNpc(MineTile& tile, const std::vector<std::string>& values) {
    if (values.empty() || values[0] == "0") return tile.removeNpc(true);
    spawnNpc(number(values[0]), tile.mineX, tile.mineY);
    if (tile.npc) tile.npc->refreshQuestMark();
    if (tile.miscId > 0) {
        tile.miscId = 0;
        tile.miscAsset = nullptr;
        _renderer->refreshBeamEmitters();
    }
    tile.updateRenderers(true);
}

void MineLoader::flushChangingTiles(BeaconActionsManager& script) {
    if (!_core || !draws(_renderer)) return;
    TilesLoaderCSV& kinds = *_core->getLoadersManager()->getTilesLoader();
    bool paysEventPass = EventPassXp::isCounted(getEventId());
    for (auto& [index, change] : std::exchange(script.changingTiles, {})) {
        MineTile& tile = *_tileDefs[size_t(index)];
        if (change.id && *change.id > 0 && !kinds.exists(*change.id)) { // what was there stays
            leaveOut("tile " + std::to_string(*change.id) + " of a script");
            continue;
        }
        if (change.id) tile.setTileID(*change.id, tile.tileSubtype, _segmented_region_id);
        if (change.subtype) tile.tileSubtype = *change.subtype;
        if (change.status) tile.tileStatus = *change.status;
        tile.tileAsset = nullptr;
        tile.removeStaminaExpLoot();
        addDigExperience(tile);
        tile.removeEventPassExpLoot();
        if (paysEventPass && tile.getOriginalTileId() > 0) {
            tile.eventPassXP = kinds.getStamina(kinds.getOverridenTileIdForRegion(tile.getOriginalTileId(), 1));
            if (tile.eventPassXP > 0) tile.loot.push_back(make<Loot>(_core, this, 0, "eventpass_xp", tile.eventPassXP));
        }
        tile.updateRenderers(true);
        _renderer->updateShadows(index);
    }
    _renderer->refreshBeamEmitters();
}

void MineLoader::checkMurrosStartingPositionBeacon() {
    MineTile* tile = getTileAt(_mineData.curColumn, _mineData.curRow);
    bool isPlate = tile && tile->isBeaconPart() && tile->beaconActivation == BeaconActivationType::PUSH;
    if (isPlate && !tile->beaconReqDrag && !tile->beaconReqMat) tile->beaconPartActivatedBy = 0;
}

void MineLoader::checkContractBeacon(int contractId, const std::vector<GlobalContractLevelDef>& levels,
                                     int reachedLevel) {
    for (const GlobalContractLevelDef& level : levels)
        for (size_t i = 0;
             level.level_id <= reachedLevel && i < std::min(level.floor_ids.size(), level.beacon_ids.size()); ++i) {
            auto beacon = _beacons.find(level.beacon_ids[i]);
            if (level.floor_ids[i] != getFloorId() || beacon == _beacons.end()) continue;
            for (MineTile* part : std::vector(beacon->second))
                if (!part->beaconActive) part->runContractBeacon(contractId);
        }
}
