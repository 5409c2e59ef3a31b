/*
 * Counts purchases in the player's "bought" part, by kind of sale and then by sale id. The `sale`
 * action raises a count, and the profile lists both kinds under the field names that the game has
 * for each.
 */
#include "desk/server/ServerFeature.h"

// `id` and `count` are the names of the fields in the result, not values.
static Dynamic countOf(Player& player, const char* kind, const char* id, const char* count) {
    Dynamic list = Dynamic::array(), bought = player.part("bought")[kind];
    for (const std::string& sale : bought.keys())
        list.push(Dynamic::object({{id, Dynamic(sale).toInt()}, {count, bought[sale].toInt()}}));
    return list;
}

/// How often each thing was bought: some are sold only so many times.
static const ServerFeature shop({
    .profile =
        [](Player& player, Dynamic& profile) {
            profile.set("sale_purchase", countOf(player, "standard", "sale_id", "purchase_count"))
                .set("offers", countOf(player, "special", "def_id", "amount"));
        },
    .actions = {{"sale",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     // Whatever isn't "special" is counted as standard.
                     Dynamic all = player.part("bought");
                     std::string kind = task.text("sale_type") == "special" ? "special" : "standard",
                                 id = std::to_string(task.number("sale_id"));
                     // The first sale of a kind needs its object before a count can be set in it.
                     if (!all.has(kind)) all.set(kind, Dynamic::object());
                     all[kind].set(id, all[kind][id].toInt() + 1);
                 }}},
});
