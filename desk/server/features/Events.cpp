#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/features/Passes.h"
#include <algorithm>

/// His game tells only of the events that he has now.
static void keepRegions(const Dynamic& before, const Dynamic& reported) {
    auto isReported = [&](int event) {
        return std::ranges::any_of(reported["item"].items(),
                                   [event](const Dynamic& one) { return one["event_id"].toInt() == event; });
    };
    for (const Dynamic& begun : before["item"].items())
        if (!isReported(begun["event_id"].toInt())) reported["item"].push(begun);
}

/// Which events the player has bought, until when, the region that he began each of them in, and how far his passes are.
/// The Ledger tells.
static const ServerFeature events({
    .profile =
        [](Player& player, Dynamic& profile) {
            const Dynamic& known = player.part("events");
            for (const char* field : {"events", "events_region", "event_pass", "game_pass"})
                if (known.has(field)) profile.set(field, known[field]);
        },
    .actions = {{"desk_events",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     std::string error;
                     Dynamic state = Dynamic::fromJson(task.text("state"), &error);
                     if (!error.empty()) return;
                     Passes::change(player, state);
                     keepRegions(player.part("events")["events_region"], state["events_region"]);
                     player.state.set("events", state);
                 }},
                {"purchase_event", [](Player& player, const ServerTask& task,
                                      Dynamic&) { Seasons::forget(player, task.number("event_id")); }}},
});
