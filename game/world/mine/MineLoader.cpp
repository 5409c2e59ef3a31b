#include "game/world/mine/MineLoader.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/Engine.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/FloorsManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/finder/TileFinder.h"
#include "game/world/finder/TileFinderManager.h"
#include "game/world/hero/CharacterSpineAnimation.h"
#include "game/world/hero/Npc.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineRenderer.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <climits>

MineLoader::MineLoader(Core* core, MineRenderer* renderer)
    : _core(core), _renderer(renderer), _scripts(make<BeaconScripts>(*this)) {}

void MineLoader::onDispose() {
    for (const Ref<MineTile>& tile : _tileDefs) tile->dispose();
    _tileDefs.clear();
    _scripts->dispose();
    if (_tileFinder) _tileFinder->dispose();
    Object::onDispose();
}

// Loading: the plans, the server's answer, pictures, sounds, skeletons

void MineLoader::load(int mineId, int segmentedRegionId, const Callback<>& callback) {
    cancel();
    _scripts->stop();
    _callback = callback;
    if (mineId != _mineData.mineId) {
        _mineData.mineId = mineId;
        _mineData.floorId = 1;
    }
    _segmented_region_id = segmentedRegionId;
    _core->setLoadingInfo("Loading floor plans...");
    LoadingPopup::setLoadingText("00");
    auto failed =
        bind(this, [mine = "mine: " + std::to_string(mineId), load = _load, this](const std::string& message) {
            std::string name = "FloorsManager.onLoaderFailed " + message;
            if (load == _load) MurroError::error(name, mine);
            else MurroError::warning(name, mine, false); // he has given it up
        });
    _core->getLoadersManager()->getFloorsManager()->loadFloor(mineId, next(&MineLoader::floorLoaded_handler), failed);
}

void MineLoader::changeLevel(int exitId, const std::string& direction) {
    cancel();
    _wanted = ++_asked;
    _core->getDataManager()->changeLevel(exitId, direction, bind(this, &MineLoader::mapLoaded_handler));
}

void MineLoader::cancel() {
    ++_load;
    _wanted = 0;
}

/// Goes on unless another load has begun meanwhile.
Callback<> MineLoader::next(void (MineLoader::*step)()) {
    return bind(this, [this, step, load = _load] {
        if (load == _load) (this->*step)();
    });
}

void MineLoader::floorLoaded_handler() {
    if (!_core) return;
    LoadingPopup::setLoadingText("11");
    _plan = FloorPlan(_core->getLoadersManager()->getFloorsManager()->getFloor(getMineId(), getFloorId(), true));
    _core->setLoadingInfo("Examining floor...");
    _wanted = ++_asked;
    _core->getDataManager()->enterMine(getMineId(), bind(this, &MineLoader::mapLoaded_handler));
}

/// Answers come in the order of the questions.
void MineLoader::mapLoaded_handler(const Dynamic& reply) {
    if (++_answered != _wanted) return;
    _mineJson = reply;
    LoadingPopup::setLoadingText("22");
    std::string place = "mine: " + std::to_string(getMineId());
    if (!readPlan()) {
        _core->IOError_handler();
        return MurroError::warning("MineLoader.floorLoaded_handler()",
                                   "Floor load failed " + place + " floor: " + std::to_string(getFloorId()));
    }
    TimeTracking::setMineChangedLocationLevel(getFloorId());
    tellLocation();
    try {
        parse();
    } catch (const std::exception& error) { // what was built until then stays
        MurroError::error("MineLoader", place + ", " + error.what());
    }
    generateAssets();
    calcBoundries();
    if (!TileFinderManager::isOwned(*_core)) return;
    if (!_tileFinder) _tileFinder = make<TileFinder>(this);
    bool isActive = _core->getGameManagers()->getTileFinderManager()->wasActivatedInLocation(getMineId());
    if (_mineData.action == "enter_mine") _tileFinder->mineEntered(isActive);
    else _tileFinder->floorChanged(isActive);
}

void MineLoader::tellLocation() const {
    MapLocation* location = _core->getMapManager() ? _core->getMapManager()->getLocation(getMineId()) : nullptr;
    if (!location) return;
    location->setFloorResetCount(_mineData.resetCount);
    if (_mineData.action == "enter_mine")
        location->getProgressData()->parseProgressFromEnterMine(_mineJson["floor_progress"], getFloorId());
}

void MineLoader::findTile() {
    if (!_tileFinder) _tileFinder = make<TileFinder>(this);
    _tileFinder->findTile();
}

void MineLoader::assetsLoaded_handler() {
    if (!_core || !_core->getSoundManager()) return;
    _core->setLoadingProgressStep("mine_sounds");
    SoundManager& sounds = *_core->getSoundManager();
    std::vector<SoundAsset*> wanted;
    if (sounds.isSoundEnabled())
        for (const std::string& id : _soundsToLoad)
            if (SoundAsset* sound = sounds.createSoundAsset(id)) wanted.push_back(sound);
    _soundsToLoad.clear();
    if (wanted.empty()) soundsLoaded_handler();
    else sounds.loadAssets(wanted, next(&MineLoader::soundsLoaded_handler));
}

