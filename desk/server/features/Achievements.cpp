#include "base/Text.h"
#include "desk/server/ServerFeature.h"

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
    .actions = {{"desk_achievements", [](Player& player, const ServerTask& task,
                                         Dynamic&) { player.state.set("achievements", task.text("list")); }}},
});
