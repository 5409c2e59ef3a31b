#include "desk/server/features/Goods.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "desk/server/Cashier.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int BASE_REGENERATION = 60, FIRST_ENERGY = 100, FIRST_CAPACITY = 120;

/// What everybody begins with.
void addFirstGoods(Dynamic& goods) {
    goods.set("material", Dynamic::object({{"1", 300}, {"2", 20}}))
        .set("usable", Dynamic::object({{"1", 3}, {"2", 1}}));
}

/// Caravans, foundry and kitchen are rewards of the story. Who begins further on in it has taken them.
Dynamic addonBuildings(Player& player, const Dynamic& owned) {
    constexpr std::pair<int, int> PAID_BY[] = {{5, 3}, {11, 4}, {9, 11}}; // quest, building
    Dynamic all = owned.isObject() ? owned : Dynamic::object();
    for (const Dynamic& quest : player.part("quests_finished", true).items())
        for (auto [id, building] : PAID_BY)
            if (id == quest.toInt()) all.set(std::to_string(building), 1);
    return all;
}

Dynamic goodsOf(Player& player) {
    Dynamic goods = player.part("goods");
    if (goods.keys().empty()) addFirstGoods(goods);
    return goods;
}

Dynamic itemList(const Dynamic& amounts) {
    Dynamic items = Dynamic::array();
    for (const std::string& id : amounts.keys())
        if (amounts[id].toInt())
            items.push(Dynamic::object({{"def_id", Dynamic(id).toInt()}, {"amount", amounts[id].toInt()}}));
    return Dynamic::object({{"item", items}});
}

std::string idList(const Dynamic& amounts) {
    std::string ids;
    for (const std::string& id : amounts.keys())
        if (amounts[id].toInt() > 0) ids += (ids.empty() ? "" : ",") + id;
    return ids;
}

/// Energy comes back while nobody plays.
void addStamina(Player& player, Dynamic& profile) {
    Dynamic energy = player.part("energy");
    if (!energy.has("at")) energy.set("at", ServerClock::now());
    double stored = energy["stored"].toInt(FIRST_ENERGY), limit = energy["limit"].toInt(FIRST_CAPACITY),
           regeneration = energy["regeneration"].toInt(BASE_REGENERATION);
    double since = std::max(0.0, ServerClock::now() - energy["at"].toDouble()),
           cycle = regeneration > 0 ? 3600 / regeneration : 0, units = cycle > 0 ? std::floor(since / cycle) : 0;
    if (stored < limit) stored = std::min(limit, stored + units);
    profile.set("stamina", stored)
        .set("stamina_reg", energy["stands_still"].toBool() ? 0 : BASE_REGENERATION)
        .set("stamina_time", cycle > 0 ? std::ceil(cycle - (since - units * cycle)) : 0);
}

/// A new level counts once its reward was taken. Until then he has the one before, with more experience than that takes:
/// whatever he gets next offers the reward again.
void keepLevel(Player& player, int level, int experience) {
    int taken = player.state["level_taken"].toInt(level);
    for (; level > taken; --level) experience += Tables::getInt("levelups", level - 1, "xp");
    player.profile.set("level", level).set("exp", experience);
}

/// His game may report it long after, or by a clock that runs fast: what that has brought ahead of time isn't his yet.
void takeEnergy(Player& player, const ServerTask& task) {
    Dynamic energy = player.part("energy");
    double at = Dynamic(task.text("at")).toDouble(ServerClock::now()), stored = task.number("stamina"),
           before = std::min(stored, energy["stored"].toDouble(FIRST_ENERGY)),
           early = std::floor(std::max(0.0, at - ServerClock::now()) * task.number("stamina_regen") / 3600);
    energy.set("stored", std::max(before, stored - early))
        .set("limit", task.number("stamina_max"))
        .set("regeneration", task.number("stamina_regen"))
        .set("at", std::min<double>(ServerClock::now(), at));
}

