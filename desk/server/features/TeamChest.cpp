#include "desk/server/features/TeamChest.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include <algorithm>

// The team chest comes for some days of each round. The game reports the player's tasks and the tokens; while he is away,
// the others go on filling chests.

namespace {

constexpr int CAMPAIGN = 1, DAY = 86400;
constexpr int TOKENS_AN_HOUR = 6; // of the others
constexpr int FIRST_TASKS[] = {1, 4, 12};
constexpr int FIRST_MAIL = 11; // in the table of mails

int getBegin() { return int(Seasons::findWeek("team_chest").start); }
int getLength() { return int(Seasons::findWeek("team_chest").end) - getBegin(); }

Dynamic beginTasks() {
    Dynamic tasks = Dynamic::array();
    for (int id : FIRST_TASKS) tasks.push(Dynamic::object({{"def_id", id}, {"id", id}, {"progress", 0}}));
    return tasks;
}

/// The others go on while he is away, no further than the event's end. Who is alone has nobody who does.
void addOthers(Player& player) {
    Dynamic chest = player.part("team_chest");
    if (!chest.has("begin")) return;
    int hours = (std::min(ServerClock::now(), chest["begin"].toInt() + getLength()) - chest["seen"].toInt()) / 3600;
    if (hours < 1) return;
    int tokens = player.part("team")["members"].size() > 0 ? hours * TOKENS_AN_HOUR : 0;
    chest.set("seen", chest["seen"].toInt() + hours * 3600).set("map_tokens", chest["map_tokens"].toInt() + tokens);
}

/// Each round has its own.
std::string getMailId(const Dynamic& chest, int full) {
    return std::to_string(chest["begin"].toInt() / 3600 * 10 + full);
}

void addMails(Player& player) {
    Dynamic chest = player.part("team_chest");
    if (!chest.has("mails")) chest.set("mails", Dynamic::array());
    int full = 0, left = chest["map_tokens"].toInt();
    for (int id : Tables::getList("team_chests", CAMPAIGN, "chests")) {
        int tokens = Tables::getInt("team_chests_chests", id, "map_tokens");
        if ((left -= tokens > 0 ? tokens : TeamChestChestsLoaderCSV::USUAL_MAP_TOKENS) < 0) return;
        std::string mailId = getMailId(chest, ++full);
        std::vector<Dynamic> known = chest["mails"].items();
        if (std::ranges::none_of(known, [&](const Dynamic& mail) { return mail["num_id"].toText() == mailId; }))
            chest["mails"].push(Dynamic::object({{"num_id", mailId}, {"def_id", FIRST_MAIL + full - 1}}));
    }
}

/// Chests of the last round that he has emptied are forgotten, all others wait for him.
void beginRound(Player& player) {
    Dynamic chest = player.part("team_chest"), mails = Dynamic::array();
    for (const Dynamic& mail : chest["mails"].items())
        if (!player.part("mails")[mail["num_id"].toText()]["is_reward_claimed"].toBool()) mails.push(mail);
    chest.set("begin", getBegin())
        .set("seen", std::max(ServerClock::now(), getBegin()))
        .set("map_tokens", 0)
        .set("tasks", beginTasks())
        .set("mails", mails);
}

const ServerFeature teamChest({
    .profile =
        [](Player& player, Dynamic& profile) {
            TeamChest::getMails(player); // of the last round, too
            // The day before too: whoever plays at midnight begins at midnight.
            if (ServerClock::now() < getBegin() - DAY || ServerClock::now() >= getBegin() + getLength()) return;
            Dynamic chest = player.part("team_chest");
            if (chest["begin"].toInt() != getBegin()) beginRound(player);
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

Dynamic TeamChest::getMails(Player& player) {
    addOthers(player);
    addMails(player);
    return player.part("team_chest")["mails"];
}
