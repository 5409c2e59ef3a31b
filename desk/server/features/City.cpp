#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include <map>
#include <vector>

/// Who stands in the towns: a person and a slot of the table city_slots. The last two slots stay free: on some screens the
/// buttons of the other towns lie over them.
static const std::vector<std::vector<std::pair<int, int>>> PEOPLE = {
    {{8, 1}, {22, 2}, {9, 3}, {14, 4}, {20, 6}, {15, 7}},
    {{24, 2}, {4, 4}, {20, 7}, {3, 8}},
    {{23, 1}, {4, 4}, {17, 6}, {3, 8}},
};

/// Person or decoration of each slot.
using Slots = std::map<int, int>;

/// Guests come as a step of a quest begins; they leave, or something stands there from now on, as it ends.
static void change(const char* column, int step, int city, Slots& people, Slots& decorations) {
    const std::string table = std::string("quests_steps_") + column;
    for (int row : Tables::getList("quests_steps", step, column)) {
        if (Tables::getInt(table, row, "city_id") != city) continue;
        Slots& slots = Tables::getText(table, row, "layer") == "npc" ? people : decorations;
        int who = Tables::getInt(table, row, "value"), slot = Tables::getInt(table, row, "slot_id");
        if (who) slots[slot] = who;
        else slots.erase(slot);
    }
}

static Dynamic toList(const Slots& slots) {
    Dynamic list = Dynamic::array();
    for (auto [slot, who] : slots) list.push(Dynamic::object({{"def_id", who}, {"slot", slot}}));
    return list;
}

static const ServerFeature city({
    .actions = {{"enter_city",
                 [](Player& player, const ServerTask& task, Dynamic& answer) {
                     int city = task.number("city_id");
                     Slots people, decorations;
                     if (city > 0 && city <= int(PEOPLE.size()))
                         for (auto [person, slot] : PEOPLE[size_t(city) - 1]) people[slot] = person;
                     auto go = [&](int quest, int steps) {
                         for (int step : Tables::getList("quests", quest, "steps")) {
                             if (steps > 0) change("city_ch_init", step, city, people, decorations);
                             if (--steps > 0) change("city_ch", step, city, people, decorations);
                         }
                     };
                     constexpr int ALL = 1000; // steps
                     for (const Dynamic& quest : player.part("quests_finished", true).items()) go(quest.toInt(), ALL);
                     for (const Dynamic& quest : player.part("quests_active", true).items())
                         go(quest["def_id"].toInt(), quest["step"].toInt());
                     answer.set("npcs", toList(people)).set("decors", toList(decorations));
                 }}},
});
