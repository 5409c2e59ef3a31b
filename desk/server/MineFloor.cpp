#include "desk/server/MineFloor.h"
#include "base/Text.h"
#include "desk/server/Tables.h"
#include "game/backend/records/ItemType.h"
#include "game/world/mine/Heading.h"
#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <utility>

/// The parts of a beacon: what it looks like, and how it is used. A switch has effects, a gate is one.
struct MineFloor::Switch {
    const char *kind, *activation, *type, *asset;
    int frames;
    const char* sound = ""; // when he uses it, or another switch moves it
};

namespace {

/// The tile's ids. The game draws nothing for 5 and 11. Each has two looks: twice its id, and the one before.
const std::map<char, int> GROUNDS = {{'d', 1}, {'c', 2},  {'s', 3},  {'b', 4},  {'m', 6},  {'a', 7}, {'i', 8},
                                     {'l', 9}, {'o', 10}, {'#', 12}, {'k', 14}, {'f', 16}, {'w', 17}};
constexpr char ROCK = '#', FLOOR = '.', ROOM = '_'; // a room that nobody enters has one of these
constexpr char FIND = 'f'; // ground that a corner of something looks out of
constexpr int GLITTER = 5, CRACK = 6, TUNNEL = 7, CORNER = 100; // addons; what looks out is 100 and the find's number
constexpr int CRATE = 1; // a thing that can be moved

/// Things that can be moved, by their id in the table.
constexpr std::pair<const char*, int> THINGS[] = {{"crate", CRATE}, {"lamp", 2},  {"mirror", 3}, {"red", 4},
                                                  {"blue", 5},      {"green", 6}, {"cart", 8},   {"boulder", 9}};
/// Light, as the beams know it.
constexpr std::pair<const char*, int> LIGHTS[] = {{"red", 2}, {"blue", 3}, {"green", 4}};

int number(const std::string& text) { return Dynamic(text).toInt(); }

bool isMark(const std::string& word) { return word.size() == 1 && word[0] >= 'A' && word[0] <= 'Z'; }

const std::string& word(const std::vector<std::string>& words, size_t index) {
    return index < words.size() ? words[index]
                                : throw std::runtime_error("something lacks in \"" + join(words, " ") + "\"");
}

template<size_t N> int idOf(const std::pair<const char*, int> (&names)[N], const std::string& name) {
    for (const auto& [known, id] : names)
        if (name == known) return id;
    return 0;
}

void push(Dynamic& lists, const char* list, const Dynamic& record) {
    if (!lists.has(list)) lists.set(list, Dynamic::array());
    lists[list].push(record);
}

} // namespace

MineFloor::MineFloor(const std::vector<std::string>& head, const std::vector<std::string>& map,
                     const std::vector<std::string>& notes)
    : _head(head) {
    readMap(map);
    for (const std::string& note : notes) readNote(note);
    for (const auto& [mark, cells] : _marks)
        if (std::none_of(notes.begin(), notes.end(), [&](const std::string& note) {
                return note[0] == mark || contains(note, std::string(" tunnel ") + mark);
            }))
            throw std::runtime_error(std::string("nothing tells what ") + mark + " is");
    for (char mark : _given)
        if (_covers[mark] != ROCK)
            throw std::runtime_error(std::string(1, mark) + " is given and can be dug, too: wall it");
    checkWays();
    fill();
}

// The map

void MineFloor::readMap(const std::vector<std::string>& drawn) {
    if (drawn.empty()) throw std::runtime_error("it has no map");
    int columns = int(drawn[0].size()) + 2 * MARGIN, rows = int(drawn.size()) + 2 * MARGIN;
    _map.assign(size_t(rows), std::string(size_t(columns), ROCK));
    _seen.assign(size_t(rows), std::string(size_t(columns), '0'));
    for (size_t y = 0; y < drawn.size(); ++y) {
        if (drawn[y].size() != drawn[0].size())
            throw std::runtime_error("a line of the map has another length: " + drawn[y]);
        _map[y + size_t(MARGIN)].replace(size_t(MARGIN), drawn[y].size(), drawn[y]);
        _seen[y + size_t(MARGIN)].replace(size_t(MARGIN), drawn[y].size(), drawn[y].size(), '1');
    }
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            char& mark = _map[size_t(y)][size_t(x)];
            if (mark == ROOM) {
                _rooms.push_back({x, y});
                mark = FLOOR;
            } else if (mark == '<') {
                _start = {x, y};
                push(_begin, "entrances", at(_start, 1));
                push(_plan, "entrance", picture("entrance_id", 1, "mine_stairs_up"));
            } else if (mark == '>') {
                push(_begin, "exits", at({x, y}, 1));
                push(_plan, "exit", picture("exit_id", 1, "mine_stairs_down"));
            } else if (mark >= 'A' && mark <= 'Z') _marks[mark].push_back({x, y});
            else if (mark != FLOOR && !GROUNDS.contains(mark))
                throw std::runtime_error(std::string("what is ") + mark + " on the map?");
        }
}

