#include "game/world/finder/TileFinderController.h"
#include "base/Register.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <climits>

static const Register<TileFinderController> registered("TileFinderController");

void TileFinderController::init(int locationId, const std::map<int, ISearchableFloor*>& floors, int totalFloorsCount,
                                bool walkableNpcs) {
    clear();
    _locationId = locationId;
    _floorCount = totalFloorsCount;
    for (auto [id, floor] : floors) {
        floor->updateTFPathfinding(walkableNpcs);
        _floors[floor->getOrderID()] = floor;
        _doors[floor->getOrderID()] = doorsOf(*floor);
    }
}

void TileFinderController::clear() {
    _locationId = 0;
    _floors.clear();
    _doors.clear();
}

std::vector<TileFinderController::Door> TileFinderController::doorsOf(ISearchableFloor& floor) const {
    std::vector<Door> doors;
    auto add = [&](const char* key, const std::vector<int>& present, int type) {
        for (const Dynamic& record : GameHelper::getArrayFromJSON(floor.getMineJson()[key]).items())
            if (int id = record["def_id"].toInt(); std::find(present.begin(), present.end(), id) != present.end())
                doors.push_back({floor.getOrderID(), record["column"].toInt(), record["row"].toInt(), type, id,
                                 record["floor_id"].toInt()});
    };
    add("entrances", floor.getEntrances(), ENTRANCE);
    add("exits", floor.getExits(), EXIT);
    std::vector<int> teleports = floor.getTeleports();
    for (size_t i = 0; i + 3 < teleports.size(); i += 4)
        doors.push_back(
            {floor.getOrderID(), teleports[i + 2], teleports[i + 3], TELEPORT, teleports[i], teleports[i + 1]});
    return doors;
}

int TileFinderController::otherSide(const std::vector<Door>& doors, const Door& door) const {
    int floor = door.type == TELEPORT ? door.floor
                : door.leadsTo        ? door.leadsTo
                                      : door.floor + (door.type == EXIT ? 1 : -1);
    int type = door.type == TELEPORT ? TELEPORT
               : door.type == EXIT   ? ENTRANCE
                                     : EXIT,
        id = door.type == TELEPORT ? door.leadsTo : door.id;
    for (size_t i = 0; i < doors.size(); ++i)
        if (doors[i].floor == floor && doors[i].type == type && doors[i].id == id) return int(i);
    return -1;
}

void TileFinderController::removeReferenceVertex(int floorOrderId, int vertexType, int x, int y) {
    std::erase_if(_doors[floorOrderId],
                  [&](const Door& door) { return door.type == vertexType && door.x == x && door.y == y; });
}

/// From door to door, the nearest first, and from each to the tiles of its floor.
PathArray TileFinderController::find(int heroX, int heroY, ISearchableFloor* currentFloor) {
    std::vector<Door> doors;
    for (const auto& [floor, own] : _doors) doors.insert(doors.end(), own.begin(), own.end());
    std::vector<int> distance(doors.size(), INT_MAX), first(doors.size(), -1);   // the first door on the way there
    std::vector<bool> done(doors.size());
    PathArray best;
    int shortest = INT_MAX, unknown = -1;
    auto look = [&](ISearchableFloor& floor, int x, int y, int so_far, int through) {
        std::vector<int> tiles = floor.getUndugTiles();
        for (size_t i = 0; i + 1 < tiles.size(); i += 2) {
            // even straight it is too far
            if (std::abs(tiles[i] - x) + std::abs(tiles[i + 1] - y) >= shortest - so_far) continue;
            PathArray path = floor.getPath(x, y, tiles[i], tiles[i + 1]);
            int length = so_far + int(path.size()) / 2;
            if (path.empty() || length >= shortest) continue;
            shortest = length;
            best = through < 0
                       ? path
                       : currentFloor->getPath(heroX, heroY, doors[size_t(through)].x, doors[size_t(through)].y);
        }
        for (size_t i = 0; i < doors.size(); ++i) {
            if (doors[i].floor != floor.getOrderID() || done[i]) continue;
            PathArray path = floor.getPath(x, y, doors[i].x, doors[i].y);
            int length = so_far + int(path.size()) / 2;
            bool isHere = x == doors[i].x && y == doors[i].y;
            if ((path.empty() && !isHere) || length >= distance[i]) continue;
            distance[i] = length;
            first[i] = through < 0 ? int(i) : through;
        }
    };
    look(*currentFloor, heroX, heroY, 0, -1);
    while (true) {
        int next = -1;
        for (size_t i = 0; i < doors.size(); ++i)
            if (!done[i] && distance[i] < (next < 0 ? shortest : distance[size_t(next)])) next = int(i);
        if (next < 0) break;
        done[size_t(next)] = true;
        const Door& door = doors[size_t(next)];
        int other = otherSide(doors, door);
        bool goesOn = door.type == EXIT && door.floor < _floorCount;
        if (other < 0 && goesOn && unknown < 0) unknown = first[size_t(next)];
        if (other < 0 || done[size_t(other)]) continue;
        done[size_t(other)] = true;
        const Door& arrival = doors[size_t(other)];
        if (arrival.floor != currentFloor->getOrderID() || door.type == TELEPORT)
            look(*_floors.at(arrival.floor), arrival.x, arrival.y, distance[size_t(next)] + 1, first[size_t(next)]);
    }
    if (best.empty() && unknown >= 0)
        best = currentFloor->getPath(heroX, heroY, doors[size_t(unknown)].x, doors[size_t(unknown)].y);
    return best;
}
