#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <cmath>

/// Which daily present the player took last, and when; and his daily tasks, as the game reports them.
static const ServerFeature daily({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic stored = player.part("daily");
            profile.set("dr_id", stored["id"].toInt()).set("dr_time", stored["time"].toDouble()).set("dr_tz_offset", 0);
            if (player.state.has("daily_task")) profile.set("daily_task", player.state["daily_task"]);
        },
    .actions =
        {{"confirm_daily_reward",
          [](Player& player, const ServerTask& task, Dynamic&) {
              player.part("daily").set("id", task.number("dr_id")).set("time", std::floor(ServerClock::utcSeconds()));
          }},
         {"desk_daily_tasks",
          [](Player& player, const ServerTask& task, Dynamic&) {
              std::string error;
              player.state.set("daily_task", Dynamic::fromJson(task.text("state"), &error));
          }}},
});
