#include "desk/server/KeptFloor.h"
#include "desk/server/MineMaps.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "game/world/mine/Heading.h"
#include <algorithm>
#include <cmath>
#include <map>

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

/// How everybody finds a floor; null: there is none.
Dynamic findPlan(int id, int order) {
    for (const Dynamic& floor : MineMaps::readPlan(id)["floor"].items())
        if (floor["def_id"].toInt() == order) return floor;
    return {};
}

/// What he did without a network may arrive after the mine has been drawn anew, with fewer floors.
KeptFloor floorOf(const Dynamic& mine, int id, int order) {
    std::string key = std::to_string(order);
    Dynamic plan = findPlan(id, order), floors = mine["floors"];
    if (plan.isNull() && floors.has(key)) throw TooLate{};
    if (plan.isNull()) throw Refusal{"There is no floor " + key + " in mine " + std::to_string(id), "DESK2"};
    if (!floors.has(key)) floors.set(key, Dynamic::object({{"dug", 0}}));
    return {floors[key], plan};
}

int currentMine(Player& player) { return player.state["mine"].toInt(); }

KeptFloor currentFloor(Player& player) {
    Dynamic mine = mineOf(player, currentMine(player));
    return floorOf(mine, currentMine(player), mine["floor"].toInt());
}

/// The tiles that he has dug, by floor. What he has cleared stays cleared, also when there is more to dig by now.
std::map<int, int> getProgress(const Dynamic& mine, int id) {
    std::map<int, int> progress;
    Dynamic plan = MineMaps::readPlan(id);
    for (const std::string& order : mine["floors"].keys())
        progress[Dynamic(order).toInt()] = mine["floors"][order]["dug"].toInt();
    if (mine["done"].toInt() && !plan["renews"].toInt())
        for (const Dynamic& floor : plan["floor"].items())
            progress[floor["def_id"].toInt()] = std::max(progress[floor["def_id"].toInt()], floor["tiles"].toInt());
    return progress;
}

void sendFloor(Player& player, Dynamic& result) {
    Dynamic mine = mineOf(player, currentMine(player)), floor = currentFloor(player).toFloor(),
            progress = Dynamic::array();
    for (const std::string& key : floor.keys()) result.set(key, floor[key]);
    for (const auto& [order, dug] : getProgress(mine, currentMine(player)))
        progress.push(Dynamic::object({{"floor", order}, {"progress", dug}}));
    result.set("floor_progress", progress).set("reset_count", mine["reset"].toInt());
}

