#include "desk/server/features/Tower.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <cmath>

/// How far the player is in the tower (the Ledger tells), and others who climb it too, faster or slower.
namespace {

constexpr double DAY = 86400;

struct Climber {
    const char *name, *team;
    double crownsADay;
};
constexpr Climber CLIMBERS[] = {{"Greta", "Mole Patrol", 4.6},
                                {"Bosun Bill", "Deep Six", 4.2},
                                {"Anouk", "Mole Patrol", 3.9},
                                {"Rocky", "", 3.6},
                                {"Miss Pick", "The Lanterns", 3.3},
                                {"Otto", "Deep Six", 3.1},
                                {"Juna", "The Lanterns", 2.8},
                                {"Old Finn", "", 2.6},
                                {"Pepper", "Gold Fever", 2.3},
                                {"Hilde", "Gold Fever", 2.0},
                                {"Marek", "Mole Patrol", 1.8},
                                {"Tinka", "", 1.5},
                                {"Sir Digalot", "Deep Six", 1.3},
                                {"Wanda", "The Lanterns", 1.1},
                                {"Bruno", "Gold Fever", 0.9},
                                {"Lumi", "", 0.7},
                                {"Cobb", "", 0.5},
                                {"Nell", "Gold Fever", 0.3}};
constexpr int MOST = 24; // crowns in the tower

constexpr const char* CROWNS[] = {"exit_point_flag_acquired_at", "hidden_flag_acquired_at",
                                  "full_clear_flag_acquired_at"}; // of a floor

int countCrownsOn(const Dynamic& floor) {
    return int(std::ranges::count_if(CROWNS, [&](const char* crown) { return floor.has(crown); }));
}

int countCrowns(const Dynamic& tower) {
    int count = 0;
    for (const Dynamic& floor : tower["unlocked_tower_floors"].items()) count += countCrownsOn(floor);
    return count;
}

/// From now on the tower is open to him, with an energy of its own.
void begin(Player& player, const Dynamic& tower) {
    player.commands.emplace_back("Tower:Activate", Dynamic::object({{"definition_id", tower["tower_id"]},
                                                                    {"ends_at", tower["ends_at"]},
                                                                    {"activated_at", tower["activated_at"]}}));
    player.commands.emplace_back("Energy:Create", tower["energy"]);
}

struct Entry {
    std::string id, name, team;
    int crowns, position = 0; // who has as many shares a place
};

/// The others climb from the day on which the tower opens, whenever the player comes. It may be that of the last round.
std::vector<Entry> rankAll(Player& player) {
    Dynamic tower = player.part("tower")["state"];
    Seasons::Span event = Seasons::findEvent("tower_id", tower["tower_id"].toInt());
    double end = tower["ends_at"].toDouble(),
           days = (std::min(ServerClock::utcSeconds(), end) - (end - (event.end - event.start))) / DAY;
    std::vector<Entry> all{{player.id, player.state["team_member"]["name"].toText(), "", countCrowns(tower)}};
    if (all[0].name.empty()) all[0].name = Tables::translate(player.profile["lang"].toText(), "GUI3368");
    for (const Climber& other : CLIMBERS)
        all.push_back({"c" + std::to_string(all.size()), other.name, other.team,
                       std::min(MOST, 1 + int(days * other.crownsADay))});
    std::stable_sort(all.begin(), all.end(), [](const Entry& a, const Entry& b) { return a.crowns > b.crowns; });
    int position = 0, last = -1;
    for (Entry& entry : all) {
        if (entry.crowns != last) {
            ++position;
            last = entry.crowns;
        }
        entry.position = position;
    }
    return all;
}

void showBest(Player& player, const ServerCall& call, Dynamic& reply) {
    if (!countCrowns(player.part("tower")["state"])) throw Refusal{"The player has no crown", "10403"};
    Dynamic progresses = Dynamic::array();
    for (const Entry& entry : rankAll(player))
        progresses.push(Dynamic::object(
            {{"player_id", entry.id},
             {"position", entry.position},
             {"team_name", entry.team},
             {"player_name", entry.name},
             {"progress", entry.crowns},
             {"is_reward_claimed", entry.id == player.id && player.part("tower")["claimed"].toBool()}}));
    reply.set("leaderboard_id", call.text("leaderboard_id")).set("progresses", progresses);
}

/// The best win something.
void payWhatIsLeft(Player& player, Leftovers& left) {
    const Dynamic tower = player.part("tower");
    Seasons::Span span = Seasons::findEvent("tower_id", tower["state"]["tower_id"].toInt(), true);
    if (!Seasons::isOver(player, span) || tower["claimed"].toBool() || !countCrowns(tower["state"])) return;
    const std::vector<Entry> all = rankAll(player);
    const int place = std::ranges::find(all, player.id, &Entry::id)->position;
    for (int row : Tables::getList("leaderboards", Tables::getInt("events", span.id, "leaderboard_id"), "positions"))
        if (Tables::getInt("leaderboards_positions", row, "position") == place)
            for (int prize : Tables::getList("leaderboards_positions", row, "rewards"))
                left.of(Leftovers::EVENT, span.id).add("leaderboards_positions_rewards", prize);
    tower.set("claimed", true);
}

} // namespace

bool Tower::isOpen(Player& player, int floor) {
    for (const Dynamic& reached : player.part("tower")["state"]["unlocked_tower_floors"].items())
        if (reached["floor_level"].toInt() == floor) return countCrownsOn(reached) < int(std::size(CROWNS));
    return false;
}

static const ServerFeature tower({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic tower = player.part("tower")["state"];
            if (tower.isObject() && Seasons::findEvent("tower_id", tower["tower_id"].toInt(), true).isRunning)
                profile.set("tower", tower).set("energy", Dynamic::array({tower["energy"]}));
            else player.part("tower").set("state", Dynamic()).set("claimed", false);
        },
    .ended = payWhatIsLeft,
    .actions = {{"desk_tower",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     std::string error;
                     Dynamic state = Dynamic::fromJson(task.text("state"), &error);
                     if (!error.empty()) return;
                     state["energy"].set("last_regen_at", Dynamic(task.text("at")).toDouble());
                     if (!player.part("tower")["state"].isObject() && !countCrowns(state)) begin(player, state);
                     player.part("tower").set("state", state);
                 }},
                {"Leaderboard:ClaimReward",
                 [](Player& player, const ServerTask&, Dynamic&) { player.part("tower").set("claimed", true); }}},
    .calls = {{"query/get-leaderboard-table", showBest}},
});
