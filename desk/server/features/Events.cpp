#include "desk/server/Leftovers.h"
#include "desk/server/ServerFeature.h"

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
                     Leftovers::passesChanged(player, state);
                     player.state.set("events", state);
                 }}},
});
