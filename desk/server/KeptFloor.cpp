#include "desk/server/KeptFloor.h"
#include "base/Text.h"
#include <algorithm>
#include <map>
#include <set>

static constexpr int FREE = 0, ROCK = 12; // kinds of ground
static constexpr int DUG = 2; // a status

static int number(const std::string& text) { return Dynamic(text).toInt(); }
static std::string nameOf(const Dynamic& part) { return part["def_id"].toText() + "." + part["part"].toText(); }

/// Somebody with that number is among them.
static bool hasOne(const Dynamic& people, int id) {
    return std::ranges::any_of(people.items(), [&](const Dynamic& each) { return each["def_id"].toInt() == id; });
}

/// He is among them, and in that place.
static bool has(const Dynamic& people, const Dynamic& wanted) {
    return std::ranges::any_of(people.items(), [&](const Dynamic& each) { return each.toJson() == wanted.toJson(); });
}

// Tiles

std::vector<KeptFloor::Tile> KeptFloor::Tile::readAll(const Dynamic& floor) {
    std::vector<Tile> tiles;
    for (const std::string& text : split(floor["tiles"].toText(), ";")) {
        std::vector<std::string> fields = split(text, ",");
        fields.resize(5);
        tiles.push_back({number(fields[0]), number(fields[1]), number(fields[3]), fields[4] != "0"});
    }
    return tiles;
}

std::string KeptFloor::Tile::toText() const {
    return std::to_string(kind) + "," + std::to_string(status) + ",0," + std::to_string(look) + "," +
           (isVisible ? "1" : "0");
}

bool KeptFloor::Tile::isSoil() const { return kind != FREE && kind != ROCK; }
bool KeptFloor::Tile::isFree() const { return kind == FREE || (kind != ROCK && status == DUG); }

// What is kept

KeptFloor::KeptFloor(const Dynamic& record, const Dynamic& plan)
    : _record(record), _plan(plan), _map(plan["start"]), _columns(_map["columns"].toInt()),
      _machines(FloorMachine::findAll(plan)) {
    if (_record.has("tiles")) readWhole();
    for (const char* part : {"changes", "machines"})
        if (!_record.has(part)) _record.set(part, Dynamic::object());
    lay();
    for (const FloorMachine& machine : _machines)
        if (machine.hasThings && isKept(machine) && !fits(_record["machines"][machine.sign]["things"])) {
            _record["machines"].remove(machine.sign); // there is rock now where he had pushed something
            lay();
        }
    std::string sign = md5Hex(_plan["beacons"].toJson() + _map.toJson()).substr(0, 8);
    bool isDrawnAnew = _record.has("cur_row") && _record["map"].toText() != sign;
    _record.set("map", sign);
    if (!isDrawnAnew) return;
    _record.set("may_lack_keys", true); // until the next login
    findStairs();
}

/// Floors were once kept whole. Ground that was rock then is new to him, with whoever stands there; all else that the
/// map has and he hasn't, he has taken.
void KeptFloor::readWhole() {
    const std::vector<Tile> then = Tile::readAll(_record);
    const Dynamic old = _record.copy();
    int columns = std::max(1, old["columns"].toInt());
    for (const std::string& key : old.keys())
        if (key != "cur_row" && key != "cur_column" && key != "minigames") _record.remove(key);
    auto find = [&](int row, int column) -> const Tile* {
        size_t index = size_t(row * columns + column);
        return column >= columns || index >= then.size() || then[index].kind == ROCK ? nullptr : &then[index];
    };
    _tiles = Tile::readAll(_map);
    for (int i = 0; i < int(_tiles.size()); ++i) {
        const Tile* tile = find(i / _columns, i % _columns);
        if (!tile) continue;
        bool isTurned = tile->kind != _tiles[size_t(i)].kind && std::ranges::any_of(_machines, [&](const auto& each) {
                            return each.ground.contains(cellOf(i));
                        });
        if (isTurned) change(i, "g" + std::to_string(tile->kind) + "," + std::to_string(tile->look));
        if (tile->kind != FREE && tile->status == DUG) change(i, "d");
        if (tile->isVisible && !_tiles[size_t(i)].isVisible) change(i, "s");
    }
    Dynamic known = Dynamic::array(), there = Dynamic::array(), machines = Dynamic::object();
    for (const Dynamic& person : _map["npcs"].items()) {
        if (!find(person["row"].toInt(), person["column"].toInt())) continue;
        known.push(person);
        if (hasOne(old["npcs"], person["def_id"].toInt())) there.push(person);
    }
    for (const Dynamic& person : old["npcs"].items())
        if (!hasOne(_map["npcs"], person["def_id"].toInt())) there.push(person);
    _record.set("npcs", Dynamic::object({{"then", known}, {"now", there}})).set("machines", machines);
    for (const FloorMachine& machine : _machines) { // it is the same if all of its switches stand where they stood
        Dynamic states = Dynamic::object();
        int parts = 0;
        for (const Dynamic& part : _map["beacons"].items()) {
            if (!machine.switches.contains(part["def_id"].toInt())) continue;
            ++parts;
            for (const Dynamic& left : old["beacons"].items())
                if (nameOf(left) == nameOf(part) && left["row"] == part["row"] && left["column"] == part["column"])
                    states.set(nameOf(part), left["state"]);
        }
        if (states.size() == parts) remember(machine, states, old["drags"]);
    }
}

