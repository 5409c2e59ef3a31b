/*
 * Turns text drawings of mines into table rows and floor plans. Construction splits each text into
 * the location's columns and its floors, has MineFloor work out each floor, and adds the rows to
 * the caller's tables, while the plans stay in memory by id. Writing them to disk is a separate
 * step, and reading a plan goes to that file, so the static folder must be set before either.
 */
#include "desk/server/MineMaps.h"
#include "base/Text.h"
#include "desk/server/MineFloor.h"
#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// Several spaces in a row would yield empty words, so these are dropped; a blank line gives an
// empty list, which the reader skips.
std::vector<std::string> words(const std::string& line) {
    std::vector<std::string> found = split(line, " ");
    std::erase(found, "");
    return found;
}

int number(const std::string& text) { return Dynamic(text).toInt(); }

} // namespace

MineMaps::MineMaps(const std::string& folder, TableRows& rows) : _rows(rows) {
    for (const std::filesystem::path& file : TableRows::findTexts(folder)) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        // Whatever is thrown inside comes out as a runtime_error led by the file's path, since a
        // floor knows nothing of its file.
        try {
            read(number(file.stem().string()), text.str());
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ": " + error.what());
        }
    }
}

void MineMaps::read(int id, const std::string& text) {
    TableRows::Row location{{"id", std::to_string(id)},
                            {"platform", "all"},
                            {"order_id", std::to_string(id)},
                            {"region_id", "1"},
                            {"mobile_filter", "story"}};
    Dynamic floors = Dynamic::array();
    std::vector<std::string> head, map, notes;
    int all = 0;
    std::string region;
    auto endFloor = [&] {
        if (head.empty()) return;
        MineFloor floor(head, map, notes);
        // The order is counted before the push, so the first floor gets 1.
        int order = int(floors.items().size()) + 1, tiles = floor.getTiles();
        floors.push(floor.toPlan(order));
        all += tiles;
        _rows.add("locations/locations_" + region + "_floors", {{"location_id", std::to_string(id)},
                                                                {"order_id", std::to_string(order)},
                                                                {"progress", std::to_string(tiles)}});
        head.clear(), map.clear(), notes.clear();
    };
    // Until the first note, a line of one word that is as wide as the map's first row is another
    // row; anything else ends the map.
    for (const std::string& line : split(text, "\n")) {
        std::vector<std::string> parts = words(line);
        if (parts.empty()) continue;
        if (parts[0] == "floor") {
            // The region is settled by now, as no line after this one reaches the location's
            // columns, and closing a floor needs it to name the table.
            region = location["region_id"];
            endFloor();
            head = parts;
        } else if (head.empty()) location[parts[0]] = line.substr(std::min(line.size(), parts[0].size() + 1));
        else if (parts.size() == 1 && (map.empty() || (notes.empty() && line.size() == map[0].size())))
            map.push_back(line);
        else notes.push_back(line);
    }
    endFloor();
    int count = int(floors.items().size());
    bool renews = location["reset_cd"] != "";
    location["progress"] = std::to_string(all);
    location["floors"] = std::to_string(renews ? 1 : count);
    // Mine 7 with three floors gets the rows 71, 72 and 73, the rotation "71,72,73" and, from the
    // last turn, the chance 3.
    for (int turn = 1; renews && turn <= count; ++turn) { // it is new again after a while, with the next floor
        std::string row = std::to_string(id * 10 + turn), tiles = std::to_string(floors[turn - 1]["tiles"].toInt());
        location["chance"] = std::to_string(turn);
        location["rotation"] += (turn > 1 ? "," : "") + row;
        _rows.add("locations/locations_" + region + "_rotation",
                  {{"id", row}, {"level", std::to_string(turn)}, {"progress", tiles}, {"chance", "1"}});
    }
    _rows.add("locations/locations_" + region, location);
    _plans[id] = Dynamic::object({{"floor", floors}, {"progress", all}, {"renews", renews ? 1 : 0}});
}

std::string MineMaps::getFile(int mineId) { return folder + "/floors_" + std::to_string(mineId) + ".json"; }

void MineMaps::writePlans(int onlyThis) const {
    std::filesystem::create_directories(folder);
    // Zero stands for all plans. The id is tested first, so the files of other mines are neither
    // opened nor emptied.
    for (const auto& [id, plan] : _plans)
        if ((!onlyThis || id == onlyThis) && !(std::ofstream(getFile(id)) << plan.toJson()))
            throw std::runtime_error("Can't write to " + folder);
}

// A file that can't be opened leaves the text empty instead of throwing, and the parser's message
// is not passed on.
Dynamic MineMaps::readPlan(int mineId) {
    std::stringstream text;
    text << std::ifstream(getFile(mineId)).rdbuf();
    std::string error;
    return Dynamic::fromJson(text.str(), &error);
}