/// For the tile finder: a floor as the player left it. He knows nothing of those where he wasn't yet.
void tellFloor(Player& player, const ServerTask& task, Dynamic& result) {
    int id = task.number("location_id"), order = task.number("level_order_id");
    Dynamic mine = mineOf(player, id);
    if (!mine["floors"].has(std::to_string(order))) return void(result.set("error", 1));
    Dynamic floor = floorOf(mine, id, order).toFloor();
    for (const std::string& key : floor.keys()) result.set(key, floor[key]);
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

/// Stairs may name the floor and the stairs that they lead to; else these are the next floor's with the same number.
void changeLevel(Player& player, const ServerTask& task, Dynamic& result) {
    Dynamic mine = mineOf(player, currentMine(player)), taken;
    bool down = task.text("direction") == "down";
    for (const Dynamic& stairs : currentFloor(player).toFloor()[down ? "exits" : "entrances"].items())
        if (stairs["def_id"].toInt() == task.number("exit_id")) taken = stairs;
    int named = taken["floor_id"].toInt(), other = named ? taken["order_id"].toInt() : task.number("exit_id");
    mine.set("floor", named ? named : mine["floor"].toInt() + (down ? 1 : -1));
    KeptFloor floor = currentFloor(player);
    for (const Dynamic& stairs : floor.toFloor()[down ? "entrances" : "exits"].items())
        if (stairs["def_id"].toInt() == other) {
            floor.stand(stairs["row"].toInt(), stairs["column"].toInt());
            floor.uncoverRoom(stairs["row"].toInt(), stairs["column"].toInt());
        }
    sendFloor(player, result);
}

/// Where he stands is where he did the last thing, or where a teleport has brought him: there the next start finds him.
void follow(Player& player, const ServerTask& task, Dynamic&) {
    bool isAway = !task.text("target_row").empty();
    currentFloor(player).stand(task.number(isAway ? "target_row" : "cur_row"),
                               task.number(isAway ? "target_column" : "cur_column"));
}

/// All that there is to dig in it has gone; a mine that renews has one floor at a time.
bool isAllDug(const Dynamic& mine, const Dynamic& plan) {
    int dug = 0;
    for (const Dynamic& floor : mine["floors"].items()) dug += floor["dug"].toInt();
    return dug >=
           (plan["renews"].toInt() ? plan["floor"][mine["floor"].toInt() - 1]["tiles"] : plan["progress"]).toInt();
}

/// Other features wait for the last tile. Who has cleared a mine has, also when its map grows.
void finish(Player& player, int id, Dynamic& result) {
    Dynamic mine = mineOf(player, id);
    if (mine["done"].toInt() || !isAllDug(mine, MineMaps::readPlan(id))) return;
    mine.set("done", std::floor(ServerClock::utcSeconds()));
    ServerFeature::apply(player, {"mine_done", {{"loc_id", std::to_string(id)}}}, result);
}

void dig(Player& player, const ServerTask& task, Dynamic& result) {
    follow(player, task, result);
    KeptFloor floor = currentFloor(player);
    if (!floor.dig(task.number("row"), task.number("column"))) return;
    Dynamic mine = mineOf(player, currentMine(player));
    mine["floors"][mine["floor"].toText()].set("dug", floor.countDug());
    finish(player, currentMine(player), result);
}

/// Among what it tells is ground that a switch has brought, and that he has dug since.
void keepFloor(Player& player, const ServerTask& task, Dynamic& result) {
    std::string error;
    int id = task.number("loc_id");
    Dynamic mine = mineOf(player, id);
    KeptFloor floor = floorOf(mine, id, task.number("level"));
    floor.follow(Dynamic::fromJson(task.text("floor"), &error));
    mine["floors"][task.text("level")].set("dug", floor.countDug());
    finish(player, id, result);
}

void leave(Player& player, const ServerTask& task, Dynamic&) {
    floorOf(mineOf(player, task.number("loc_id")), task.number("loc_id"), task.number("level"))
        .stand(task.number("cur_row"), task.number("cur_column"));
}

/// Who pushes a thing stands where it was; who pulls it has made room for it.
void followThing(Player& player, const ServerTask& task, Dynamic&) {
    Heading way = headingOf(task.text("direction"));
    int steps = task.text("type") == "pull" ? 2 : 0;
    currentFloor(player).stand(task.number("row") + dy(way) * steps, task.number("column") + dx(way) * steps);
}

/// A solved puzzle is gone until the mine is new again. Testers play one anywhere.
void solvePuzzle(Player& player, const ServerTask& task, Dynamic&) {
    if (!currentMine(player)) return;
    currentFloor(player).solve(task.number("minigame_def"));
}

/// Its map may have been drawn anew since he was there. What had been left of it may have gone: then there is one tile
/// for him to finish it with.
void keepUp(Player& player, const Dynamic& mine, int id) {
    Dynamic plan = MineMaps::readPlan(id), floors = mine["floors"];
    if (plan.isNull()) return;
    for (const std::string& order : floors.keys()) {
        if (findPlan(id, Dynamic(order).toInt()).isNull()) {
            floors.remove(order);
            continue;
        }
        KeptFloor floor = floorOf(mine, id, Dynamic(order).toInt());
        Dynamic tokens = player.part("goods")["token"];
        for (const std::string& key : floor.takeBackKeys()) tokens.set(key, tokens[key].toInt() + 1);
        floor.layKeys(tokens);
        floors[order].set("dug", floor.countDug());
    }
    if (findPlan(id, mine["floor"].toInt()).isNull()) mine.set("floor", 1);
    if (mine["done"].toInt() || !floors.size() || !isAllDug(mine, plan)) return;
    int last = Dynamic(floors.keys().back()).toInt();
    KeptFloor floor = floorOf(mine, id, last);
    floor.leaveOne();
    floors[std::to_string(last)].set("dug", floor.countDug());
}

/// Before the profile tells what he owns.
void keepAllUp(Player& player, Leftovers&) {
    Dynamic mines = player.part("mines");
    for (const std::string& key : mines.keys()) keepUp(player, mines[key], Dynamic(key).toInt());
}

void addProgress(Player& player, Dynamic& profile) {
    Dynamic all = Dynamic::array(), mines = player.part("mines");
    for (const std::string& key : mines.keys()) {
        int id = Dynamic(key).toInt(), dug = 0;
        Dynamic mine = mines[key], floors = Dynamic::array();
        for (const auto& [order, tiles] : getProgress(mine, id)) {
            floors.push(Dynamic::object({{"level", order}, {"progress", tiles}}));
            dug += tiles;
        }
        all.push(Dynamic::object({{"id", id},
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
    .ended = keepAllUp,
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