/// People are as high as their rows from their cell up, things as low as theirs from it down.
void MineFloor::block(const Cell& from, const char* table, int id, int down) {
    for (int x = 0; x < std::max(1, Tables::getInt(table, id, "columns")); ++x)
        for (int y = 0; y < std::max(1, Tables::getInt(table, id, "rows")); ++y)
            _solid.insert({from.x + x, from.y + y * down});
}

bool MineFloor::isSoil(char mark) const {
    char ground = _covers.contains(mark) ? _covers.at(mark) : mark;
    return ground != ROCK && GROUNDS.contains(ground);
}

static bool isSold(int key) {
    return std::ranges::any_of(Tables::findRows("sales", "object_id", key),
                               [](int sale) { return Tables::getText("sales", sale, "type") == ItemType::TOKEN; });
}

/// A key that lies here opens its door once he has it. Others he has from elsewhere, or from the shop.
bool MineFloor::isLocked(char door, const std::set<int>& keys, bool buysKeys) const {
    if (!_doors.contains(door) || keys.contains(_doors.at(door))) return false;
    bool isHere = std::ranges::any_of(_keys, [&](const auto& key) { return key.second == _doors.at(door); });
    return isHere || (!buysKeys && isSold(_doors.at(door)));
}

/// The map without all that he gets to.
std::vector<std::string> MineFloor::walk(bool buysKeys) const {
    std::vector<std::string> left = _map, seen = _seen;
    std::vector<Cell> open = _arrivals, closed;
    open.insert(open.end(), _rooms.begin(), _rooms.end());
    for (std::vector<Cell> lit = open; !lit.empty();) { // who comes by stairs sees the room that he stands in
        Cell at = lit.back();
        lit.pop_back();
        if (left[size_t(at.y)][size_t(at.x)] == ROCK || std::exchange(seen[size_t(at.y)][size_t(at.x)], '1') == '1')
            continue;
        for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) lit.push_back({at.x + dx, at.y + dy});
    }
    open.push_back(_start);
    std::set<int> keys;
    while (!open.empty()) {
        Cell at = open.back();
        open.pop_back();
        char& cell = left[size_t(at.y)][size_t(at.x)];
        if (seen[size_t(at.y)][size_t(at.x)] == '0' || isLocked(cell, keys, buysKeys)) {
            closed.push_back(at);
            continue;
        }
        char mark = std::exchange(cell, ROCK);
        if (mark == ROCK) continue;
        bool opens = _keys.contains(at) && keys.insert(_keys.at(at)).second;
        for (const auto& [uncovers, lit] : _uncovered)
            if (uncovers == mark) {
                seen[size_t(lit.y)][size_t(lit.x)] = '1';
                opens = true;
            }
        if (opens) {
            open.insert(open.end(), closed.begin(), closed.end());
            closed.clear();
        }
        if (_solid.contains(at)) continue;
        for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) open.push_back({at.x + dx, at.y + dy});
        for (const auto& [from, to] : _tunnels)
            if (from == at) open.push_back(to);
    }
    return left;
}

/// Everything but rock must hang together, and whatever uncovers a dark place lie outside of it, or there is something
/// that nobody ever gets to. What is to be dug lies before the doors whose keys cost gems.
void MineFloor::checkWays() const {
    for (bool buysKeys : {true, false}) {
        const std::vector<std::string> left = walk(buysKeys);
        for (int y = 0; y < int(left.size()); ++y)
            for (int x = 0; x < int(left[0].size()); ++x) {
                char mark = left[size_t(y)][size_t(x)];
                bool isBelowThing = mark == FLOOR && _solid.contains({x, y});
                if (buysKeys ? mark == ROCK || isBelowThing : !isSoil(mark)) continue;
                throw std::runtime_error((buysKeys ? "nobody gets to " : "only who buys a key digs ") +
                                         std::to_string(x - MARGIN) + "," + std::to_string(y - MARGIN));
            }
    }
}