void MineLoader::soundsLoaded_handler() {
    if (!_core || !_core->getInventoryManager()) return;
    // He has changed before anybody sees him, unless the costume takes too long to come.
    constexpr double PATIENCE = 5;
    _isChanging = true;
    Callback<> changed = next(&MineLoader::murroSkinLoaded_handler);
    if (_forced_murro_skin < 1) return changed();
    GTween::delay(PATIENCE, changed);
    _costume = make<CharacterSpineAnimationLoader>(_forced_murro_skin, _core, changed);
}

void MineLoader::murroSkinLoaded_handler() {
    if (!std::exchange(_isChanging, false) || !_core || !_core->getInventoryManager()) return;
    if (_core->getInventoryManager()->getPassiveEffects().empty() || !_core->getSpineManager()) return finishLoading();
    SpineManager& spines = *_core->getSpineManager();
    SPINELoader* effect = spines.batchAddSpine("Bonus_effect", "gui/passive_effect/Bonus_effect");
    if (effect->isLoaded()) return finishLoading();
    effect->onEnded().add(next(&MineLoader::finishLoading), true);
    spines.batchLoad();
}

/// Each further floor of the location ends here too.
void MineLoader::finishLoading() { _callback(); }

// The floor

MineTile* MineLoader::getTileAt(int x, int y) const {
    size_t index = size_t(x + y * getMineWidth());
    return x < 0 || y < 0 || x >= getMineWidth() || y >= getMineHeight() || index >= _tileDefs.size()
               ? nullptr
               : _tileDefs[index].get();
}

MineTile* MineLoader::getDraggableTile(int draggableId) const {
    auto found = std::find_if(_tileDefs.begin(), _tileDefs.end(),
                              [&](const Ref<MineTile>& tile) { return tile->draggableId == draggableId; });
    return found == _tileDefs.end() ? nullptr : found->get();
}

MineTile* MineLoader::getTeleportTile(int teleportId) const {
    auto found = _teleports.find(teleportId);
    return found == _teleports.end() ? nullptr : found->second;
}

std::vector<Npc*> MineLoader::getNpc(int npcId) const {
    std::vector<Npc*> found;
    for (const Ref<MineTile>& tile : _tileDefs)
        if (tile->npcId == npcId && tile->npc) found.push_back(tile->npc);
    return found;
}

GRectangle MineLoader::calcBoundries() {
    int left = INT_MAX, top = INT_MAX, right = INT_MIN, bottom = INT_MIN;
    for (const Ref<MineTile>& tile : _tileDefs) {
        if (!tile->isVisible()) continue;
        left = std::min(left, tile->mineX), right = std::max(right, tile->mineX);
        top = std::min(top, tile->mineY), bottom = std::max(bottom, tile->mineY);
    }
    if (left > right) {
        left = top = 0;
        right = getMineWidth() - 1;
        bottom = getMineHeight() - 1;
    }
    _floorWidth = right - left;
    _floorHeight = bottom - top;
    // The bounds are never smaller than what the screen shows.
    auto widen = [](int& start, int& size, int shown) {
        if (size >= shown) return;
        start -= (shown - size) / 2;
        size = shown;
    };
    const GPoint visible = getVisibleTiles();
    widen(left, _floorWidth, int(visible.x));
    widen(top, _floorHeight, int(visible.y));
    constexpr double SIZE = MineTile::SIZE;
    return {left * SIZE, top * SIZE, _floorWidth * SIZE, _floorHeight * SIZE};
}

GPoint MineLoader::getVisibleTiles() const {
    const IMurroCameraController* camera = _core ? _core->getMineCamera() : nullptr;
    if (!camera || camera->getZoom() <= 0) return {};
    const GRectangle& stage = Engine::instance().getStageViewRect();
    double tile = camera->getZoom() * MineTile::SIZE;
    return {double(truncToInt(stage.width / tile)), double(truncToInt(stage.height / tile))};
}

int MineLoader::getForcedMurroSkin() const {
    return isTowerFloor() ? MineGuest::ask(&MineGuest::getTowerCharacter) : _forced_murro_skin;
}

static LocationsLoaderCSV* locations(const Core* core) {
    return core && core->getLoadersManager() ? core->getLoadersManager()->getLocationLoader() : nullptr;
}

bool MineLoader::isRotable(int mineId) const { return locations(_core) && locations(_core)->getChance(mineId) > 0; }
bool MineLoader::isTowerFloor() const { return locations(_core) && locations(_core)->getTowerId(getMineId()) != 0; }
int MineLoader::getTowerFloor() const { return locations(_core) ? locations(_core)->getTowerFloor(getMineId()) : 0; }
int MineLoader::getEventId() const { return locations(_core) ? locations(_core)->getEventId(getMineId()) : 0; }

void MineLoader::removeStairs(const MineTile& tile) {
    if (tile.miscType == MiscType::ENTRANCE) std::erase(_entrances, tile.miscId);
    if (tile.miscType == MiscType::EXIT) std::erase(_exits, tile.miscId);
}

