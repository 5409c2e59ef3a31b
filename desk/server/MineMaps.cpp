#include "desk/server/MineMaps.h"
#include "base/Text.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

/// The tile's ids. The game draws nothing for 5 and 11. Each has two looks: twice its id, and the one before.
const std::map<char, int> GROUNDS = {{'d', 1}, {'c', 2}, {'s', 3}, {'b', 4}, {'m', 6}, {'a', 7}, {'i', 8}, {'l', 9}, {'o', 10}, {'#', 12}};
constexpr int ROCK = 12;

std::vector<std::string> words(const std::string& line) {
    std::vector<std::string> found = split(line, " ");
    std::erase(found, "");
    return found;
}

int number(const std::string& text) { return Dynamic(text).toInt(); }

struct Cell {
    int x, y;
    std::string toText() const { return std::to_string(y) + "," + std::to_string(x); }
};

Cell cell(const std::string& text) {
    std::vector<std::string> parts = split(text, ",");
    if (parts.size() != 2) throw std::runtime_error("a cell is written 12,3 and not " + text);
    return {number(parts[0]), number(parts[1])};
}

Dynamic at(const Cell& cell, int id) { return Dynamic::object({{"def_id", id}, {"column", cell.x}, {"row", cell.y}}); }

Dynamic picture(const char* idKey, int id, const char* asset, int frames = 1) {
    return Dynamic::object({{idKey, id}, {"columns", 1}, {"rows", 1}, {"mobile_asset", asset}, {"frames", frames}});
}

/// The parts of a switch that opens an area: what it looks like, and how it is used.
struct Switch {
    const char *kind, *activation, *type, *asset;
};
constexpr Switch SWITCHES[] = {{"lever", "use", "one-way", "mine_lever"}, {"plate", "push", "two-way", "mine_plate"}, {"sensor", "sensor", "one-way", "mine_sensor"}};

/// Things that can be moved, by their id in the table.
constexpr std::pair<const char*, int> THINGS[] = {{"crate", 1}, {"lamp", 2}, {"mirror", 3}};

} // namespace

MineMaps::MineMaps(const std::string& folder, TableRows& rows) : _rows(rows) {
    if (!fs::exists(folder)) return;
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".txt") files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        try {
            read(number(file.stem().string()), text.str());
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ": " + error.what());
        }
    }
}

void MineMaps::read(int id, const std::string& text) {
    TableRows::Row location{{"id", std::to_string(id)}, {"platform", "all"}, {"order_id", std::to_string(id)}, {"region_id", "1"}, {"mobile_filter", "story"}};
    Dynamic floors = Dynamic::array();
    std::vector<std::string> head, map, notes;
    int all = 0;
    std::string region;
    auto endFloor = [&] {
        if (head.empty()) return;
        int order = int(floors.items().size()) + 1, tiles = 0;
        floors.push(readFloor(order, head, map, notes, tiles));
        all += tiles;
        _rows.add("locations/locations_" + region + "_floors", {{"location_id", std::to_string(id)}, {"order_id", std::to_string(order)}, {"progress", std::to_string(tiles)}});
        head.clear(), map.clear(), notes.clear();
    };
    for (const std::string& line : split(text, "\n")) {
        std::vector<std::string> parts = words(line);
        if (parts.empty()) continue;
        if (parts[0] == "floor") {
            region = location["region_id"];
            endFloor();
            head = parts;
        } else if (head.empty()) location[parts[0]] = line.substr(std::min(line.size(), parts[0].size() + 1));
        else if (parts.size() == 1 && (map.empty() || (notes.empty() && line.size() == map[0].size()))) map.push_back(line);
        else notes.push_back(line);
    }
    endFloor();
    location["progress"] = std::to_string(all);
    location["floors"] = std::to_string(floors.items().size());
    if (location["reset_cd"] != "") {                      // it is new again after a while
        location["chance"] = "1";
        location["rotation"] = std::to_string(id);
        _rows.add("locations/locations_" + region + "_rotation", {{"id", std::to_string(id)}, {"level", "1"}, {"progress", std::to_string(all)}, {"chance", "1"}});
    }
    _rows.add("locations/locations_" + region, location);
    _plans[id] = Dynamic::object({{"floor", floors}, {"progress", all}, {"renews", location["reset_cd"] != "" ? 1 : 0}});
}

