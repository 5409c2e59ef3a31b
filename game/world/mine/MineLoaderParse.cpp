// From the plan and the server's answer to tiles.
#include "base/Lists.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/loaders/FloorsManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/BackgroundsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/records/MiniGameStruct.h"
#include "game/managers/GameManagers.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/MineLoader.h"
#include <algorithm>
#include <stdexcept>

namespace {

int number(const Dynamic& record, const char* key) { return GameHelper::getIntFromJSON(record, key); }
std::string text(const Dynamic& record, const char* key) { return GameHelper::getStringFromJSON(record, key); }

} // namespace

// Copies the reply into plain fields, overwriting what an earlier floor left there. mineId isn't
// part of this: build() sets it from its own argument beforehand.
void MineData::parseJson(const Dynamic& reply) {
    mineWidth = number(reply, "columns");
    mineHeight = number(reply, "rows");
    floorId = number(reply, "level_id");
    key = number(reply, "key");
    tiles = text(reply, "tiles");
    action = text(reply, "action");
    curRow = number(reply, "cur_row");
    curColumn = number(reply, "cur_column");
    resetCount = number(reply, "reset_count");
}

// Gives false when no plan can be used or when a parsing step throws; the exception ends here as a
// warning and doesn't reach the caller. Nothing is rolled back then, so after a false the loader
// may hold a half-filled floor. Walkability is worked out last, once the tiles and what stands on
// them are in place.
bool MineLoader::build(int mineId, const Dynamic& reply) {
    _mineData.mineId = mineId;
    _mineJson = reply;
    try {
        if (!readPlan()) return false;
        parse();
    } catch (const std::exception& error) {
        MurroError::warning("MineLoader.build", "mine: " + std::to_string(mineId) + ", " + error.what());
        return false;
    }
    updateWalkability();
    return true;
}

/// An answer may tell of a floor without a plan of its own: then the last one's holds.
bool MineLoader::readPlan() {
    _mineData.parseJson(_mineJson);
    FloorsManager* floors = _core ? _core->getLoadersManager()->getFloorsManager() : nullptr;
    FloorPlan plan(floors ? floors->getFloor(getMineId(), getFloorId()) : Dynamic());
    if (plan.exists()) _plan = plan;
    // False here means that neither this answer nor an earlier one brought a plan, and build()
    // stops before it touches the tiles.
    return _plan.exists();
}

void MineLoader::parse() {
    const Dynamic plan = _plan.getJson();
    // Names the stage being worked on, so that the catch below can say where a floor broke. It has
    // to be moved on before each new stage, or an error is reported under the previous one. The
    // sounds and the skin count as "tiles", the music as "loot".
    const char* step = "tiles";
    try {
        _soundsToLoad.clear();
        // A plan without this key leaves the former mask in force, while the skin in the next line
        // is read anew for each floor.
        if (plan.has("params_mask")) _params_mask = number(plan, "params_mask");
        _forced_murro_skin = number(plan, "murro_skin");
        addSound(text(plan, "mobile_sound_asset"));
        // The order matters from here on. parseTiles() makes the tiles that the later stages look
        // up, parseDraggables() reads the beacon parts made by parseBeacons(), and
        // addMinigamesToTiles() needs the subtype that parseTiles() has set.
        parseTiles();
        step = "places";
        parsePlaces();
        step = "beacons";
        parseBeacons();
        step = "things";
        parseDraggables();
        step = "mini-games";
        addMinigamesToTiles();
        _astar = std::make_unique<AStarLib>(getMineWidth(), getMineHeight());
        step = "loot";
        addLootToTile();
        _floorMusic.clear();
        for (const std::string& music : split(text(plan, "music_asset"), ","))
            if (!music.empty()) addUnique(_floorMusic, music);
    } catch (const std::exception& error) {
        throw std::runtime_error("floor " + std::to_string(getFloorId()) + ", " + step + ": " + error.what());
    }
}

void MineLoader::addSound(const std::string& id) {
    if (!id.empty()) addUnique(_soundsToLoad, id);
}

