/*
 * Runs a shortest-path search over doors, meaning stairs and teleports, with walking distances
 * between them taken from each floor's own pathfinding. init stores the floors and prepares their
 * grids; find collects the doors, looks round from the hero, then goes through the nearest open
 * door again and again until none can beat the best tile. The result covers the current floor
 * only: it ends at the tile or at the first door to take. Floors are not owned and must stay alive
 * until clear or the next init.
 */
#include "game/world/finder/TileFinderController.h"
#include "base/Lists.h"
#include "game/backend/JsonValues.h"
#include <algorithm>
#include <climits>

constexpr int STEP = 2, HOP = 1; // through a door it is shorter than to the next cell

void TileFinderController::init(int locationId, const std::map<int, ISearchableFloor*>& floors, int totalFloorsCount,
                                bool walkableNpcs) {
    clear();
    _locationId = locationId;
    _floorCount = totalFloorsCount;
    _walkableNpcs = walkableNpcs;
    for (auto [id, floor] : floors) {
        floor->updateTFPathfinding(walkableNpcs);
        _floors[floor->getOrderID()] = floor;
        // Stairs name floors by an id that may differ from the order number used everywhere else
        // here, so this translates one into the other.
        _numbers[id] = floor->getOrderID();
    }
}

void TileFinderController::clear() {
    _locationId = 0;
    _floors.clear();
    _numbers.clear();
}

bool TileFinderController::Door::leadsTo(const Door& other) const {
    // An exit comes out at an entrance and the other way round, while a teleport comes out at a
    // teleport.
    Type wanted = type == TELEPORT ? TELEPORT : type == EXIT ? ENTRANCE : EXIT;
    return other.type == wanted && other.floor == toFloor && other.id == toId;
}

/// Stairs may name the floor and the stairs that they lead to; else these are the next floor's with the same id.
std::vector<TileFinderController::Door> TileFinderController::doorsOf(ISearchableFloor& floor) const {
    std::vector<Door> doors;
    int here = floor.getOrderID();
    auto add = [&](const char* key, const std::vector<int>& present, Type type) {
        for (const Dynamic& record : readList(floor.getMineJson()[key])) {
            int id = record["def_id"].toInt(), named = record["floor_id"].toInt(), toId = record["order_id"].toInt();
            if (!contains(present, id)) continue;
            auto known = _numbers.find(named);
            // Without a named floor, exit 2 on floor 3 leads to entrance 2 on floor 4, and an
            // entrance leads one floor back. A named floor that isn't loaded gives 0; namesFloor
            // records that it was named, so find can still treat it as a place to go.
            int next = here + (type == EXIT ? 1 : -1), toFloor = !named                    ? next
                                                                 : known == _numbers.end() ? 0
                                                                                           : known->second;
            doors.push_back({here, record["column"].toInt(), record["row"].toInt(), type, id, toFloor,
                             named && toId ? toId : id, named != 0});
        }
    };
    add("entrances", floor.getEntrances(), ENTRANCE);
    add("exits", floor.getExits(), EXIT);
    std::vector<int> teleports = floor.getTeleports();
    // Four numbers make a teleport, and an incomplete group at the end is ignored. Teleports stay
    // on their floor.
    for (size_t i = 0; i + 3 < teleports.size(); i += 4)
        doors.push_back(
            {here, teleports[i + 2], teleports[i + 3], TELEPORT, teleports[i], here, teleports[i + 1], false});
    return doors;
}

/// From door to door, the nearest first, and from each to the tiles of its floor.
struct TileFinderController::Search {
    struct Reached {
        Door door;
        int distance = INT_MAX, first = -1; // the first door on the way there
        bool done = false; // the ways from it are known
        bool cameOut = false; // somebody has looked round behind it
    };
    std::vector<Reached> doors;
    int shortest = INT_MAX, through = -1, x = 0, y = 0; // to the nearest tile, and by which door
    bool found = false;

    static int getDistance(ISearchableFloor& floor, int x, int y, int toX, int toY) {
        int straight = std::abs(toX - x) + std::abs(toY - y);
        // Neighbouring cells need no path query. Otherwise each pair of numbers is a step, so a
        // path of 8 numbers costs 4 * 2 = 8.
        if (straight <= 1) return straight * STEP;
        PathArray path = floor.getPath(x, y, toX, toY);
        return path.empty() ? INT_MAX : int(path.size()) / 2 * STEP;
    }

