#include "desk/server/Cashier.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"

/// Another game to look at, for players who know this one. The look is paid once. Who has bought something for real
/// money plays without advertising.
static const ServerFeature crossPromo({
    .actions = {{"confirm_crosspromo_reward",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     Dynamic seen = player.part("cross_promos");
                     std::string id = std::to_string(task.number("cross_promo_id"));
                     result.set("rewarded", seen.has(id) ? 0 : 1);
                     // His game adds the same when it hears of it. But he looks at the other one by then.
                     if (Dynamic owned = player.part("goods")["material"]; !seen.has(id) && owned.has("2"))
                         owned.set("2",
                                   owned["2"].toInt() +
                                       Tables::getInt("cross_promos", task.number("cross_promo_id"), "reward_gems"));
                     seen.set(id, true);
                 }}},
    .calls = {{"cross-promo/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   Dynamic records = Dynamic::array();
                   bool isNew = !player.part("cross_promos").has("1");
                   if (player.profile["level"].toInt(1) >= 5 && isNew && Cashier::getCount(player) < 1)
                       records.push(Dynamic::object({{"crosspromo_id", 1}, {"group", "A"}}));
                   reply.set("records", records);
               }}},
});
