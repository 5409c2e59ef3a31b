#include "base/Lists.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>

// Treasures are complete when the player owns all their pieces. Their reward waits until he takes it in the museum.

namespace {

std::vector<int> findComplete(Player& player) {
    Dynamic pieces = player.part("goods")["artifact"];
    auto isOwned = [&](int piece) { return pieces[std::to_string(piece)].toInt() > 0; };
    std::vector<int> complete;
    for (int id : Tables::getIds("collections")) {
        std::vector<int> needed = Tables::getList("collections", id, "pieces");
        if (!needed.empty() && std::ranges::all_of(needed, isOwned)) complete.push_back(id);
    }
    return complete;
}

/// Those of events wait until the event begins anew.
void payWhatIsLeft(Player& player, Leftovers& left) {
    const Dynamic taken = player.state["treasures_taken"];
    if (!Seasons::isNewRound(player) || !taken.isObject()) return;
    const std::vector<int> complete = findComplete(player);
    for (int event : Tables::findRows("events", "premium", 0))
        for (int id : Tables::getList("events", event, "collections")) {
            if (!contains(complete, id) || taken.has(std::to_string(id))) continue;
            taken.set(std::to_string(id), 1);
            for (int row : Tables::getList("collections", id, "reward"))
                left.of(Leftovers::EVENT, event).add("collections_reward", row);
        }
}

const ServerFeature treasures({
    .profile =
        [](Player& player, Dynamic& profile) {
            bool isFirst = !player.state.has("treasures_taken");
            Dynamic taken = player.part("treasures_taken"), waiting = Dynamic::array();
            for (int id : findComplete(player)) {
                if (isFirst) taken.set(std::to_string(id), 1);
                else if (!taken.has(std::to_string(id))) waiting.push(Dynamic::object({{"def_id", id}}));
            }
            profile.set("unconfirmed_treasures", waiting);
        },
    .ended = payWhatIsLeft,
    .actions = {{"confirm_treasure",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     player.part("treasures_taken").set(task.text("collection_id"), 1);
                 }}},
});

} // namespace
