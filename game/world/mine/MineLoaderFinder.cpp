// The way to the nearest tile that is still to be dug, also on other floors.
#include "base/Class.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/tilemap/GTile.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/particles/ParticleBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/Character.h"
#include "game/world/mine/BeaconActionsManager.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineSurroundings.h"
#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr double STEP_TIME = 0.2;                          // of the shown way, for a cell

ITileFinderController* finder(const Ref<Object>& object) { return dynamic_cast<ITileFinderController*>(object.get()); }
double middle(int cell) { return (cell + 0.5) * MineTile::SIZE; }

} // namespace

void MineLoader::initTileFinderController() {
    const Class* type = Class::find("TileFinderController");
    _tileFinder = type ? type->create() : nullptr;
    if (_tileFinder && MineSurroundings::isTileFinderActive && MineSurroundings::isTileFinderActive(getMineId()))
        getAllFloors();
}

/// What the hero could still open counts as open here.
void MineLoader::updateTFPathfinding(bool walkableNpcs) {
    if (_updatedWithWalkableNpcs) return;
    _astar_tf = std::make_unique<AStarLib>(getMineWidth(), getMineHeight());
    std::set<std::string> switches, opened;                // by scripts of this floor
    for (const Dynamic& beacon : list(_floorJson, "beacons", "beacon").items())
        for (const Dynamic& action : list(beacon, "actions", "action").items()) {
            std::string layer = action["layer"].toText(), values = action["values"].toText();
            if (layer == "misc")
                for (const std::string& value : split(values, ",")) switches.insert(value);
            if (layer == "status" && contains(values, "2"))
                for (const std::string& cell : split(action["tiles"].toText(), ";")) opened.insert(cell);
        }
    for (const Ref<MineTile>& each : _tileDefs) {
        const MineTile& tile = *each;
        const std::string& kind = tile.beaconActivation;
        int value = getAStar(tile.mineX, tile.mineY) & ~MineTile::WALKABLE_FOG;
        if (tile.canMove() || tile.getActiveMiniGame() || kind == BeaconActivationType::DOOR ||
            kind == BeaconActivationType::PIT)
            value = 0;
        if (kind == BeaconActivationType::DOOR_R) {
            std::string opens = "B_" + std::to_string(tile.miscId) + "_" + std::to_string(tile.beaconPart) + "_1";
            value = tile.beaconActive || switches.contains(opens) ? 0 : MineTile::WALKABLE_TILE;
        }
        if (kind == BeaconActivationType::USE || kind == BeaconActivationType::SENSOR) value = MineTile::WALKABLE_TILE;
        if (walkableNpcs && tile.npcId > 0) value &= ~MineTile::WALKABLE_NPC;
        if (tile.isHint()) value = MineTile::WALKABLE_TILE;
        if (opened.contains(std::to_string(tile.mineY) + "," + std::to_string(tile.mineX))) value = 0;
        _astar_tf->setWalkability(tile.mineX, tile.mineY, value);
    }
    _updatedWithWalkableNpcs = walkableNpcs;
}

PathArray MineLoader::getPath(int sx, int sy, int xx, int yy) {
    if (!_astar_tf || sx < 0 || sy < 0 || xx < 0 || yy < 0) return {};
    int target = _astar_tf->getWalkability(xx, yy);
    _astar_tf->setWalkability(xx, yy, 0);                  // what is there may be what one wants
    PathArray path = _astar_tf->findPath(sx, sy, xx, yy);
    _astar_tf->setWalkability(xx, yy, target);
    if (std::abs(sx - xx) + std::abs(sy - yy) <= 1) path.insert(path.begin(), {xx, yy});
    return path;
}

std::vector<int> MineLoader::getUndugTiles() const {
    std::vector<int> found;
    for (const Ref<MineTile>& tile : _tileDefs)
        if (tile->getTileId() > 0 && tile->isBreakable() && !tile->hasActiveTileMiniGame())
            found.insert(found.end(), {tile->mineX, tile->mineY});
    return found;
}

std::vector<int> MineLoader::getTeleports() const {
    Dynamic records = _mineJson["teleports"];
    if (records.isObject() && records.has("teleport")) records = records["teleport"];
    std::vector<Dynamic> sorted = GameHelper::getArrayFromJSON(records).items();
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Dynamic& a, const Dynamic& b) { return a["def_id"].toInt() < b["def_id"].toInt(); });
    std::vector<int> found;
    for (const Dynamic& record : sorted)
        for (const char* key : {"def_id", "target_teleport_id", "column", "row"}) found.push_back(record[key].toInt());
    return found;
}

// Other floors