void KeptFloor::remember(const FloorMachine& machine, const Dynamic& states, const Dynamic& things) const {
    Dynamic kept = Dynamic::object({{"states", states}});
    if (machine.hasThings) kept.set("things", things);
    _record["machines"].set(machine.sign, kept);
}

/// The last word on a cell comes last. "d": he has dug it. "s": he has seen it. "g14,27": a switch has made it this
/// ground, with this look.
void KeptFloor::change(int index, const std::string& what) {
    if (!_record.has("changes")) _record.set("changes", Dynamic::object());
    std::string cell = cellOf(index), former = _record["changes"][cell].toText();
    _record["changes"].set(cell, former.empty() ? what : former + " " + what);
}

// On today's map

void KeptFloor::lay() {
    _tiles = Tile::readAll(_map);
    for (const std::string& cell : _record["changes"].keys()) {
        std::vector<std::string> place = split(cell, ",");
        int row = number(place[0]), column = number(place[1]);
        if (!isOnMap(row, column)) continue;
        for (const std::string& what : split(_record["changes"][cell].toText(), " "))
            apply(row * _columns + column, what);
    }
    for (const FloorMachine& machine : _machines)
        if (isKept(machine)) showRooms(machine);
}

void KeptFloor::apply(int index, const std::string& change) {
    Tile& tile = _tiles[size_t(index)];
    if (change == "s") tile.isVisible = true;
    else if (change == "d") {
        const FloorMachine* opened = findCrack(index);
        if (tile.isSoil() && (!opened || isKept(*opened))) tile.status = DUG;
    } else if (std::ranges::any_of(_machines, [&](const FloorMachine& each) {
                   return isKept(each) && each.ground.contains(cellOf(index));
               })) {
        std::vector<std::string> fields = split(change.substr(1), ",");
        fields.resize(2);
        tile.kind = number(fields[0]);
        tile.look = number(fields[1]);
        tile.status = tile.kind == FREE ? DUG : 0;
    }
}

/// What a switch has opened is open, also where there is more of it by now.
void KeptFloor::showRooms(const FloorMachine& machine) {
    Dynamic states = _record["machines"][machine.sign]["states"];
    std::map<int, bool> used;
    for (const Dynamic& part : _map["beacons"].items()) {
        int id = part["def_id"].toInt();
        if (!machine.switches.contains(id)) continue;
        bool isDug = findCrack(indexOf(part)) && _tiles[size_t(indexOf(part))].isFree(),
             isSwitched = states.has(nameOf(part)) && states[nameOf(part)] != part["state"];
        used[id] = used.try_emplace(id, true).first->second && (isDug || isSwitched);
    }
    for (const Dynamic& beacon : _plan["beacons"]["beacon"].items())
        for (const Dynamic& action : beacon["actions"]["action"].items())
            if (used[beacon["beacon_id"].toInt()] && action["layer"].toText() == "vision")
                for (const std::string& cell : split(action["tiles"].toText(), ";"))
                    if (size_t comma = cell.find(','); comma != std::string::npos)
                        _tiles[size_t(number(cell.substr(0, comma)) * _columns + number(cell.substr(comma + 1)))]
                            .isVisible = true;
}

bool KeptFloor::fits(const Dynamic& things) const {
    return std::ranges::all_of(things.items(), [&](const Dynamic& thing) {
        return isOnMap(thing["row"].toInt(), thing["column"].toInt()) && _tiles[size_t(indexOf(thing))].isFree();
    });
}

