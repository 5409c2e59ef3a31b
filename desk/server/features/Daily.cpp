#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include <cmath>

namespace {

/// The time zone of his calendar. Who travels keeps it for a week: at each hour it is midnight somewhere.
int getZone(Player& player) {
    constexpr int WEEK = 7 * 86400;
    Dynamic daily = player.part("daily");
    int zone = player.state["time_zone"].toInt();
    if (daily["zone"].toInt() != zone && ServerClock::now() - daily["moved"].toInt() > WEEK)
        daily.set("zone", zone).set("moved", ServerClock::now());
    return daily["zone"].toInt();
}

/// Of the player's own calendar.
int today(Player& player) { return int((ServerClock::now() + getZone(player)) / 86400); }

/// Once he has done all, the set begins anew on the next day.
void renewTasks(Player& player) {
    const Dynamic tasks = player.state["daily_task"], done = player.part("daily")["done"];
    if (!tasks.isObject() || tasks["def_id"].toInt() || done["day"].toInt() == today(player)) return;
    player.state.set(
        "daily_task",
        Dynamic::object(
            {{"def_id", done["id"].toInt(1)}, {"tokens", 0}, {"claimed_rewards", ""}, {"tasks", Dynamic::array()}}));
}

} // namespace

/// Which daily present the player took last, when and in which time zone; and his daily tasks, as the game reports them.
static const ServerFeature daily({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic stored = player.part("daily");
            profile.set("dr_id", stored["id"].toInt())
                .set("dr_time", stored["time"].toDouble())
                .set("dr_tz_offset", getZone(player));
            renewTasks(player);
            if (player.state.has("daily_task")) profile.set("daily_task", player.state["daily_task"]);
        },
    .actions = {{"confirm_daily_reward",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     player.part("daily").set("id", task.number("dr_id")).set("time", ServerClock::now());
                 }},
                {"desk_daily_tasks",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     std::string error;
                     int before = player.state["daily_task"]["def_id"].toInt();
                     player.state.set("daily_task", Dynamic::fromJson(task.text("state"), &error));
                     if (before && !player.state["daily_task"]["def_id"].toInt())
                         player.part("daily").set("done", Dynamic::object({{"id", before}, {"day", today(player)}}));
                 }}},
});