void MineLoader::getAllFloors() {
    _updatedWithWalkableNpcs = false;
    ITileFinderController* search = finder(_tileFinder);
    if (!search) return;
    if (search->isInitialized() &&
        (search->getLocationID() != getMineId() || !search->isFloorInitialized(getFloorId())))
        search->clear();
    if (search->isInitialized()) return;
    _otherFloorsCounted = 0;
    for (auto& [floor, loader] : std::exchange(_otherFloorsMap, {})) loader->dispose();
    int floors = _core->getLoadersManager()->getLocationLoader()->getFloors(getMineId());
    for (int floor = 1; floor <= floors; ++floor)
        _core->getDataManager()->getFloorData(getMineId(), floor, bind(this, &MineLoader::addAnotherFloorData),
                                              floor == floors);
}

std::map<int, ISearchableFloor*> MineLoader::searchableFloors() const {
    std::map<int, ISearchableFloor*> floors;
    for (auto& [id, loader] : _otherFloorsMap) floors[id] = loader.get();
    return floors;
}

void MineLoader::addAnotherFloorData(const Dynamic& reply) {
    if (reply["error"].toBool()) MurroError::info("non instanced floor");
    else {
        Ref<MineLoader> floor = make<MineLoader>(_core);
        floor->build(getMineId(), reply);
        floor->updateTFPathfinding(false);
        _otherFloorsMap[GameHelper::getIntFromJSON(floor->_floorJson, "floor_id")] = floor;
    }
    int floors = _core->getLoadersManager()->getLocationLoader()->getFloors(getMineId());
    if (++_otherFloorsCounted < floors) return;
    if (ITileFinderController* search = finder(_tileFinder))
        search->init(getMineId(), searchableFloors(), floors, false);
    std::exchange(_tfGetDataCallback, {})();
}

void MineLoader::updateAllLTFPathFindings() {
    updateTFPathfinding(true);
    for (auto& [id, floor] : _otherFloorsMap) floor->updateTFPathfinding(true);
}

// Showing the way

void MineLoader::findTile() {
    if (!_tileFinder) initTileFinderController();
    ITileFinderController* search = finder(_tileFinder);
    Character* hero = _renderer ? _renderer->getCharacter() : nullptr;
    if (!search || !hero) return;
    if (!search->isInitialized()) {
        _tfGetDataCallback = bind(this, &MineLoader::findTile);
        return getAllFloors();
    }
    if (_tileFinderEffect) _tileFinderEffect->dispose();
    _tileFinderPath = search->find(hero->mineX, hero->mineY, this);
    if (_tileFinderPath.empty() && !_updatedWithWalkableNpcs) {            // perhaps somebody stands in the way
        updateAllLTFPathFindings();
        search->clear();
        search->init(getMineId(), searchableFloors(), _otherFloorsCounted, true);
        _tileFinderPath = search->find(hero->mineX, hero->mineY, this);
    }
    if (_tileFinderPath.empty())
        return _renderer->showText(hero->mineX, hero->mineY, LocalizationManager::trans("GUI2986"), 10);
    _renderer->focus(hero->mineX, hero->mineY);            // if he is off the screen
    GNode* effect = GNode::createWithComponent<ParticleLootFlight>("finder")->getNode();
    effect->setPosition(middle(hero->mineX), middle(hero->mineY));
    _renderer->getNode()->addChild(effect);
    _tileFinderEffect = effect;
    animatePathfinderWay();
}

void MineLoader::animatePathfinderWay() {
    auto* effect = dynamic_cast<GNode*>(_tileFinderEffect.get());
    if (!effect) return;
    if (_tileFinderPath.size() < 2) return effect->dispose();
    int x = _tileFinderPath[0], y = _tileFinderPath[1];
    _tileFinderPath.erase(_tileFinderPath.begin(), _tileFinderPath.begin() + 2);
    if (MineTile* last = _tileFinderPath.empty() ? getTileAt(x, y) : nullptr; last && last->isVisible())
        for (const Ref<GTile>& cell : {last->miscRenderer, last->staticAddonRenderer, last->tileRenderer,
                                       last->backgroundAddonRenderer, last->backgroundRenderer}) {
            if (!cell) continue;
            GTween::create(cell, 0.75)
                ->to("red", 3)
                ->to("green", 2.4)
                ->to("blue", 1.3)
                ->next(0.75)
                ->to("red", 1)
                ->to("green", 1)
                ->to("blue", 1);
            break;
        }
    GTween::create(effect, STEP_TIME)
        ->to("x", middle(x))
        ->to("y", middle(y))
        ->onComplete(bind(this, &MineLoader::animatePathfinderWay));
}
