#include "base/Lists.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/features/Tower.h"
#include "game/backend/loaders/csv_loaders/CraftingEventLoaderCSV.h"

// "Mine" leads to where the player has dug last. Once nobody may dig there any more, it leads back to where he was before.

namespace {

constexpr int FIRST_MINE = 1; // of the game: it is always there
constexpr int REGIONS = 9;
constexpr const char* PLACE = "loc_id";

std::string findTable(int mine) { // each region's mines have their own; "": it has left the game
    for (int region = 0; region < REGIONS; ++region)
        if (std::string table = "locations/locations_" + std::to_string(region);
            !Tables::getText(table, mine, "id").empty())
            return table;
    return "";
}

int findEventOf(int mine) { // 0: it is always there
    for (int event : Tables::getIds("events"))
        if (contains(Seasons::getMines(event), mine)) return event;
    return 0;
}

void enter(Player& player, const ServerTask& task, Dynamic&) {
    int mine = task.number("loc_id");
    player.profile.set(PLACE, mine);
    if (!findEventOf(mine)) player.state.set("lasting_mine", mine);
}

/// Those of the cook-off and of the fair close before the event ends.
double whenMinesClose(Player& player, int event) {
    Seasons::Span span = Seasons::findEvent("id", event);
    double end = span.isRunning ? span.end : 0;
    for (const Dynamic& bought : player.part("events")["events"].items()) // each runs in the player's own time
        if (bought["event"]["def_id"].toInt() == event) end = bought["event"]["finished"].toDouble();
    if (int kitchen = Tables::getInt("events", event, "cooking_event_id"))
        end -= Tables::getInt("cooking_events", kitchen, "event_end_lock_seconds");
    if (Tables::getInt("events", event, "crafting_event_id")) end -= CraftingEventLoaderCSV::PROGRESS_LOCK_DURATION;
    return end;
}

bool isOpen(Player& player, int mine) {
    std::string table = findTable(mine);
    if (table.empty()) return false;
    int event = findEventOf(mine), floor = Tables::getInt(table, mine, "tower_floor");
    return !event ||
           (ServerClock::utcSeconds() < whenMinesClose(player, event) && (!floor || Tower::isOpen(player, floor)));
}

void leaveClosedMine(Player& player, Dynamic&) {
    if (isOpen(player, player.profile[PLACE].toInt(FIRST_MINE))) return;
    int before = player.state["lasting_mine"].toInt();
    player.profile.set(PLACE, isOpen(player, before) ? before : FIRST_MINE);
}

} // namespace

static const ServerFeature lastMine({.profile = leaveClosedMine, .actions = {{"enter_mine", enter}}});