/// A tile is written "kind,status,0,look,visible".
void MineFloor::fill() {
    int background = _head.size() > 1 ? number(_head[1]) : 1;
    for (int y = 0; y < int(_map.size()); ++y)
        for (int x = 0; x < int(_map[0].size()); ++x) {
            char mark = _map[size_t(y)][size_t(x)];
            bool isDug = isSoil(mark);
            if (_covers.contains(mark)) mark = _covers[mark];
            int id = GROUNDS.contains(mark) ? GROUNDS.at(mark) : 0;
            if (isDug) {
                ++_tiles;
                _soil += Cell{x, y}.toText() + ";";
            }
            // Grounds have four looks, in two pairs of the table; crystal has one.
            int dice = mark == 'k' ? 0 : (x * 7 + y * 13 + x * y + x / 3) % 4,
                look = id * 2 - 1 + dice % 2 + dice / 2 * 100;
            // Rock is one mass of the floor's own kind: its pictures are pieces of one, four cells wide and two high.
            if (mark == ROCK) look = 200 + background * 10 + (x + y / 2 * 2) % 4 + y % 2 * 4;
            _text += std::to_string(id) + "," + (id ? "0" : "2") + ",0," + std::to_string(id ? look : 0) + "," +
                     _seen[size_t(y)][size_t(x)] + ";";
        }
    _text.pop_back();
    for (const Dynamic& area : _plan["loot_area"].items())
        if (area["tiles"].toText() == "*") Dynamic(area).set("tiles", _soil);
}

// The notes

void MineFloor::readNote(const std::string& note) {
    Words words = split(note, " ");
    std::erase(words, "");
    if (words[0] == "loot") return addLoot(words);
    if (words[0] == "ground") { // ground 2 14,3 18,6
        Cell middle{};
        std::string cells = area(word(words, 2), word(words, 3), middle);
        return push(_plan, "background", Dynamic::object({{"id", number(word(words, 1))}, {"tiles", cells}}));
    }
    static constexpr Switch SWITCHES[] = {
        {"lever", "use", "one-way", "mine_lever", 2, "pull_lever"},
        {"handle", "use", "two-way", "mine_handle", 2, "pull_lever"},
        {"plate", "push", "two-way", "mine_plate", 2},
        {"sensor", "sensor", "one-way", "mine_sensor", 2},
        {"eye", "sensor", "two-way", "mine_eye", 2}, // it shuts again in the dark
        {"crack", "dig", "one-way", "", 0},
        {"gate", "door_r", "two-way", "mine_gate", 5, "move_gate"},
        {"door", "door", "one-way", "mine_door", 2, "unlock_door"},
        {"pit", "pit", "one-way", "mine_pit", 2},
    };
    const std::vector<Cell>& places = cellsOf(words[0]);
    const std::string& kind = word(words, 1);
    if (kind == "npc") {
        int person = number(word(words, 2));
        push(_begin, "npcs", at(places[0], person));
        block(places[0], "npcs", person, -1);
        if (int key = Tables::getInt("npcs", person, "pick_token")) _keys[places[0]] = key;
    } else if (kind == "hint") {
        _solid.insert(places[0]);
        push(_begin, "hints", at(places[0], ++_ids));
        push(_plan, "hint", picture("hint_id", _ids, "mine_sign").set("localization", word(words, 2)));
    } else if (kind == "addon") {
        int addon = number(word(words, 2));
        for (const Cell& place : places) {
            push(_plan, "addon", Dynamic::object({{"id", addon}, {"tiles", place.toText()}}));
            if (Tables::getInt("addons", addon, "solid")) block(place, "addons", addon, 1);
        }
    } else if (kind == "place") { // that a switch names
        if (words.size() > 2) _covers[words[0][0]] = words[2][0];
    } else if (kind == "up" || kind == "down") addStairs(words);
    else if (kind == "buried" || kind == "walled") bury(words);
    else if (kind == "tunnel") addTunnel(words);
    else if (int thing = idOf(THINGS, kind)) {
        for (const Cell& place : places) {
            push(_begin, "drags", at(place, thing).set("state", words.size() > 2 ? number(words[2]) : 1));
            if (Tables::getText("draggables", thing, "moveable") == "0") _solid.insert(place);
        }
    } else {
        for (const Switch& known : SWITCHES)
            if (kind == known.kind) return addSwitch(known, words);
        throw std::runtime_error("what is " + kind + "?");
    }
}