/// Everything but rock must hang together, or there is something that nobody ever gets to.
static void checkWays(const std::vector<std::string>& map, Cell start) {
    std::vector<std::string> left = map;
    std::vector<Cell> open{start};
    while (!open.empty()) {
        Cell at = open.back();
        open.pop_back();
        char& mark = left[size_t(at.y)][size_t(at.x)];
        if (std::exchange(mark, '#') == '#') continue;
        for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) open.push_back({at.x + dx, at.y + dy});
    }
    for (size_t y = 0; y < left.size(); ++y)
        if (size_t x = left[y].find_first_not_of('#'); x != std::string::npos)
            throw std::runtime_error("nobody gets to " + std::to_string(x - MineMaps::MARGIN) + "," + std::to_string(y - MineMaps::MARGIN));
}

Dynamic MineMaps::readFloor(int order, const std::vector<std::string>& head, const std::vector<std::string>& drawn, const std::vector<std::string>& notes, int& tiles) {
    if (drawn.empty()) throw std::runtime_error("floor " + std::to_string(order) + " has no map");
    // Rock in the dark surrounds it.
    int columns = int(drawn[0].size()) + 2 * MARGIN, rows = int(drawn.size()) + 2 * MARGIN;
    std::vector<std::string> map(size_t(rows), std::string(size_t(columns), '#')), hidden(size_t(rows), std::string(size_t(columns), '0'));
    for (size_t y = 0; y < drawn.size(); ++y) {
        if (drawn[y].size() != drawn[0].size()) throw std::runtime_error("a line of the map has another length: " + drawn[y]);
        map[y + size_t(MARGIN)].replace(size_t(MARGIN), drawn[y].size(), drawn[y]);
        hidden[y + size_t(MARGIN)].replace(size_t(MARGIN), drawn[y].size(), drawn[y].size(), '1');
    }
    std::map<char, Cell> marks;
    std::string soil, text;
    Dynamic npcs = Dynamic::array(), hints = Dynamic::array(), exits = Dynamic::array(), entrances = Dynamic::array(), beacons = Dynamic::array(), drags = Dynamic::array();
    Dynamic hintPlans = Dynamic::array(), exitPlans = Dynamic::array(), entrancePlans = Dynamic::array(), beaconPlans = Dynamic::array(), areas = Dynamic::array(), addons = Dynamic::array();
    Cell start{1, 1};
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            char mark = map[size_t(y)][size_t(x)];
            if (mark == '<') {
                start = {x, y};
                entrances.push(at(start, 1));
                entrancePlans.push(picture("entrance_id", 1, "mine_stairs_up"));
            } else if (mark == '>') {
                exits.push(at({x, y}, 1));
                exitPlans.push(picture("exit_id", 1, "mine_stairs_down"));
            } else if (mark >= 'A' && mark <= 'Z') marks[mark] = {x, y};
        }

    checkWays(map, start);

    int ids = 10;
    std::map<char, int> covered;                           // marks that lie in the ground: the tile over them
    for (const std::string& note : notes) {
        std::vector<std::string> parts = words(note);
        auto word = [&](size_t index) { return index < parts.size() ? parts[index] : throw std::runtime_error("something lacks in \"" + note + "\""); };
        auto area = [&](const std::string& type, int object, int min, int max, const std::string& cells, int count) {
            Dynamic loot = Dynamic::object({{"area_id", ++ids}, {"type", type}, {"object_id", object}, {"min", min}, {"max", max}, {"tiles", cells}});
            if (count) loot.set("random", count);
            areas.push(loot);
        };
        if (word(0) == "loot") {                           // loot material 3 1 2 x12
            area(word(1), number(word(2)), number(word(3)), number(word(4)), "*", number(word(5).substr(1)));
            continue;
        }
        if (!marks.contains(note[0])) throw std::runtime_error("there is no " + note.substr(0, 1) + " on the map for \"" + note + "\"");
        Cell place = marks[note[0]];
        std::string kind = word(1);
        if (kind == "npc") npcs.push(at(place, number(word(2))));
        else if (kind == "hint") {
            hints.push(at(place, ++ids));
            hintPlans.push(picture("hint_id", ids, "mine_sign").set("localization", word(2)));
        } else if (kind == "addon") addons.push(Dynamic::object({{"id", number(word(2))}, {"tiles", place.toText()}}));
        else if (kind == "buried") {                       // A buried artifact 1
            covered[note[0]] = 1;
            area(word(2), number(word(3)), 1, parts.size() > 4 ? number(parts[4]) : 1, place.toText(), 0);
        } else if (auto thing = std::find_if(std::begin(THINGS), std::end(THINGS), [&](const auto& known) { return kind == known.first; }); thing != std::end(THINGS))
            drags.push(at(place, thing->second).set("state", parts.size() > 2 ? number(parts[2]) : 1));
        else if (auto known = std::find_if(std::begin(SWITCHES), std::end(SWITCHES), [&](const Switch& each) { return kind == each.kind; }); known != std::end(SWITCHES)) {
            Cell from = cell(word(2)), to = cell(word(3));
            from.x += MARGIN, to.x += MARGIN, from.y += MARGIN, to.y += MARGIN;
            std::string opened;
            for (int y = from.y; y <= std::min(to.y, rows - 1); ++y)
                for (int x = from.x; x <= std::min(to.x, columns - 1); ++x) {
                    hidden[size_t(y)][size_t(x)] = '0';
                    opened += Cell{x, y}.toText() + ";";
                }
            beacons.push(at(place, ++ids).set("part", 1).set("state", 0));
            Dynamic part = picture("part_id", 1, known->asset, 2).set("type", known->type).set("activation", known->activation).set("frame_rate", 8).set("req_light", 1);
            Dynamic look = Dynamic::object({{"layer", "focus"}, {"tiles", Cell{(from.x + to.x) / 2, (from.y + to.y) / 2}.toText()}, {"values", "1"}});
            Dynamic open = Dynamic::object({{"layer", "vision"}, {"tiles", opened}, {"values", "1"}});
            beaconPlans.push(Dynamic::object({{"beacon_id", ids}, {"parts", Dynamic::object({{"part", Dynamic::array({part})}})}, {"actions", Dynamic::object({{"action", Dynamic::array({look, open})}})}}));
        } else throw std::runtime_error("what is " + kind + "?");
    }

    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            char mark = map[size_t(y)][size_t(x)];
            int id = covered.contains(mark) ? covered[mark] : GROUNDS.contains(mark) ? GROUNDS.at(mark) : 0;
            if (id && id != ROCK) {
                ++tiles;
                soil += Cell{x, y}.toText() + ";";
            }
            text += std::to_string(id) + "," + (id ? "0" : "2") + ",0," + (id ? std::to_string(id * 2 - 1 + (x * 7 + y * 13 + x * y) % 2) : "0") + "," + hidden[size_t(y)][size_t(x)] + ";";
        }
    for (const Dynamic& area : areas.items())
        if (area["tiles"].toText() == "*") Dynamic(area).set("tiles", soil);
    text.pop_back();

    auto list = [](const char* name, const Dynamic& items) { return Dynamic::object({{name, items}}); };
    Dynamic begin = Dynamic::object({{"columns", columns}, {"rows", rows}, {"level_id", order}, {"key", 1000 + order}, {"tiles", text}, {"cur_row", start.y}, {"cur_column", start.x}});
    begin.set("npcs", npcs).set("hints", hints).set("exits", exits).set("entrances", entrances).set("beacons", beacons).set("drags", drags);
    return Dynamic::object({{"def_id", order}, {"floor_id", order}, {"params_mask", 0}, {"bg_id", head.size() > 1 ? number(head[1]) : 1}, {"hide_entrance", 0}, {"start", begin}})
        .set("hints", list("hint", hintPlans)).set("exits", list("exit", exitPlans)).set("entrances", list("entrance", entrancePlans)).set("beacons", list("beacon", beaconPlans))
        .set("addons", list("addon", addons)).set("loot_areas", list("loot_area", areas));
}

void MineMaps::writePlans() const {
    fs::create_directories(folder);
    for (const auto& [id, plan] : _plans)
        if (!(std::ofstream(folder + "/floors_" + std::to_string(id) + ".json") << plan.toJson())) throw std::runtime_error("Can't write to " + folder);
}

Dynamic MineMaps::readPlan(int mineId) {
    std::stringstream text;
    text << std::ifstream(folder + "/floors_" + std::to_string(mineId) + ".json").rdbuf();
    std::string error;
    return Dynamic::fromJson(text.str(), &error);
}
