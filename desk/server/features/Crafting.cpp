#include "base/Lists.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>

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

void payWhatIsLeft(Player& player, Leftovers& left) {
    Seasons::Span span = Seasons::findEvent("crafting_event_id", EVENT);
    if (!Seasons::isOver(player, span)) return;
    const Dynamic record = player.part("crafting");
    int reached = record["progress"].toInt() / std::max(1, Tables::getInt("crafting_events", EVENT, "reward_step"));
    left.of(Leftovers::FAIR, span.id)
        .add(Tables::getText("crafting_events", EVENT, "reward_object_type"),
             Tables::getInt("crafting_events", EVENT, "reward_object_id"),
             Tables::getInt("crafting_events", EVENT, "reward_amount") * (reached - record["claimed"].toInt()));
    player.state.set("crafting", Dynamic::object());
}

void addProgress(Player& player, Dynamic& profile) {
    Dynamic event = player.part("crafting");
    profile.set("crafting_event_id", EVENT)
        .set("crafting_event_progress", event["progress"].toInt())
        .set("crafting_event_claimed_rewards", event["claimed"].toInt());
}

} // namespace

static const ServerFeature crafting({.profile = addProgress,
                                     .ended = payWhatIsLeft,
                                     .actions = {{"mine_done", count}, {"claim_crafting_reward", claim}}});