    void look(ISearchableFloor& floor, int fromX, int fromY, int soFar, int first) {
        std::vector<int> tiles = floor.getUndugTiles();
        for (size_t i = 0; i + 1 < tiles.size(); i += 2) {
            int straight = std::abs(tiles[i] - fromX) + std::abs(tiles[i + 1] - fromY);
            // The straight distance is the least a way along rows and columns can cost, so this
            // saves a path query. With 20 as the best and 9 already walked, a tile 6 cells off is
            // skipped, since 12 >= 11. Subtracting also avoids an overflow while the best is still
            // INT_MAX.
            if (straight * STEP >= shortest - soFar) continue; // even that is too far
            int distance = getDistance(floor, fromX, fromY, tiles[i], tiles[i + 1]);
            if (distance >= shortest - soFar) continue;
            shortest = soFar + distance;
            through = first;
            x = tiles[i];
            y = tiles[i + 1];
            found = true;
        }
        for (size_t i = 0; i < doors.size(); ++i) {
            Reached& reached = doors[i];
            if (reached.door.floor != floor.getOrderID() || reached.done) continue;
            int distance = getDistance(floor, fromX, fromY, reached.door.x, reached.door.y);
            // An unreachable door is sorted out first, because adding to INT_MAX would overflow.
            if (distance == INT_MAX || soFar + distance >= reached.distance) continue;
            reached.distance = soFar + distance;
            // Seen from the hero, the door itself is the first one; further on, the first door of
            // the way so far is passed along, as find needs only that one.
            reached.first = first < 0 ? int(i) : first;
        }
    }

    Reached* getNearest() {
        Reached* nearest = nullptr;
        for (Reached& reached : doors)
            if (!reached.done && reached.distance < (nearest ? nearest->distance : shortest)) nearest = &reached;
        return nearest;
    }
};

PathArray TileFinderController::find(int heroX, int heroY, ISearchableFloor* currentFloor) {
    currentFloor->updateTFPathfinding(_walkableNpcs);
    std::map<int, ISearchableFloor*> floors = _floors;
    // This replaces the older copy of the same floor in a local map, leaving the stored one as it
    // was.
    floors[currentFloor->getOrderID()] = currentFloor; // as it is now
    Search search;
    // The list must be complete before the loop below, which holds pointers into it and indexes it
    // by position.
    for (auto [number, floor] : floors)
        for (const Door& door : doorsOf(*floor)) search.doors.push_back({door});
    search.look(*currentFloor, heroX, heroY, 0, -1);
    int unknown = -1; // the way to a floor that he hasn't seen yet
    while (Search::Reached* next = search.getNearest()) {
        // He walked up to this door, so all that can be reached on foot from it was covered by the
        // look that found it; coming out here later would add nothing.
        next->done = next->cameOut = true;
        const Door& door = next->door;
        // With 5 floors, an exit on the last would lead to floor 6 and is no way on. An entrance
        // that names no floor doesn't count either.
        bool goesOn = door.namesFloor || (door.type == EXIT && door.toFloor <= _floorCount);
        if (unknown < 0 && goesOn && !floors.contains(door.toFloor)) unknown = next->first;
        auto other = std::find_if(search.doors.begin(), search.doors.end(),
                                  [&](const Search::Reached& each) { return door.leadsTo(each.door); });
        // Doors are taken nearest first, so the first arrival behind a door is the shortest and
        // one look from there is enough.
        if (other == search.doors.end() || std::exchange(other->cameOut, true)) continue;
        search.look(*floors.at(other->door.floor), other->door.x, other->door.y, next->distance + HOP, next->first);
    }
    if (search.found && search.through < 0) return currentFloor->getPath(heroX, heroY, search.x, search.y);
    // A tile that can be reached goes before an unseen floor, even if the stairs to that floor are
    // closer.
    int first = search.found ? search.through : unknown;
    if (first < 0) return {};
    const Door& door = search.doors[size_t(first)].door;
    // The hero's own cell tells the caller that he has only to use the door he stands on.
    if (door.x == heroX && door.y == heroY) return {heroX, heroY};
    return currentFloor->getPath(heroX, heroY, door.x, door.y);
}