// Progress

ILocationProgressData* MineLoader::getMapLocationProgress() const {
    MapManager* map = _core ? _core->getMapManager() : nullptr;
    return map ? map->getLocation(getMineId())->getProgressData() : nullptr;
}

int MineLoader::getProgress() const {
    ILocationProgressData* progress = getMapLocationProgress();
    return progress ? progress->getDiggedTiles() : 0;
}

int MineLoader::getProgressMax() const {
    ILocationProgressData* progress = getMapLocationProgress();
    return progress ? progress->getTotalTiles() : 0;
}

void MineLoader::incProgress(int value) {
    if (ILocationProgressData* progress = getMapLocationProgress()) progress->addProgress(getFloorId(), value);
}

bool MineLoader::isMissingLastTileAtLastFloor() const {
    ILocationProgressData* progress = getMapLocationProgress();
    return progress && progress->isMissingLastTileAtLastFloor(getFloorId());
}

// Walking

int MineLoader::getAStar(int x, int y) const { return _astar ? std::max(0, _astar->getWalkability(x, y)) : 0; }

void MineLoader::setAStar(int x, int y, int value) {
    if (_astar) _astar->setWalkability(x, y, value);
}

bool MineLoader::isWalkable(int x, int y) const { return _astar && _astar->getWalkability(x, y) == 0; }

void MineLoader::updateWalkability() {
    for (const Ref<MineTile>& tile : _tileDefs) tile->updateWalkability();
}

std::optional<PathArray> MineLoader::findPath(int x, int y, const MineTile& tile, bool near) const {
    if (!_astar) return {};
    auto search = [&](int toX, int toY) -> std::optional<PathArray> {
        PathArray path = _astar->findPath(x, y, toX, toY);
        if (path.empty()) return {};
        return path;
    };
    if (!near) return search(tile.mineX, tile.mineY);
    if (std::abs(x - tile.mineX) + std::abs(y - tile.mineY) == 1) return PathArray();
    std::optional<PathArray> best;
    for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, -1}, {0, 1}})
        if (std::optional<PathArray> path = search(tile.mineX + dx, tile.mineY + dy);
            path && (!best || path->size() < best->size()))
            best = path;
    return best;
}

void MineLoader::checkMurrosStartingPositionBeacon() {
    MineTile* tile = getTileAt(_mineData.curColumn, _mineData.curRow);
    BeaconPart* part = tile && tile->isBeaconPart() ? tile->beacon.get() : nullptr;
    bool isPlate = part && part->beaconActivation == BeaconActivationType::PUSH;
    if (isPlate && !part->beaconReqDrag && !part->beaconReqMat) part->beaconPartActivatedBy = 0;
}

// People

void MineLoader::spawnNpc(int npcId, int column, int row) {
    MineTile* tile = getTileAt(column, row);
    if (!tile) return;
    tile->npcId = npcId;
    createNpcLoot(npcId, column, row);
    tile->updateRenderers(true);
    setNPCStandingFlag(*tile);
    tile->updateWalkability();
}

void MineLoader::removeNpc(const Dynamic& data) {
    if (data["type"].toText() != MapLocationType::MINE_STR || getMineId() < 1 ||
        data["mineId"].toInt() != getMineId() || data["floorId"].toInt() != getFloorId())
        return;
    if (MineTile* tile = getTileAt(data["column"].toInt(), data["row"].toInt())) tile->removeNpc(false);
}

void MineLoader::setNPCStandingFlag(MineTile& tile) {
    NpcLoaderCSV* people = _core && _core->getLoadersManager() ? _core->getLoadersManager()->getNpcLoader() : nullptr;
    int columns = people ? people->getColumns(tile.npcId) : 1, rows = people ? people->getRows(tile.npcId) : 1;
    tile.npcStanding = true;
    for (int i = 0; i < columns; ++i)
        for (int j = 0; j < rows; ++j)
            if (MineTile* covered = getTileAt(tile.mineX + i, tile.mineY - j)) covered->npcStanding = true;
}

// Music

std::vector<std::string> MineLoader::getFloorMusic() const {
    if (!_floorMusic.empty() || !locations(_core) || !_core->getLoadersManager()->getRegionsLoader())
        return _floorMusic;
    return _core->getLoadersManager()->getRegionsLoader()->getMusic(locations(_core)->getRegionId(getMineId()));
}

void MineLoader::adhocMusicLoad() {
    SoundManager* sounds = _core ? _core->getSoundManager() : nullptr;
    if (!sounds) return;
    std::vector<SoundAsset*> wanted;
    if (sounds->isSoundEnabled())
        for (const std::string& id : getFloorMusic())
            if (SoundAsset* music = sounds->createMusicAsset(id)) wanted.push_back(music);
    sounds->loadAssets(wanted, bind(this, [this] {
                           if (_core && _core->getSoundManager())
                               _core->getSoundManager()->setFloorMusic(getFloorMusic());
                       }));
}