/// loot material 3 1 2 x12
/// loot chest 0 1 1 x1 19,20,21: the first of these pieces that he lacks
/// loot material 1 3 3 x4 grows 0.1: by a tenth with each level of his
void MineFloor::addLoot(const Words& words) {
    addArea(word(words, 1), number(word(words, 2)), number(word(words, 3)), number(word(words, 4)), "*",
            number(word(words, 5).substr(1)));
    if (words.size() < 7) return;
    Dynamic added = _plan["loot_area"][_plan["loot_area"].size() - 1];
    if (words[6] == "grows") added.set("coef", word(words, 7));
    else added.set("pieces", words[6]);
}

void MineFloor::addArea(const std::string& type, int object, int min, int max, const std::string& tiles, int count) {
    Dynamic loot = Dynamic::object(
        {{"area_id", ++_ids}, {"type", type}, {"object_id", object}, {"min", min}, {"max", max}, {"tiles", tiles}});
    if (count) loot.set("random", count);
    push(_plan, "loot_area", loot);
}

/// A buried artifact 1
/// A walled token 5: in rock that nobody digs; a lever gives it
void MineFloor::bury(const Words& words) {
    std::string tiles;
    for (const Cell& place : cellsOf(words[0])) {
        tiles += place.toText() + ";";
        if (word(words, 2) == "token") _keys[place] = number(word(words, 3));
    }
    int amount = words.size() > 4 ? number(words[4]) : 1;
    addArea(word(words, 2), number(word(words, 3)), amount, amount, tiles, 0);
    if (word(words, 2) == "token") _buriedTokens.emplace_back(words[0][0], word(words, 3));
    if (word(words, 2) != "artifact") cover(words[0][0], GLITTER);
    if (words[1] == "walled") _covers[words[0][0]] = ROCK;
    if (words[1] == "walled" || word(words, 2) != "artifact") return;
    _covers[words[0][0]] = FIND;
    for (const Cell& place : cellsOf(words[0]))
        push(_plan, "addon", Dynamic::object({{"id", CORNER + number(word(words, 3))}, {"tiles", place.toText()}}));
}

/// The ground over it is that of most of its neighbours; who looks closely sees that something is there.
void MineFloor::cover(char mark, int addon) {
    for (const Cell& place : _marks.at(mark)) {
        std::map<char, int> around;
        for (int y = place.y - 1; y <= place.y + 1; ++y)
            for (int x = place.x - 1; x <= place.x + 1; ++x)
                if (char ground = _map[size_t(y)][size_t(x)]; ground != ROCK && GROUNDS.contains(ground))
                    ++around[ground];
        auto most = std::max_element(around.begin(), around.end(),
                                     [](const auto& a, const auto& b) { return a.second < b.second; });
        _covers[mark] = most == around.end() ? 'd' : most->first;
        push(_plan, "addon", Dynamic::object({{"id", addon}, {"tiles", place.toText()}}));
    }
}

