#include "desk/server/Seasons.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "desk/server/ServerClock.h"
#include "desk/server/Tables.h"
#include "game/backend/records/ItemType.h"

namespace {

constexpr int DAY = 86400, SHIFT = 3; // days by which a round had begun before 1970: on a Monday
constexpr const char* ROUND = "round"; // of the player's last login

double roundOf(double seconds) {
    int64_t day = int64_t(seconds) / DAY;
    return double(day - (day + SHIFT) % Seasons::DAYS) * DAY;
}

Seasons::Span readSpan(const std::string& table, int id, const std::string& end, double longer = 0) {
    auto time = [&](const std::string& column) { return Dynamic(Tables::getText(table, id, column)).toDouble(); };
    double now = ServerClock::utcSeconds(), start = time("start"), last = time(end) + longer;
    return {id, start, last, start <= now && now < last};
}

/// Takes out the entries of an object that bear these numbers.
void removeFrom(const Dynamic& object, const std::vector<int>& ids) {
    for (int id : ids)
        if (object.isObject()) object.remove(std::to_string(id));
}

template<class Belongs> void removeIf(const Dynamic& parent, const char* list, const Belongs& belongs) {
    if (!parent[list].isArray()) return;
    Dynamic left = Dynamic::array();
    for (const Dynamic& entry : parent[list].items())
        if (!belongs(entry)) left.push(entry);
    parent.set(list, left);
}

} // namespace

double Seasons::getBegin() { return roundOf(ServerClock::utcSeconds()); }

// When

Seasons::Span Seasons::findEvent(const std::string& column, int id, bool withShop) {
    Span found;
    for (int event : id ? Tables::findRows("events", column, id) : std::vector<int>())
        if (!found.isRunning)
            found = readSpan("events", event, "end", withShop ? Tables::getInt("events", event, "sale_end") * DAY : 0);
    return found;
}

Seasons::Span Seasons::findWeek(const std::string& type) {
    for (int week : Tables::getIds("special_weeks"))
        if (Tables::getText("special_weeks", week, "type") == type) return readSpan("special_weeks", week, "finish");
    return {};
}

Seasons::Span Seasons::findStoryPass(int pass) {
    for (int time : Tables::findRows("main_story_passs", "game_pass_id", pass))
        return readSpan("main_story_passs", time, "end");
    return {};
}

// Whose

int Seasons::getRegion(Player& player, int event) {
    for (const Dynamic& begun : player.part("events")["events_region"]["item"].items())
        if (begun["event_id"].toInt() == event && begun["region_id"].toInt()) return begun["region_id"].toInt();
    return player.profile["region"].toInt(1);
}

std::vector<int> Seasons::getMines(int event) {
    std::vector<int> mines = Tables::getList("events", event, "locations");
    if (int tower = Tables::getInt("events", event, "tower_id"))
        for (int mine : Tables::findRows("locations/locations_1", "tower_id", tower)) mines.push_back(mine);
    return mines;
}

int Seasons::getTicket(int event) {
    for (int contract : Tables::findRows("global_contracts", "event_id", event))
        for (int island : Tables::getList("global_contracts", contract, "regions"))
            return Tables::getInt("global_contracts_regions", island, "ticket_material_id");
    return 0;
}

bool Seasons::isNewRound(Player& player) {
    double last = player.profile["last_action"].toDouble(ServerClock::utcSeconds()); // who is new has nothing yet
    return player.state[ROUND].toDouble(roundOf(last)) < getBegin();
}

void Seasons::begin(Player& player) {
    bool isNew = isNewRound(player);
    player.state.set(ROUND, getBegin());
    if (!isNew) return;
    for (int event : Tables::getIds("events"))
        if (!Tables::getInt("events", event, "premium")) forget(player, event);
    for (int week : Tables::getIds("special_weeks"))
        removeFrom(player.part("mails"), Tables::findRows("mails", "special_week_id", week));
    for (const char* counted : {"tower", "contract", "cooking", "crafting"}) player.state.remove(counted);
    player.part("bought").remove("special"); // offers of a week
    for (const char* list : {"bought_tiers", "viewed_tiers"}) player.profile.remove(list);
}

void Seasons::forget(Player& player, int event) {
    const std::vector<int> quests = Tables::getList("events", event, "quests"),
                           collections = Tables::getList("events", event, "collections"),
                           achievements = Tables::findRows("achievements", "event_id", event);
    Dynamic goods = player.part("goods");
    removeFrom(player.part("mines"), getMines(event));
    if (contains(getMines(event), player.profile["loc_id"].toInt()))
        player.profile.set("loc_id", 0); // see LastMine.cpp
    removeFrom(player.part("mails"), Tables::findRows("mails", "event_id", event)); // he is told again
    removeFrom(player.part("bought")["standard"], Tables::findRows("sales", "event_id", event));
    removeFrom(goods["token"], Tables::findRows("tokens", "event_id", event));
    for (int collection : collections)
        removeFrom(goods["artifact"], Tables::getList("collections", collection, "pieces"));
    removeFrom(player.state["treasures_taken"], collections);
    removeFrom(goods["material"], {getTicket(event)}); // other materials stay: its shop takes them the next time
    if (Tables::getInt("events", event, "tower_id")) removeFrom(goods["material"], {ItemId::TOWER_MATERIAL_CROWN});

    removeIf(player.state, "quests_active",
             [&](const Dynamic& quest) { return contains(quests, quest["def_id"].toInt()); });
    removeIf(player.state, "quests_finished", [&](const Dynamic& quest) { return contains(quests, quest.toInt()); });
    removeIf(player.part("events")["events_region"], "item",
             [event](const Dynamic& begun) { return begun["event_id"].toInt() == event; });
    std::string left;
    for (const std::string& entry : split(player.state["achievements"].toText(), ",")) // "41:2:25:1:0"
        if (!entry.empty() && !contains(achievements, Dynamic(entry.substr(0, entry.find(':'))).toInt()))
            left += entry + ",";
    player.state.set("achievements", left);
}
