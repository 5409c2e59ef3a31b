#include "base/Text.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "game/backend/records/ItemType.h"

namespace {

/// The game leaves out those of events that rest: they stay as they were.
std::string addResting(const std::string& before, const std::string& reported) {
    std::string list = reported;
    for (const std::string& entry : split(before, ",")) {
        std::string id = entry.substr(0, entry.find(':') + 1); // "41:"
        if (!id.empty() && !contains("," + reported, "," + id)) list += entry + ",";
    }
    return list;
}

/// "41:2:25:0:0" is an achievement: the level that he has reached, how far he is, and whether he has claimed it.
void payLevels(const std::vector<std::string>& parts, Leftovers::Rewards& rewards) {
    int progress = Dynamic(parts[2]).toInt();
    for (int level : Tables::getList("achievements", Dynamic(parts[0]).toInt(), "levels")) {
        if (Tables::getInt("achievements_levels", level, "level_id") < Dynamic(parts[1]).toInt()) continue;
        if ((progress -= Tables::getInt("achievements_levels", level, "amount")) < 0) break;
        for (int row : Tables::getList("achievements_levels", level, "reward"))
            if (std::string type = Tables::getText("achievements_levels_reward", row, "type");
                type != ItemType::TOKEN && type != ItemType::EVENTPASS_XP) // its doors are shut, its pass is over
                rewards.add("achievements_levels_reward", row);
    }
}

/// Those of events wait in the museum until the event begins anew.
void payWhatIsLeft(Player& player, Leftovers& left) {
    if (!Seasons::isNewRound(player)) return;
    for (const std::string& entry : split(player.state["achievements"].toText(), ",")) {
        std::vector<std::string> parts = split(entry, ":");
        if (parts.size() != 5 || parts[3] != "0" || parts[4] != "0") continue;
        int event = Tables::getInt("achievements", Dynamic(parts[0]).toInt(), "event_id");
        if (event && !Tables::getInt("events", event, "premium")) payLevels(parts, left.of(Leftovers::EVENT, event));
    }
}

} // namespace

/// How far the player is with his achievements, as his game reports it.
static const ServerFeature achievements({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic records = Dynamic::array();
            for (const std::string& entry : split(player.state["achievements"].toText(""), ",")) {
                std::vector<std::string> parts = split(entry, ":");
                if (parts.size() != 5) continue;
                int level = Dynamic(parts[1]).toInt();
                records.push(Dynamic::object({{"def_id", Dynamic(parts[0]).toInt()},
                                              {"level", level},
                                              {"confirmed_level", level - 1},
                                              {"progress", Dynamic(parts[2]).toInt()},
                                              {"confirmed", Dynamic(parts[3]).toInt()},
                                              {"done", Dynamic(parts[4]).toInt()}}));
            }
            profile.set("achievs", records);
        },
    .ended = payWhatIsLeft,
    .actions = {{"desk_achievements",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     player.state.set("achievements",
                                      addResting(player.state["achievements"].toText(""), task.text("list")));
                 }}},
});