/// A lever 14,3 18,6 G: it uncovers the cells between these corners, and moves the gate G.
void MineFloor::addSwitch(const Switch& kind, const Words& words) {
    const std::string& mark = words[0];
    int id = beaconOf(mark), parts = 0;
    Dynamic part = picture("part_id", 1, kind.asset, std::max(1, kind.frames))
                       .set("type", kind.type)
                       .set("activation", kind.activation)
                       .set("frame_rate", 12)
                       .set("mobile_sound_asset", kind.sound)
                       .set("req_light", 1);
    size_t next = 2;
    bool active = false;
    std::string activation = kind.activation;
    auto takes = [&](const char* option) { return next < words.size() && words[next] == option && ++next; };
    if (int thing = activation == "push" && next < words.size() ? idOf(THINGS, words[next]) : 0) {
        part.set("req_drag", thing);
        if (++next < words.size() && words[next].size() == 1 && !isMark(words[next])) // a way: 1 to 4
            part.set("req_drag_rotation", nameOf(Heading(number(words[next++]))));
    }
    if (activation == "pit") part.set("req_drag", CRATE);
    if (activation == "door_r" && takes("open")) active = true;
    if (activation == "door") {
        _doors[mark[0]] = number(word(words, next++));
        part.set("req_material", _doors[mark[0]]).set("req_amount", 1);
    }
    if (activation == "use" || activation == "sensor") _solid.insert(cellsOf(mark).begin(), cellsOf(mark).end());
    if (activation == "sensor" && next < words.size())
        if (int light = idOf(LIGHTS, words[next]))
            part.set("req_light", light).set("mobile_asset", std::string(kind.asset) + "_" + words[next++]);
    Dynamic effects = readEffects(words, next, std::string(kind.type) == "one-way");
    auto addBeacon = [&](int beacon, const Dynamic& all, const Dynamic& actions) {
        push(_plan, "beacon",
             Dynamic::object({{"beacon_id", beacon},
                              {"parts", Dynamic::object({{"part", all}})},
                              {"actions", Dynamic::object({{"action", actions}})}}));
    };
    if (activation == "pit") { // each by itself; what falls in is gone
        for (const Cell& place : cellsOf(mark)) {
            int pit = id + 100 * ++parts;
            push(_begin, "beacons", at(place, pit).set("part", 1).set("state", 0));
            Dynamic actions = effects.copy();
            actions.push(Dynamic::object({{"layer", "drag"}, {"tiles", place.toText()}, {"values", "0"}}));
            addBeacon(pit, Dynamic::array({part}), actions);
        }
        return;
    }
    Dynamic all = Dynamic::array();
    for (const Cell& place : cellsOf(mark)) {
        push(_begin, "beacons", at(place, id).set("part", ++parts).set("state", active ? 1 : 0));
        all.push(part.copy().set("part_id", parts));
    }
    addBeacon(id, all, effects);
    if (activation == "dig") cover(mark[0], CRACK);
}

Dynamic MineFloor::readEffects(const Words& words, size_t first, bool isOnce) {
    Dynamic actions = Dynamic::array();
    auto act = [&](const char* layer, const std::string& tiles, const std::string& values) {
        actions.push(Dynamic::object({{"layer", layer}, {"tiles", tiles}, {"values", values}}));
    };
    for (size_t i = first; i < words.size(); ++i) {
        if (words[i] == "gives") {
            if (!isOnce) throw std::runtime_error(words[0] + " would give again and again: a lever gives once");
            _given.push_back(word(words, i + 1)[0]);
        }
        if (isMark(words[i])) { // a gate opens if it is shut, and the other way round
            std::string id = "B_" + std::to_string(beaconOf(words[i])) + "_", tiles, parts = id + "1_0";
            int part = 0;
            for (const Cell& place : cellsOf(words[i])) {
                tiles += place.toText() + ";";
                parts += "," + id + std::to_string(++part) + "_1";
            }
            act("focus", cellsOf(words[i])[0].toText(), "1");
            act("misc", tiles, parts); // more than one value: to and fro
        } else if (!readChange(words, i, actions)) {
            Cell middle{};
            std::string cells = open(words[0], words[i], word(words, i + 1), middle);
            act("focus", middle.toText(), "1");
            act("vision", cells, "1");
            ++i;
        }
    }
    return actions;
}

/// T tunnel U 14,3 18,6: one comes out at the other end, whichever one takes; what lies around it may be dark until then.
void MineFloor::addTunnel(const Words& words) {
    Cell ends[] = {cellsOf(words[0])[0], cellsOf(word(words, 2))[0]};
    int ids[] = {++_ids, ++_ids}, beacon = 0;
    if (words.size() > 3) {
        Cell middle{};
        beacon = beaconOf(words[0]);
        Dynamic light = Dynamic::object(
            {{"layer", "vision"}, {"tiles", open(words[0], words[3], word(words, 4), middle)}, {"values", "1"}});
        push(_plan, "beacon",
             Dynamic::object(
                 {{"beacon_id", beacon}, {"actions", Dynamic::object({{"action", Dynamic::array({light})}})}}));
    }
    for (int i : {0, 1}) {
        push(_begin, "teleports", at(ends[i], ids[i]).set("target_teleport_id", ids[1 - i]));
        push(_plan, "teleport", Dynamic::object({{"teleport_id", ids[1 - i]}, {"beacon_id", i == 0 ? beacon : 0}}));
        push(_plan, "addon", Dynamic::object({{"id", TUNNEL}, {"tiles", ends[i].toText()}}));
        _tunnels.push_back({ends[i], ends[1 - i]});
    }
}