// Takes the part before the first comma: "dig1,dig2" gives "dig1". Without a comma, find() returns
// npos and the whole text is taken. An empty result is returned as it is, but addSound() doesn't
// queue it.
std::string MineLoader::addFirstSound(const std::string& list) {
    std::string first = list.substr(0, list.find(','));
    addSound(first);
    return first;
}

void MineLoader::leaveOut(const std::string& what) const {
    MurroError::warning("MineLoader.parse", "mine " + std::to_string(getMineId()) + ", floor " +
                                                std::to_string(getFloorId()) + ": unknown " + what);
}

/// Cells in data are written "row,column;row,column".
std::vector<MineTile*> MineLoader::cells(const std::string& list) const {
    std::vector<MineTile*> found;
    for (const std::string& cell : split(list, ";")) {
        size_t comma = cell.find(',');
        // Pieces without a comma, such as an empty one, are passed over without a warning.
        if (comma == std::string::npos) continue;
        // The row is written first but getTileAt() takes the column first, so "3,7" asks for
        // column 7, row 3. A part that isn't a number becomes -1 rather than 0, which would point
        // at a real row or column.
        MineTile* tile = getTileAt(ReflectUtil::stringToIntDef(cell.substr(comma + 1), -1),
                                   ReflectUtil::stringToIntDef(cell.substr(0, comma), -1));
        if (tile) found.push_back(tile);
        else leaveOut("cell " + cell);
    }
    return found;
}

// Reads one list of the server's answer, not of the plan, and pairs each record with its tile.
// Records whose cell can't be found are logged and dropped, so callers needn't test the tile for
// null. The pointers don't own the tiles: they belong to _tileDefs and mustn't be kept past the
// next parseTiles().
std::vector<std::pair<Dynamic, MineTile*>> MineLoader::getPlaced(const char* list) const {
    std::vector<std::pair<Dynamic, MineTile*>> placed;
    for (const Dynamic& record : GameHelper::getArrayFromJSON(_mineJson[list]).items())
        if (MineTile* tile = getTileAt(number(record, "column"), number(record, "row")))
            placed.emplace_back(record, tile);
        else leaveOut("cell of " + record.toJson());
    return placed;
}

