#include "base/Text.h"
#include "desk/server/ServerFeature.h"

/// The game leaves out those of events that rest: they stay as they were.
static std::string addResting(const std::string& before, const std::string& reported) {
    std::string list = reported;
    for (const std::string& entry : split(before, ",")) {
        std::string id = entry.substr(0, entry.find(':') + 1); // "41:"
        if (!id.empty() && !contains("," + reported, "," + id)) list += entry + ",";
    }
    return list;
}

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
    .actions = {{"desk_achievements",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     player.state.set("achievements",
                                      addResting(player.state["achievements"].toText(""), task.text("list")));
                 }}},
});
