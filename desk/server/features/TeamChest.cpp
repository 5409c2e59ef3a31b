#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <algorithm>

// The team chest comes on the fifth day of each round of four weeks and stays for five (see CdnFolder). The game reports
// the player's tasks and the tokens; while he is away, the others go on filling chests.

namespace {

constexpr int DAY = 86400, ROUND = 28 * DAY, SHIFT = 3 * DAY, BEGIN = 4 * DAY, LENGTH = 5 * DAY;
constexpr int TOKENS_AN_HOUR = 3; // of the others
constexpr int CHESTS[] = {40, 70, 110, 160, 220, 300}; // as in the table
constexpr int FIRST_TASKS[] = {1, 4, 12};

int now() { return int(ServerClock::utcMilliseconds() / 1000); }
int getBegin() { return now() - int((ServerClock::utcMilliseconds() / 1000 + SHIFT) % ROUND) + BEGIN; }

Dynamic beginTasks() {
    Dynamic tasks = Dynamic::array();
    for (int id : FIRST_TASKS) tasks.push(Dynamic::object({{"def_id", id}, {"id", id}, {"progress", 0}}));
    return tasks;
}

void addOthers(Dynamic chest) {
    int hours = (now() - chest["seen"].toInt()) / 3600;
    if (hours < 1) return;
    chest.set("seen", chest["seen"].toInt() + hours * 3600)
        .set("map_tokens", chest["map_tokens"].toInt() + hours * TOKENS_AN_HOUR);
}

/// What is in full chests comes by mail (see News.cpp).
void countFull(Dynamic chest) {
    int full = 0, left = chest["map_tokens"].toInt();
    for (int size : CHESTS)
        if ((left -= size) >= 0) ++full;
    chest.set("full", full);
}

const ServerFeature teamChest({
    .profile =
        [](Player& player, Dynamic& profile) {
            // The day before too: whoever plays at midnight begins at midnight.
            if (now() < getBegin() - DAY || now() >= getBegin() + LENGTH) return;
            Dynamic chest = player.part("team_chest");
            if (chest["begin"].toInt() != getBegin())
                chest.set("begin", getBegin())
                    .set("seen", std::max(now(), getBegin()))
                    .set("map_tokens", 0)
                    .set("tasks", beginTasks());
            if (player.part("team").has("id")) addOthers(chest);
            else chest.set("seen", std::max(now(), getBegin()));
            countFull(chest);
            profile.set("team_chest", Dynamic::object({{"map_tokens", chest["map_tokens"]},
                                                       {"tasks", Dynamic::object({{"item", chest["tasks"]}})}}));
        },
    .actions = {{"desk_team_chest",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     std::string error;
                     Dynamic chest = player.part("team_chest");
                     chest.set("map_tokens", task.number("map_tokens"))
                         .set("tasks", Dynamic::fromJson(task.text("tasks"), &error));
                 }}},
});

} // namespace
