/*
 * Adds a player's purchases and pack views to his profile, and answers the calls for packs on
 * offer and for the price level. The `view_pack` action writes the time of the first view into
 * packs_viewed; that record later starts the pack's time, keeps a quest's pack on offer and fills
 * packs_v.
 */
#include "base/Text.h"
#include "desk/server/Cashier.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <algorithm>
#include <cmath>

namespace {

/// One that belongs to a quest comes with it, and stays until its time is over.
bool isPackOfQuestThere(Player& player, int id) {
    // Packs without a quest pass at once. A quest's pack needs the quest to be active only until
    // he has seen it; after that the view alone keeps it, even when the quest is finished.
    int quest = Tables::getInt("packs", id, "quest_id");
    return !quest || player.part("packs_viewed").has(std::to_string(id)) ||
           std::ranges::any_of(player.part("quests_active", true).items(),
                               [quest](const Dynamic& active) { return active["def_id"].toInt() == quest; });
}

/// Packs come one after the other as a player gets on; each runs from the moment when he first sees it.
void addActivePacks(Player& player, Dynamic& records) {
    // Compared with the pack's `type`, which serves as the lowest level for it: a pack of type 5
    // is left out at level 4. A profile without a level counts as level 1.
    int level = player.profile["level"].toInt(1);
    if (!Cashier::offersPacks) return;
    for (int id : Tables::getIds("packs"))
        if (!Tables::getInt("packs", id, "hide") && !Tables::getInt("packs", id, "obsolete") &&
            level >= Tables::getInt("packs", id, "type") && isPackOfQuestThere(player, id))
            records.push(Dynamic::object(
                {{"def_id", id}, {"viewed", player.part("packs_viewed")[std::to_string(id)].toDouble()}}));
}

} // namespace

/// Real money: what was bought, what is offered.
static const ServerFeature payments({
    .profile =
        [](Player& player, Dynamic& profile) {
            // The keys of packs_viewed are pack ids as text; the game gets them as numbers,
            // without the times.
            Dynamic viewed = Dynamic::array();
            for (const std::string& id : player.part("packs_viewed").keys())
                viewed.push(Dynamic::object({{"def_id", Dynamic(id).toInt()}}));
            profile.set("payment_count", Cashier::getCount(player))
                .set("delivered", Cashier::getUnread(player))
                .set("packs_b", join(Cashier::getBought(player, 'P'), ","))
                .set("packs_v", viewed);
        },
    .actions = {{"view_pack",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     // Only the first view is written. A later one would start the pack's time
                     // anew.
                     Dynamic viewed = player.part("packs_viewed");
                     if (!viewed.has(task.text("pack_id")))
                         viewed.set(task.text("pack_id"), std::floor(ServerClock::utcSeconds()));
                 }}},
    .calls = {{"active-packs/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   // A handle on the reply's own list: what is pushed into it arrives in the
                   // reply.
                   Dynamic records = reply["records"];
                   addActivePacks(player, records);
               }},
              {"price-level/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   // Three payments give level 30. It is worked out from the count at each call,
                   // so the stored value can't drift away from it.
                   player.state.set("price_level", 10 * Cashier::getCount(player)); // who buys, buys again
                   reply["records"].push(Dynamic::object({{"price_level", player.state["price_level"]}}));
               }}},
});
