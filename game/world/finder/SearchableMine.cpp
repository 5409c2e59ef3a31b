/*
 * Wraps a loaded floor for the search: it passes on ids and stairs, lists undug tiles and
 * teleports as flat number lists, and answers path queries on a walkability grid of its own.
 * updateTFPathfinding builds that grid from the tiles as they are at that moment, so it has to run
 * before getPath and again after the floor has changed. The floor is held by reference and must
 * outlive this object.
 */
#include "game/world/finder/SearchableMine.h"
#include "base/Text.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/MineLoader.h"
#include <algorithm>
#include <cstdlib>
#include <set>

SearchableMine::SearchableMine(MineLoader& floor) : _floor(floor) {}
SearchableMine::~SearchableMine() = default;

int SearchableMine::getOrderID() const { return _floor.getFloorId(); }
int SearchableMine::getLocationID() const { return _floor.getMineId(); }
const Dynamic& SearchableMine::getMineJson() const { return _floor.getMineJson(); }
const std::vector<int>& SearchableMine::getEntrances() const { return _floor.getEntrances(); }
const std::vector<int>& SearchableMine::getExits() const { return _floor.getExits(); }

void SearchableMine::updateTFPathfinding(bool walkableNpcs) {
    _astar_tf = std::make_unique<AStarLib>(_floor.getMineWidth(), _floor.getMineHeight());
    std::set<std::string> switches, opened; // by scripts of this floor
    for (const Dynamic& beacon : _floor.getPlan().getList("beacons", "beacon"))
        for (const Dynamic& action : FloorPlan::getActions(beacon).items()) {
            std::string layer = action["layer"].toText(), values = action["values"].toText();
            if (layer == "misc")
                for (const std::string& value : split(values, ",")) switches.insert(value);
            // These cells are written row first and parted by semicolons, so the lookup below
            // builds "5,3" for the tile at column 3, row 5.
            if (layer == "status" && contains(values, "2"))
                for (const std::string& cell : split(action["tiles"].toText(), ";")) opened.insert(cell);
        }
    for (const Ref<MineTile>& each : _floor.getTiles()) {
        const MineTile& tile = *each;
        BeaconActivationType kind = tile.beacon ? tile.beacon->beaconActivation : BeaconActivationType::NONE;
        // In this grid 0 is free and any bit blocks. Fog alone is no obstacle here. The later a
        // rule below stands, the more it overrides, so their order matters.
        int value = _floor.getAStar(tile.mineX, tile.mineY) & ~MineTile::WALKABLE_FOG;
        if (tile.canMove() || tile.getActiveMiniGame() || kind == BeaconActivationType::DOOR ||
            kind == BeaconActivationType::PIT)
            value = 0;
        if (kind == BeaconActivationType::DOOR_R) {
            // A door of this kind counts as open if it is active or if some script on the floor
            // can switch it: with miscId 12 and part 1 the name sought is "B_12_1_1".
            std::string opens =
                "B_" + std::to_string(tile.miscId) + "_" + std::to_string(tile.beacon->beaconPart) + "_1";
            value = tile.beacon->beaconActive || switches.contains(opens) ? 0 : MineTile::WALKABLE_TILE;
        }
        if (kind == BeaconActivationType::USE || kind == BeaconActivationType::SENSOR) value = MineTile::WALKABLE_TILE;
        // Only the bit for people is cleared, so a tile that is blocked for another reason stays
        // blocked.
        if (walkableNpcs && tile.npcId > 0) value &= ~MineTile::WALKABLE_NPC;
        if (tile.isHint()) value = MineTile::WALKABLE_TILE;
        if (opened.contains(std::to_string(tile.mineY) + "," + std::to_string(tile.mineX))) value = 0;
        _astar_tf->setWalkability(tile.mineX, tile.mineY, value);
    }
}

PathArray SearchableMine::getPath(int sx, int sy, int xx, int yy) {
    if (!_astar_tf || sx < 0 || sy < 0 || xx < 0 || yy < 0) return {};
    int target = _astar_tf->getWalkability(xx, yy);
    // The old value is put back after the search; otherwise later paths could lead through a tile
    // that is still solid.
    _astar_tf->setWalkability(xx, yy, 0); // what is there may be what one wants
    PathArray path = _astar_tf->findPath(sx, sy, xx, yy);
    _astar_tf->setWalkability(xx, yy, target);
    // For a target at most one step away the result thus holds at least that cell, even if the
    // hero stands on it.
    if (std::abs(sx - xx) + std::abs(sy - yy) <= 1) path.insert(path.begin(), {xx, yy});
    return path;
}

std::vector<int> SearchableMine::getUndugTiles() const {
    std::vector<int> found;
    // Columns and rows alternate in the result, two numbers to a tile.
    for (const Ref<MineTile>& tile : _floor.getTiles())
        if (tile->getTileId() > 0 && tile->isBreakable() && !tile->hasActiveTileMiniGame())
            found.insert(found.end(), {tile->mineX, tile->mineY});
    return found;
}

std::vector<int> SearchableMine::getTeleports() const {
    Dynamic records = getMineJson()["teleports"];
    if (records.isObject() && records.has("teleport")) records = records["teleport"];
    std::vector<Dynamic> sorted = GameHelper::getArrayFromJSON(records).items();
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Dynamic& a, const Dynamic& b) { return a["def_id"].toInt() < b["def_id"].toInt(); });
    std::vector<int> found;
    // Each teleport gives four numbers, and doorsOf reads them in this order: teleport 1 to 2 at
    // column 4, row 7 becomes 1, 2, 4, 7.
    for (const Dynamic& record : sorted)
        for (const char* key : {"def_id", "target_teleport_id", "column", "row"}) found.push_back(record[key].toInt());
    return found;
}