void MineLoader::parseTiles() {
    // The list is emptied before the first tile is disposed, so nothing that runs during dispose()
    // can find an old tile through _tileDefs.
    for (const Ref<MineTile>& tile : std::exchange(_tileDefs, {})) tile->dispose();
    LoadersManager& tables = *_core->getLoadersManager();
    TilesLoaderCSV& kinds = *tables.getTilesLoader();
    BackgroundsLoaderCSV* backgrounds = tables.getBackgroundsLoader();
    std::vector<std::string> mapTiles = split(_mineData.tiles, ";");
    // Negative sizes are raised to 0 before the cast, which would otherwise turn them into huge
    // numbers. A floor of 5 by 4 needs 20 cells: fewer throw, while surplus ones are ignored. If
    // either side is 0 the loop below doesn't run, so its division by the width can't fail.
    size_t count = size_t(std::max(0, getMineWidth())) * size_t(std::max(0, getMineHeight()));
    if (mapTiles.size() < count)
        throw std::runtime_error(std::to_string(mapTiles.size()) + " cells for " + std::to_string(count));
    int background = number(_plan.getJson(), "bg_id");
    std::string backgroundSound = background && backgrounds ? backgrounds->getMobileSoundAsset(background) : "";
    addSound(backgroundSound);

    _tileDefs.reserve(count);
    for (size_t i = 0; i < count; ++i) {
        // Cells are stored row by row. With a width of 10, index 23 becomes column 3, row 2;
        // addMinigamesToTiles() relies on the same layout.
        Ref<MineTile> tile = make<MineTile>(this, int(i) % getMineWidth(), int(i) / getMineWidth());
        _tileDefs.push_back(tile);
        tile->backgroundId = background;
        tile->sound_background = backgroundSound;
        std::vector<std::string> fields = split(mapTiles[i], ",");
        // A cell that doesn't have exactly five fields still gets its tile and background, so
        // indexes stay in step, but nothing more is set on it.
        if (fields.size() != 5) continue;
        auto field = [&](int index) { return ReflectUtil::stringToIntDef(fields[size_t(index)], 0); };
        int kind = field(0);
        bool isUnknown = kind > 0 && !kinds.exists(kind);
        // The exchange puts the old number in the warning and sets kind to 0 in one go. The tile
        // then counts as dug whatever status was sent, so a kind missing from the table doesn't
        // stop the floor from loading.
        if (isUnknown) leaveOut("tile " + std::to_string(std::exchange(kind, 0)));
        tile->setTileID(kind, field(3), _segmented_region_id);
        tile->tileStatus = isUnknown ? int(MineTile::DUG) : field(1);
        tile->setVisible(field(4) == 1);
        if (tile->getTileId() < 1) continue;
        if (tile->tileSubtype >= 1)
            tile->sound_dig = addFirstSound(kinds.subtypes().getMobileSoundAsset(tile->tileSubtype));
        renewDigLoot(*tile);
    }

    // Areas are laid over the background of the whole floor, and where two overlap the later one
    // wins. An area without a sound changes the id but leaves the tile the sound it had.
    for (const Dynamic& area : _plan.getList("backgrounds", "background")) {
        int id = number(area, "id");
        std::string sound = backgrounds ? addFirstSound(backgrounds->getMobileSoundAsset(id)) : "";
        for (MineTile* tile : cells(text(area, "tiles"))) {
            tile->backgroundId = id;
            if (!sound.empty()) tile->sound_background = sound;
        }
    }
    for (const Dynamic& addon : _plan.getList("addons", "addon")) {
        int id = number(addon, "id");
        if (!tables.getAddonsLoader()->exists(id)) {
            leaveOut("addon " + std::to_string(id));
            continue;
        }
        // The type picks one of three slots, so a tile can carry one addon of each layer at once.
        // A second one in the same layer replaces the first, and other types are ignored.
        std::string layer = tables.getAddonsLoader()->getType(id);
        for (MineTile* tile : cells(text(addon, "tiles")))
            if (layer == "background") tile->backgroundAddonId = id;
            else if (layer == "static") tile->staticAddonId = id;
            else if (layer == "foreground") tile->foregroundAddonId = id;
    }
}

void MineLoader::parsePlaces() {
    const Dynamic& plan = _plan.getJson();
    NpcLoaderCSV* people = _core->getLoadersManager()->getNpcLoader();
    for (const auto& [npc, tile] : getPlaced("npcs")) {
        int id = number(npc, "def_id");
        // Without a table of people the ids can't be checked and are taken as they come.
        if (people && !people->exists(id)) {
            leaveOut("person " + std::to_string(id));
            continue;
        }
        tile->npcId = id;
        setNPCStandingFlag(*tile);
        createNpcLoot(id, tile->mineX, tile->mineY);
        if (people)
            for (const std::string& sound : split(people->getMobileSoundAsset(id), ",")) addSound(sound);
    }
    // Marks share miscId and miscType, so a tile holds one at a time and the last written wins:
    // hints, then entrances, then exits, and later beacons. When ids is given, it's rebuilt and
    // left in ascending order.
    auto mark = [&](const char* key, MiscType type, std::vector<int>* ids) {
        if (ids) ids->clear();
        for (const auto& [place, tile] : getPlaced(key)) {
            tile->miscId = number(place, "def_id");
            tile->miscType = type;
            if (ids) ids->push_back(tile->miscId);
        }
        if (ids) std::sort(ids->begin(), ids->end());
    };
    mark("hints", MiscType::HINT, nullptr);
    // Cleared here as well, because mark() may be skipped and the entrances of the last floor
    // would remain. They are marked when the plan states hide_entrance as 0; a plan without the
    // key hides them.
    _entrances.clear();
    if (plan.has("hide_entrance") && number(plan, "hide_entrance") == 0)
        mark("entrances", MiscType::ENTRANCE, &_entrances);
    mark("exits", MiscType::EXIT, &_exits);
    _teleports.clear();
    for (const auto& [teleport, tile] : getPlaced("teleports")) {
        tile->teleportId = number(teleport, "def_id");
        tile->teleportTarget = number(teleport, "target_teleport_id");
        // The map leads from a teleport's id to its tile, so a target id can be looked up. If an
        // id comes twice, the later tile takes the entry.
        _teleports[tile->teleportId] = tile;
    }
}

