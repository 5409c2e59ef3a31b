#include "base/Lists.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"

/// The crafting event: how many of its mines were finished, and how many rewards that paid. What is made in its workshop is
/// kept with the camp's production.
namespace {

constexpr int EVENT = 1;

void count(Player& player, const ServerTask& task, Dynamic&) {
    int event = Seasons::findEvent("crafting_event_id", EVENT).id;
    if (contains(Seasons::getMines(event), task.number("loc_id")))
        player.part("crafting").set("progress", player.part("crafting")["progress"].toInt() + 1);
}

void claim(Player& player, const ServerTask& task, Dynamic&) {
    Dynamic event = player.part("crafting");
    int level = task.number("level");
    if (level != event["claimed"].toInt() + 1 ||
        event["progress"].toInt() < level * Tables::getInt("crafting_events", EVENT, "reward_step"))
        throw Refusal{"This reward isn't ready", "DESK3"};
    event.set("claimed", level);
}

void addProgress(Player& player, Dynamic& profile) {
    Dynamic event = player.part("crafting");
    profile.set("crafting_event_id", EVENT)
        .set("crafting_event_progress", event["progress"].toInt())
        .set("crafting_event_claimed_rewards", event["claimed"].toInt());
}

} // namespace

static const ServerFeature crafting({.profile = addProgress,
                                     .actions = {{"mine_done", count}, {"claim_crafting_reward", claim}}});