/// Hides the cells between two corners until something uncovers them, and names them.
std::string MineFloor::open(const std::string& mark, const std::string& from, const std::string& to, Cell& middle) {
    std::string cells = area(from, to, middle);
    Cell a = readCell(from), b = readCell(to);
    for (int y = a.y; y <= b.y; ++y)
        for (int x = a.x; x <= b.x; ++x) {
            _seen[size_t(y)][size_t(x)] = '0';
            _uncovered.emplace_back(mark[0], Cell{x, y});
        }
    return cells;
}

std::string MineFloor::area(const std::string& from, const std::string& to, Cell& middle) const {
    Cell a = readCell(from), b = readCell(to);
    middle = {(a.x + b.x) / 2, (a.y + b.y) / 2};
    if (b.y >= int(_seen.size()) || b.x >= int(_seen[0].size())) throw std::runtime_error(to + " lies beyond the map");
    std::string cells;
    for (int y = a.y; y <= b.y; ++y)
        for (int x = a.x; x <= b.x; ++x) cells += Cell{x, y}.toText() + ";";
    return cells;
}

/// What else a switch does: waits, brings somebody or takes him away, changes the ground, moves the camera.
bool MineFloor::readChange(const Words& words, size_t& next, Dynamic& actions) {
    const std::string what = words[next];
    auto act = [&](const char* layer, const std::string& values, const std::string& place = "") {
        std::string tiles;
        for (const Cell& cell : place.empty() ? std::vector<Cell>() : cellsOf(place)) tiles += cell.toText() + ";";
        actions.push(Dynamic::object({{"layer", layer}, {"tiles", tiles}, {"values", values}}));
    };
    auto thing = [&] {
        int id = idOf(THINGS, word(words, ++next));
        _comingThings.push_back(std::to_string(id));
        return std::to_string(id);
    };
    if (what == "wait") {
        act("delay", word(words, ++next));
        return true;
    }
    static constexpr std::pair<const char*, const char*> SIMPLE[] = {
        {"look", "force_focus"}, {"jump", "instant_focus"}, {"gives", "loot"}, {"says", "force_idle_text"}};
    for (auto [known, layer] : SIMPLE)
        if (what == known) {
            act(layer, "1", word(words, ++next));
            return true;
        }
    if (what != "comes" && what != "goes" && what != "crumbles" && what != "turns" && what != "brings" &&
        what != "swaps")
        return false;
    const std::string& place = word(words, ++next);
    if (what == "goes") act("npc", "0", place);
    else if (what == "comes") {
        act("npc", word(words, ++next), place);
        block(cellsOf(place)[0], "npcs", number(words[next]), -1);
    } else if (what == "crumbles") {
        act("id", "0", place);
        act("status", "2", place);
    } else if (what == "brings") act("drag", "0," + thing(), place);
    else if (what == "swaps") {
        std::string one = thing();
        act("drag_swap", one + "," + thing(), place);
    } else {
        int id = GROUNDS.at(word(words, ++next)[0]);
        std::string look = std::to_string(id * 2 - 1);
        _comingLooks.push_back(std::to_string(id) + ":" + look);
        act("id", std::to_string(id), place);
        act("subtype", look, place);
        act("status", "0", place);
    }
    return true;
}

/// A down 3 B: to the stairs B of floor 3, which say "B up" and where they lead.
void MineFloor::addStairs(const Words& words) {
    const Cell& place = cellsOf(words[0])[0];
    bool isUp = words[1] == "up";
    Dynamic stairs = at(place, words[0][0]);
    stairs.set("floor_id", number(word(words, 2))).set("order_id", word(words, 3)[0]);
    push(_begin, isUp ? "entrances" : "exits", stairs);
    push(_plan, isUp ? "entrance" : "exit",
         picture(isUp ? "entrance_id" : "exit_id", words[0][0], isUp ? "mine_stairs_up" : "mine_stairs_down"));
    _arrivals.push_back(place);
}