/// Who stood on another map begins at its stairs; the rooms of all stairs that he knows are seen as a whole.
void KeptFloor::findStairs() {
    std::vector<Dynamic> stairs = _map["entrances"].items();
    for (const Dynamic& exit : _map["exits"].items()) stairs.push_back(exit);
    for (const Dynamic& each : stairs)
        if (_tiles[size_t(indexOf(each))].isVisible) uncoverRoom(each["row"].toInt(), each["column"].toInt());
    int row = _map["cur_row"].toInt(), column = _map["cur_column"].toInt();
    if (!stairs.empty() && !_tiles[size_t(row * _columns + column)].isFree()) {
        row = stairs[0]["row"].toInt();
        column = stairs[0]["column"].toInt();
    }
    stand(row, column);
    uncoverRoom(row, column);
}

const FloorMachine* KeptFloor::findCrack(int index) const {
    for (const Dynamic& part : _map["beacons"].items())
        if (indexOf(part) == index)
            for (const Dynamic& beacon : _plan["beacons"]["beacon"].items())
                if (beacon["beacon_id"] == part["def_id"] &&
                    beacon["parts"]["part"].items()[0]["activation"].toText() == "dig")
                    for (const FloorMachine& machine : _machines)
                        if (machine.switches.contains(part["def_id"].toInt())) return &machine;
    return nullptr;
}

bool KeptFloor::isOnMap(int row, int column) const {
    return row >= 0 && column >= 0 && column < _columns && row < _map["rows"].toInt();
}

// What he does

void KeptFloor::stand(int row, int column) { _record.set("cur_row", row).set("cur_column", column); }

bool KeptFloor::dig(int row, int column) {
    int index = row * _columns + column;
    if (!isOnMap(row, column) || !_tiles[size_t(index)].isSoil() || _tiles[size_t(index)].isFree()) return false;
    if (const FloorMachine* opened = findCrack(index); opened && !isKept(*opened))
        remember(*opened, Dynamic::object(), _map["drags"]);
    change(index, "d");
    _tiles[size_t(index)].status = DUG;
    return true;
}

void KeptFloor::uncoverRoom(int row, int column) {
    const std::vector<Tile> map = Tile::readAll(_map);
    std::vector<bool> seen(map.size());
    std::vector<int> dark{row * _columns + column};
    while (!dark.empty()) {
        int index = dark.back();
        dark.pop_back();
        if (index < 0 || index >= int(map.size()) || map[size_t(index)].isVisible || seen[size_t(index)]) continue;
        seen[size_t(index)] = true;
        if (!_tiles[size_t(index)].isVisible) change(index, "s");
        _tiles[size_t(index)].isVisible = true;
        for (int step : {1, -1, _columns, -_columns}) dark.push_back(index + step);
    }
}

void KeptFloor::solve(int puzzle) {
    if (!_record.has("minigames")) _record.set("minigames", Dynamic::array());
    _record["minigames"].push(Dynamic::object({{"minigame_def", puzzle}}));
}

void KeptFloor::follow(const Dynamic& told) {
    std::string visible = told["visible"].toText();
    if (visible.size() != _tiles.size()) return; // another map
    for (const FloorMachine& machine : _machines) {
        Dynamic states = Dynamic::object();
        bool isChanged = isKept(machine) || (machine.hasThings && told["drags"].toJson() != _map["drags"].toJson());
        for (const Dynamic& part : told["beacons"].items())
            if (machine.switches.contains(part["def_id"].toInt())) states.set(nameOf(part), part["state"]);
        for (const Dynamic& part : _map["beacons"].items())
            isChanged |= states.has(nameOf(part)) && states[nameOf(part)] != part["state"];
        if (isChanged) remember(machine, states, told["drags"]);
    }
    for (size_t i = 0; i < _tiles.size(); ++i)
        if (visible[i] == '1' && !_tiles[i].isVisible) change(int(i), "s");
    for (const Dynamic& cell : told["ground"].items()) { // switches have brought it: cell, kind, status, look
        std::vector<std::string> fields = split(cell.toText(), ",");
        fields.resize(4);
        int index = number(fields[0]), kind = number(fields[1]);
        if (index < 0 || index >= int(_tiles.size())) continue;
        const Tile& tile = _tiles[size_t(index)];
        if (tile.kind != kind) change(index, "g" + fields[1] + "," + fields[3]);
        if (kind != FREE && number(fields[2]) == DUG && (tile.kind != kind || tile.status != DUG)) change(index, "d");
    }
    if (told["npcs"].toJson() == _map["npcs"].toJson()) _record.remove("npcs");
    else _record.set("npcs", Dynamic::object({{"then", _map["npcs"]}, {"now", told["npcs"]}}));
    lay();
}

