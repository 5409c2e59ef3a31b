#include "base/Text.h"
#include "desk/server/MineMaps.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "game/world/mine/Heading.h"
#include <cmath>

// Mines as each player left them. The game tells what was dug tile by tile, and all the rest of a floor by "desk_floor"
// (see FloorLedger).

namespace {

/// A player's record of a location: where he is, and its floors as he left them.
Dynamic mineOf(Player& player, int id) {
    Dynamic mines = player.part("mines");
    std::string key = std::to_string(id);
    if (!mines.has(key))
        mines.set(key, Dynamic::object({{"floor", 1}, {"floors", Dynamic::object()}, {"reset", 0}, {"done", 0}}));
    return mines[key];
}

Dynamic floorOf(const Dynamic& mine, int id, int order) {
    std::string key = std::to_string(order);
    Dynamic floors = mine["floors"];
    if (!floors.has(key)) {
        Dynamic begin;
        for (const Dynamic& floor : MineMaps::readPlan(id)["floor"].items())
            if (floor["def_id"].toInt() == order) begin = floor["start"];
        if (!begin.isObject()) throw Refusal{"There is no floor " + key + " in mine " + std::to_string(id), "DESK2"};
        floors.set(key, begin.set("dug", 0));
    }
    return floors[key];
}

int currentMine(Player& player) { return player.state["mine"].toInt(); }

Dynamic currentFloor(Player& player) {
    Dynamic mine = mineOf(player, currentMine(player));
    return floorOf(mine, currentMine(player), mine["floor"].toInt());
}

void sendFloor(Player& player, Dynamic& result) {
    Dynamic mine = mineOf(player, currentMine(player)), floor = currentFloor(player), progress = Dynamic::array();
    for (const std::string& key : floor.keys()) result.set(key, floor[key]);
    for (const std::string& order : mine["floors"].keys())
        progress.push(
            Dynamic::object({{"floor", Dynamic(order).toInt()}, {"progress", mine["floors"][order]["dug"].toInt()}}));
    result.set("floor_progress", progress).set("reset_count", mine["reset"].toInt());
}

/// For the tile finder: a floor as the player left it. He knows nothing of those where he wasn't yet.
void tellFloor(Player& player, const ServerTask& task, Dynamic& result) {
    Dynamic floors = mineOf(player, task.number("location_id"))["floors"];
    std::string order = std::to_string(task.number("level_order_id"));
    if (!floors.has(order)) return void(result.set("error", 1));
    for (const std::string& key : floors[order].keys()) result.set(key, floors[order][key]);
}

/// Floors of a mine that renews by itself take turns.
void renew(const Dynamic& mine, int id) {
    Dynamic plan = MineMaps::readPlan(id);
    int reset = mine["reset"].toInt() + 1, floors = plan["renews"].toInt() ? int(plan["floor"].items().size()) : 1;
    mine.set("floor", 1 + reset % std::max(1, floors)).set("floors", Dynamic::object());
    mine.set("reset", reset).set("done", 0);
}

void enter(Player& player, const ServerTask& task, Dynamic& result) {
    player.state.set("mine", task.number("loc_id"));
    Dynamic mine = mineOf(player, currentMine(player));
    if (mine["done"].toInt() && MineMaps::readPlan(currentMine(player))["renews"].toInt())
        renew(mine, currentMine(player)); // the game waits until it may
    sendFloor(player, result);
}

/// Who comes by stairs into the dark sees the room that he stands in.
void uncoverArrival(const Dynamic& floor) {
    std::vector<std::string> tiles = split(floor["tiles"].toText(), ";");
    int columns = floor["columns"].toInt();
    std::vector<int> dark{floor["cur_row"].toInt() * columns + floor["cur_column"].toInt()};
    while (!dark.empty()) {
        int index = dark.back();
        dark.pop_back();
        if (index < 0 || index >= int(tiles.size()) || tiles[size_t(index)].back() != '0') continue;
        tiles[size_t(index)].back() = '1';
        for (int step : {1, -1, columns, -columns}) dark.push_back(index + step);
    }
    floor.set("tiles", join(tiles, ";"));
}

/// Stairs may name the floor and the stairs that they lead to; else these are the next floor's with the same number.
void changeLevel(Player& player, const ServerTask& task, Dynamic& result) {
    Dynamic mine = mineOf(player, currentMine(player)), taken;
    bool down = task.text("direction") == "down";
    for (const Dynamic& stairs : currentFloor(player)[down ? "exits" : "entrances"].items())
        if (stairs["def_id"].toInt() == task.number("exit_id")) taken = stairs;
    int named = taken["floor_id"].toInt(), other = named ? taken["order_id"].toInt() : task.number("exit_id");
    mine.set("floor", named ? named : mine["floor"].toInt() + (down ? 1 : -1));
    Dynamic floor = currentFloor(player);
    for (const Dynamic& stairs : floor[down ? "entrances" : "exits"].items())
        if (stairs["def_id"].toInt() == other) floor.set("cur_row", stairs["row"]).set("cur_column", stairs["column"]);
    uncoverArrival(floor);
    sendFloor(player, result);
}

/// Where he stands is where he did the last thing, or where a teleport has brought him: there the next start finds him.
void follow(Player& player, const ServerTask& task, Dynamic&) {
    bool isAway = !task.text("target_row").empty();
    currentFloor(player)
        .set("cur_row", task.number(isAway ? "target_row" : "cur_row"))
        .set("cur_column", task.number(isAway ? "target_column" : "cur_column"));
}

/// A tile is written "kind,status,0,look,visible".
void dig(Player& player, const ServerTask& task, Dynamic& result) {
    follow(player, task, result);
    Dynamic floor = currentFloor(player);
    std::vector<std::string> tiles = split(floor["tiles"].toText(), ";");
    size_t index = size_t(task.number("row") * floor["columns"].toInt() + task.number("column")),
           status = index < tiles.size() ? tiles[index].find(',') + 1 : 0;
    if (!status || tiles[index][status] != '0') return; // dug already
    tiles[index][status] = '2';
    floor.set("tiles", join(tiles, ";")).set("dug", floor["dug"].toInt() + 1);
    Dynamic mine = mineOf(player, currentMine(player)), plan = MineMaps::readPlan(currentMine(player));
    int dug = 0;
    for (const std::string& order : mine["floors"].keys()) dug += mine["floors"][order]["dug"].toInt();
    int all =
        plan["renews"].toInt() ? plan["floor"][mine["floor"].toInt() - 1]["tiles"].toInt() : plan["progress"].toInt();
    if (dug < all) return;
    mine.set("done", std::floor(ServerClock::utcSeconds()));
    // other features wait for that
    ServerFeature::apply(player, {"mine_done", {{"loc_id", std::to_string(currentMine(player))}}}, result);
}

void keepFloor(Player& player, const ServerTask& task, Dynamic&) {
    std::string error;
    Dynamic changed = Dynamic::fromJson(task.text("floor"), &error),
            floor = floorOf(mineOf(player, task.number("loc_id")), task.number("loc_id"), task.number("level"));
    std::vector<std::string> tiles = split(floor["tiles"].toText(), ";");
    std::string visible = changed["visible"].toText();
    for (size_t i = 0; i < std::min(tiles.size(), visible.size()); ++i) tiles[i].back() = visible[i];
    for (const Dynamic& cell : changed["ground"].items()) { // scripts have brought other ground
        std::vector<std::string> fields = split(cell.toText(), ",");
        size_t index = size_t(Dynamic(fields[0]).toInt());
        if (index < tiles.size() && fields.size() == 4)
            tiles[index] = fields[1] + "," + fields[2] + ",0," + fields[3] + "," + tiles[index].back();
    }
    floor.set("tiles", join(tiles, ";"));
    for (const char* key : {"npcs", "beacons", "drags"}) floor.set(key, changed[key]);
}

void leave(Player& player, const ServerTask& task, Dynamic&) {
    Dynamic floor = floorOf(mineOf(player, task.number("loc_id")), task.number("loc_id"), task.number("level"));
    floor.set("cur_row", task.number("cur_row")).set("cur_column", task.number("cur_column"));
}

/// Who pushes a thing stands where it was; who pulls it has made room for it.
void followThing(Player& player, const ServerTask& task, Dynamic&) {
    Heading way = headingOf(task.text("direction"));
    int steps = task.text("type") == "pull" ? 2 : 0;
    currentFloor(player)
        .set("cur_row", task.number("row") + dy(way) * steps)
        .set("cur_column", task.number("column") + dx(way) * steps);
}

/// A solved puzzle is gone until the mine is new again. Testers play one anywhere.
void solvePuzzle(Player& player, const ServerTask& task, Dynamic&) {
    if (!currentMine(player)) return;
    Dynamic floor = currentFloor(player);
    if (!floor.has("minigames")) floor.set("minigames", Dynamic::array());
    floor["minigames"].push(Dynamic::object({{"minigame_def", task.number("minigame_def")}}));
}

void addProgress(Player& player, Dynamic& profile) {
    Dynamic all = Dynamic::array(), mines = player.part("mines");
    for (const std::string& id : mines.keys()) {
        Dynamic mine = mines[id], floors = Dynamic::array();
        int dug = 0;
        for (const std::string& order : mine["floors"].keys()) {
            floors.push(Dynamic::object(
                {{"level", Dynamic(order).toInt()}, {"progress", mine["floors"][order]["dug"].toInt()}}));
            dug += mine["floors"][order]["dug"].toInt();
        }
        all.push(Dynamic::object({{"id", Dynamic(id).toInt()},
                                  {"floors", floors},
                                  {"cmpl", mine["done"].toInt()},
                                  {"prog", dug},
                                  {"lvl", 1},
                                  {"reset", mine["reset"].toInt()}}));
    }
    profile.set("loc_prog", all);
}

} // namespace

static const ServerFeature mines({
    .profile = addProgress,
    .actions = {{"enter_mine", enter},
                {"change_level", changeLevel},
                {"mine", dig},
                {"desk_floor", keepFloor},
                {"use_beacon", follow},
                {"use_teleport", follow},
                {"manipulate_object", follow},
                {"drag_object", followThing},
                {"pick_npc", follow},
                {"pick_child", follow},
                {"leave_mine", leave},
                {"get_floor_data", tellFloor},
                {"Minigame:FinishMinigame", solvePuzzle},
                {"Minigame:SolveAndFinishMinigame", solvePuzzle},
                {"speedup_reset",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     renew(mineOf(player, task.number("loc_id")), task.number("loc_id"));
                 }},
                {"reset", [](Player& player, const ServerTask& task,
                             Dynamic&) { renew(mineOf(player, task.number("loc_id")), task.number("loc_id")); }}},
});