Dynamic MineFloor::toPlan(int order) const {
    auto all = [](const Dynamic& lists, const char* name) { return lists.has(name) ? lists[name] : Dynamic::array(); };
    Dynamic begin = Dynamic::object({{"columns", int(_map[0].size())},
                                     {"rows", int(_map.size())},
                                     {"level_id", order},
                                     {"key", 1000 + order},
                                     {"tiles", _text},
                                     {"cur_row", _start.y},
                                     {"cur_column", _start.x}});
    for (const char* list : {"npcs", "hints", "exits", "entrances", "beacons", "drags", "teleports"})
        begin.set(list, all(_begin, list));
    Dynamic plan = Dynamic::object({{"def_id", order},
                                    {"floor_id", order},
                                    {"params_mask", 0},
                                    {"bg_id", _head.size() > 1 ? number(_head[1]) : 1},
                                    {"hide_entrance", 0},
                                    {"music_asset", "music_mine"},
                                    {"tiles", _tiles},
                                    {"start", begin}});
    constexpr const char* MUSIC[] = {"mine",  "woods",  "sands", "ice", "embers", "halls", // by the background
                                     "shore", "autumn", "sands", "ice", "night"};
    if (int background = plan["bg_id"].toInt(); background > 0 && background <= int(std::size(MUSIC)))
        plan.set("music_asset", std::string("music_") + MUSIC[background - 1]);
    for (size_t i = 2; i < _head.size(); ++i) { // floor 2 water skin 5 music music_camp
        const std::string& what = _head[i];
        int mask = what == "water" ? 1 : what == "grey" ? 2 : what == "space" ? 4 : 0;
        if (mask) plan.set("params_mask", plan["params_mask"].toInt() | mask);
        else if (what == "skin") plan.set("murro_skin", number(word(_head, ++i)));
        else if (what == "music") plan.set("music_asset", word(_head, ++i));
        else if (what == "sound") plan.set("mobile_sound_asset", word(_head, ++i));
        else throw std::runtime_error("what is " + what + " of a floor?");
    }
    Dynamic marks = Dynamic::object(); // scripts of play-throughs name places by their letters
    for (const auto& [mark, cells] : _marks) marks.set(std::string(1, mark), at(cells[0], 0));
    plan.set("marks", marks);
    for (const char* list : {"background", "hint", "exit", "entrance", "beacon", "addon", "loot_area", "teleport"})
        plan.set(std::string(list) + "s", Dynamic::object({{list, all(_plan, list)}}));
    Words tokens;
    for (const auto& [mark, token] : _buriedTokens)
        if (std::ranges::find(_given, mark) != _given.end()) tokens.push_back(token);
    plan.set("mobile_assets", Dynamic::object({{"spawning_subtypes", join(_comingLooks, ",")},
                                               {"spawning_draggables", join(_comingThings, ",")},
                                               {"spawning_tokens", join(tokens, ",")}}));
    return plan;
}

// Small records

const std::vector<MineFloor::Cell>& MineFloor::cellsOf(const std::string& mark) const {
    auto found = isMark(mark) ? _marks.find(mark[0]) : _marks.end();
    return found != _marks.end() ? found->second : throw std::runtime_error("there is no " + mark + " on the map");
}

MineFloor::Cell MineFloor::readCell(const std::string& text) {
    std::vector<std::string> parts = split(text, ",");
    if (parts.size() != 2) throw std::runtime_error("a cell is written 12,3 and not " + text);
    return {number(parts[0]) + MARGIN, number(parts[1]) + MARGIN};
}

Dynamic MineFloor::at(const Cell& cell, int id) {
    return Dynamic::object({{"def_id", id}, {"column", cell.x}, {"row", cell.y}});
}

Dynamic MineFloor::picture(const char* idKey, int id, const std::string& asset, int frames) {
    return Dynamic::object({{idKey, id}, {"columns", 1}, {"rows", 1}, {"mobile_asset", asset}, {"frames", frames}});
}