std::map<std::string, std::string> KeptFloor::findLocks() const {
    std::map<std::string, std::string> locks;
    const Dynamic floor = toFloor();
    for (const Dynamic& beacon : _plan["beacons"]["beacon"].items())
        for (const Dynamic& place : floor["beacons"].items())
            if (std::string key = beacon["parts"]["part"][0]["req_material"].toText();
                !key.empty() && place["def_id"] == beacon["beacon_id"] && !place["state"].toInt())
                locks[nameOf(place)] = key;
    return locks;
}

std::vector<std::string> KeptFloor::takeBackKeys() {
    std::vector<std::string> keys;
    const std::map<std::string, std::string> locks = findLocks();
    for (const std::string& sign : _record["machines"].keys()) {
        if (std::ranges::find(_machines, sign, &FloorMachine::sign) != _machines.end()) continue;
        for (const auto& [door, key] : locks)
            if (_record["machines"][sign]["states"][door].toInt()) keys.push_back(key);
        _record["machines"].remove(sign);
    }
    return keys;
}

void KeptFloor::layKeys(const Dynamic& owned) {
    if (!_record.has("may_lack_keys")) return;
    _record.remove("may_lack_keys");
    std::set<std::string> wanted;
    for (const auto& [door, key] : findLocks())
        if (!owned[key].toInt()) wanted.insert(key);
    for (const Dynamic& loot : _plan["loot_areas"]["loot_area"].items())
        if (loot["type"].toText() == "token" && wanted.contains(loot["object_id"].toText()))
            for (const std::string& cell : split(loot["tiles"].toText(), ";"))
                if (_record["changes"].has(cell)) _record["changes"].set(cell, "s");
    lay();
}

void KeptFloor::leaveOne() {
    const std::vector<Tile> map = Tile::readAll(_map);
    const Dynamic floor = toFloor();
    std::set<int> taken{floor["cur_row"].toInt() * _columns + floor["cur_column"].toInt()};
    for (const char* list : {"npcs", "beacons", "drags", "hints", "entrances", "exits", "teleports"})
        for (const Dynamic& thing : floor[list].items()) taken.insert(indexOf(thing));
    for (int i = 0; i < int(map.size()); ++i) {
        if (!map[size_t(i)].isSoil() || !_tiles[size_t(i)].isFree() || taken.contains(i)) continue;
        _record["changes"].set(cellOf(i), "s");
        return lay();
    }
}

// Told to the game

int KeptFloor::countDug() const {
    return int(std::ranges::count_if(_tiles, [](const Tile& tile) { return tile.isSoil() && tile.isFree(); }));
}

/// Who has gone stays away, and who has come is there; all others stand where the map has them.
Dynamic KeptFloor::mergePeople() const {
    if (!_record.has("npcs")) return _map["npcs"];
    Dynamic then = _record["npcs"]["then"], now = _record["npcs"]["now"], merged = Dynamic::array();
    for (const Dynamic& person : _map["npcs"].items()) {
        bool hasGone = hasOne(then, person["def_id"].toInt()) && !hasOne(now, person["def_id"].toInt());
        if (!hasGone && (!has(then, person) || has(now, person))) merged.push(person);
    }
    for (const Dynamic& person : now.items())
        if (!has(then, person) && !has(merged, person) && fits(Dynamic::array({person}))) merged.push(person);
    return merged;
}

Dynamic KeptFloor::toFloor() const {
    Dynamic floor = _map.copy(), beacons = Dynamic::array();
    std::vector<std::string> tiles;
    for (const Tile& tile : _tiles) tiles.push_back(tile.toText());
    for (const Dynamic& part : _map["beacons"].items()) {
        Dynamic now = part.copy();
        for (const FloorMachine& machine : _machines)
            if (Dynamic states = _record["machines"][machine.sign]["states"];
                machine.switches.contains(part["def_id"].toInt()) && states.has(nameOf(part)))
                now.set("state", states[nameOf(part)]);
        beacons.push(now);
    }
    for (const FloorMachine& machine : _machines)
        if (machine.hasThings && isKept(machine)) floor.set("drags", _record["machines"][machine.sign]["things"]);
    floor.set("tiles", join(tiles, ";")).set("beacons", beacons).set("npcs", mergePeople());
    for (const char* kept : {"cur_row", "cur_column", "minigames"})
        if (_record.has(kept)) floor.set(kept, _record[kept]);
    return floor;
}