void take(Player& player, const ServerTask& task) {
    Dynamic goods = goodsOf(player);
    std::string list = task.text("goods");
    for (size_t start = 0, end; (end = list.find(',', start)) != std::string::npos; start = end + 1) {
        std::string entry = list.substr(start, end - start);
        size_t first = entry.find(':'), second = entry.rfind(':');
        if (first == second) throw Refusal{"goods: " + entry, "DESK1"};
        std::string type = entry.substr(0, first);
        if (!goods.has(type)) goods.set(type, Dynamic::object());
        goods[type].set(entry.substr(first + 1, second - first - 1), Dynamic(entry.substr(second + 1)).toInt());
    }
    Cashier::hear(player, task.number("payments")); // these amounts hold what they have brought
    Cashier::markRead(player, task.number("purchases_read"));
    keepLevel(player, task.number("level"), task.number("exp"));
    takeEnergy(player, task);
    if (!task.text("skins").empty()) player.profile.set("murro_skins", task.text("skins"));
    player.state.set("speedup_ctrl", Dynamic(task.text("speedup_until")).toDouble());
    player.state.set("time_zone", task.number("time_zone")); // seconds east of Greenwich
}

} // namespace

void Goods::add(Player& player, const std::string& type, int id, int amount) {
    bool isEnergy = (type == ItemType::ENERGY && id == EnergyManagers::STAMINA) ||
                    (type == ItemType::SYSTEM && id == ItemId::SYSTEM_STAMINA);
    if (isEnergy) {
        Dynamic energy = player.part("energy");
        energy.set("stored", energy["stored"].toInt(FIRST_ENERGY) + amount);
    } else if (type == ItemType::SYSTEM && id == ItemId::SYSTEM_XP) {
        player.profile.set("exp", player.profile["exp"].toInt() + amount);
    } else if (type == BOOTS) {
        player.state.set("speedup_ctrl",
                         std::max(player.state["speedup_ctrl"].toDouble(), ServerClock::utcSeconds()) + amount);
    } else if (type == ItemType::MURRO_SKIN) {
        std::vector<std::string> skins = split(player.profile["murro_skins"].toText(), ",");
        std::erase(skins, "");
        if (contains(skins, std::to_string(id))) // he has got it elsewhere meanwhile: the game pays the same
            return add(player, ItemType::MATERIAL, ItemId::ITEM_GEM, MurroSkinManager::GEMS_FOR_SECOND);
        skins.push_back(std::to_string(id));
        player.profile.set("murro_skins", join(skins, ","));
    } else {
        Dynamic goods = goodsOf(player);
        if (!goods.has(type)) goods.set(type, Dynamic::object());
        goods[type].set(std::to_string(id), goods[type][std::to_string(id)].toInt() + amount);
    }
}

/// What their game reports, whole and true at that moment.
static const ServerFeature goods({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic all = goodsOf(player);
            for (const auto& [field, type] : {std::pair("materials", "material"),
                                              {"tokens", "token"},
                                              {"usables", "usable"},
                                              {"equip", "equip"},
                                              {"stored_buildings", "building"}})
                profile.set(field, itemList(all[type]));
            for (const auto& [field, type] :
                 {std::pair("tablets", "tablet"), {"extensions", "extension"}, {"artifacts", "artifact"}})
                profile.set(field, idList(all[type]));
            if (!profile.has("camp")) profile.set("camp", Dynamic::object());
            Dynamic camp = profile["camp"];
            camp.set("addon_buildings", itemList(addonBuildings(player, all["addon_building"]))["item"]);
            Dynamic effects = Dynamic::array();
            for (const std::string& id : all["passive_effect_extension"].keys())
                effects.push(Dynamic::object({{"extension_def_id", Dynamic(id).toInt()},
                                              {"extension_level", all["passive_effect_extension"][id].toInt()}}));
            profile.set("passive_effect_extension", Dynamic::object({{"item", effects}}));
            profile.set("level", 1).set("exp", 0).set("speedup_ctrl", player.state["speedup_ctrl"].toDouble());
            addStamina(player, profile);
        },
    .actions = {{"level_up",
                 [](Player& player, const ServerTask& task, Dynamic&) {
                     int before = player.profile["level"].toInt(1), experience = player.profile["exp"].toInt();
                     for (int level = before; level < task.number("level"); ++level)
                         experience -= Tables::getInt("levelups", level, "xp");
                     player.state.set("level_taken", task.number("level"));
                     player.profile.set("level", std::max(before, task.number("level")))
                         .set("exp", std::max(0, experience));
                 }},
                {"turn_off_stamina_reg",
                 [](Player& player, const ServerTask&, Dynamic&) { player.part("energy").set("stands_still", true); }},
                {"turn_on_stamina_reg",
                 [](Player& player, const ServerTask&, Dynamic&) { player.part("energy").set("stands_still", false); }},
                {"desk_goods", [](Player& player, const ServerTask& task, Dynamic&) { take(player, task); }}},
});
