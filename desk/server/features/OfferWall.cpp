#include "desk/server/ServerFeature.h"

/// Gems for a sponsor's job wait with the player until his game has claimed them. Each login tells of them anew.
namespace {

constexpr const char *WAITING = "offer_wall", *PREPARED = "OfferWall:WasPrepared"; // by the reward's id, its gems

void tell(Player& player, const std::string& id) {
    player.commands.emplace_back(PREPARED, Dynamic::object({{"id", id}, {"amount", player.part(WAITING)[id].toInt()}}));
}

const ServerFeature offerWall({
    .profile =
        [](Player& player, Dynamic&) {
            std::erase_if(player.commands, [](const auto& command) { return command.first == PREPARED; });
            for (const std::string& id : player.part(WAITING).keys()) tell(player, id);
        },
    .actions = {{"OfferWall:Claim", [](Player& player, const ServerTask& task,
                                       Dynamic&) { player.part(WAITING).remove(task.text("id")); }}},
    .calls = {{"desk-sponsor", // he tells what the player has done for him
               [](Player& player, const ServerCall& call, Dynamic&) {
                   player.part(WAITING).set(call.body["id"].toText(), call.body["amount"].toInt());
                   tell(player, call.body["id"].toText());
               }}},
});

} // namespace