void MineLoader::parseBeacons() {
    // The scripts still hold tiles of the former floor, so their parts are dropped before new ones
    // are added.
    _scripts->forgetBeacons();
    for (const auto& [beacon, place] : getPlaced("beacons")) {
        place->miscId = number(beacon, "def_id");
        place->miscType = MiscType::BEACON;
        int partId = number(beacon, "part");
        // The answer gives the part's place and state, the plan its fixed description. A part
        // without a description is still built and registered, but has no sound.
        Dynamic plan = _plan.getBeaconPart(place->miscId, partId);
        place->beacon = make<BeaconPart>(*place, partId, number(beacon, "state") == 1, plan);
        _scripts->addPart(place->miscId, place);
        if (plan.isObject()) place->beacon->sound_beacon = addFirstSound(text(plan, "mobile_sound_asset"));
    }
}

void MineLoader::parseDraggables() {
    DraggablesLoaderCSV& things = *_core->getLoadersManager()->getDraggablesLoader();
    for (const auto& [thing, place] : getPlaced("drags")) {
        MineTile& tile = *place;
        if (!things.exists(number(thing, "def_id"))) {
            leaveOut("thing " + thing.toJson());
            continue;
        }
        tile.draggableId = number(thing, "def_id");
        tile.draggableSegmentedId = things.getSegmentedId(tile.draggableId, _segmented_region_id);
        tile.draggableStatus = Heading(number(thing, "state"));
        tile.lightColor = things.getColorLight(tile.draggableId);
        tile.sound_draggable = addFirstSound(things.getMobileSoundAsset(tile.draggableId));
        // One that already lies on a plate or in a pit holds it down.
        BeaconPart* part = _core->getUseNewDrags() && tile.isBeaconPart() ? tile.beacon.get() : nullptr;
        if (!part || (part->beaconActivation != BeaconActivationType::PUSH &&
                      part->beaconActivation != BeaconActivationType::PIT))
            continue;
        // A required thing of 0 accepts any. Otherwise both the id and the orientation must match:
        // if 12 is required, a 12 facing the wrong way doesn't fit. A part that also asks for a
        // material is held down just when the server already reports it active.
        bool fits = part->beaconReqDrag == 0 ||
                    (part->beaconReqDrag == tile.draggableId && part->isBeaconReqDragOrientationMatched());
        if (fits && (part->beaconReqMat == 0 || part->beaconActive)) part->beaconPartActivatedBy = tile.draggableId;
    }
}

/// Those that the player hasn't solved yet.
void MineLoader::addMinigamesToTiles() {
    std::vector<int> completed;
    for (const Dynamic& solved : GameHelper::getArrayFromJSON(_mineJson["minigames"]).items())
        if (int id = number(solved, "minigame_def")) completed.push_back(id);
    for (const Ref<MiniGameStruct>& minigame :
         MineGuest::ask(&MineGuest::getMinigamesOfFloor, getMineId(), getFloorId(), completed)) {
        // Same row-by-row layout as in parseTiles(): column 4, row 2 at a width of 10 is index 24.
        // An index outside the list is logged and the mini-game is left out.
        int index = minigame->getX() + minigame->getY() * getMineWidth();
        if (index < 0 || index >= int(_tileDefs.size())) {
            MurroError::warning("MineLoader.addMinigamesToTiles",
                                "minigame out of bounds index " + std::to_string(index) +
                                    ", tiles length: " + std::to_string(_tileDefs.size()));
            continue;
        }
        MineTile& tile = *_tileDefs[size_t(index)];
        tile.addMinigame(minigame);
        if (minigame->isNpcTrigger()) setNPCStandingFlag(tile);
        // Replaces the dig sound set in parseTiles() with the first one of the tile's subtype.
        if (minigame->isTileTrigger())
            tile.sound_dig = addFirstSound(
                _core->getLoadersManager()->getTilesLoader()->subtypes().getMobileSoundAsset(tile.tileSubtype));
    }
}
