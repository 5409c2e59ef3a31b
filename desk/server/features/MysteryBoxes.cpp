#include "desk/server/Dice.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"

// Mystery boxes: what is in one is drawn here, and kept until the player has taken it.

namespace {

/// One thing from a pool, by the weight of each.
Dynamic draw(int pool, int region, std::minstd_rand& dice) {
    const std::string TABLE = "mystery_boxs_pools_items";
    std::vector<int> items, weights;
    for (int item : Tables::getList("mystery_boxs_pools", pool, "items")) {
        int own = Tables::getInt(TABLE, item, "region_id");
        if (own && own != region) continue;
        items.push_back(item);
        weights.push_back(Tables::getInt(TABLE, item, "chance"));
    }
    if (items.empty()) throw Refusal{"A pool of mystery boxes is empty: " + std::to_string(pool), "DESK5"};
    int item = items[size_t(std::discrete_distribution<int>(weights.begin(), weights.end())(dice))];
    return Dynamic::object({{"object_id", Tables::getInt(TABLE, item, "object_id")},
                            {"type", Tables::getText(TABLE, item, "type")},
                            {"amount", Tables::getInt(TABLE, item, "amount")},
                            {"rarity", Tables::getText(TABLE, item, "rarity")},
                            {"pool_type", Tables::getText("mystery_boxs_pools", pool, "type")},
                            {"chance", Tables::getInt(TABLE, item, "chance")}});
}

} // namespace

static const ServerFeature mysteryBoxes({
    .actions = {{"open_mystery_box",
                 [](Player& player, const ServerTask& task, Dynamic& result) {
                     int box = task.number("mystery_box_id"),
                         number = player.part("mystery_boxes")["number"].toInt() + 1;
                     std::minstd_rand dice = makeDice(player, number);
                     Dynamic items = Dynamic::array();
                     for (int pool : Tables::getList("mystery_boxs", box, "pools"))
                         items.push(draw(pool, player.profile["region"].toInt(1), dice));
                     Dynamic kept = player.part("mystery_boxes").set("number", number);
                     if (!kept.has("open")) kept.set("open", Dynamic::array());
                     kept["open"].push(Dynamic::object({{"id", number}, {"box_def_id", box}, {"items", items}}));
                     result.set("mystery_box_uuid", number)
                         .set("mystery_box_id", box)
                         .set("mystery_box_items", Dynamic::object({{"item", items}}));
                 }},
                {"confirm_mystery_box",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     Dynamic left = Dynamic::array(), kept = player.part("mystery_boxes");
                     for (const Dynamic& box : kept["open"].items())
                         if (box["id"].toInt() != task.number("mystery_box_id")) left.push(box);
                     kept.set("open", left);
                 }}},
    .calls = {{"mystery-box/unconfirmed/*",
               [](Player& player, const ServerCall&, Dynamic& reply) {
                   Dynamic open = player.part("mystery_boxes")["open"];
                   if (open.isArray()) reply.set("records", open);
               }}},
});
