#include "desk/server/ServerFeature.h"
#include <vector>

/// Who stands in the towns: a person and a slot of the table city_slots.
static const std::vector<std::vector<std::pair<int, int>>> PEOPLE = {
    {{8, 1}, {9, 3}, {14, 4}, {20, 6}, {24, 8}, {22, 10}, {15, 11}},
    {{24, 2}, {4, 4}, {20, 7}, {3, 9}},
    {{23, 1}, {4, 4}, {17, 6}, {3, 9}},
};

/// Who is there while a quest lasts, and what stands there once it is finished; `desk/cdn/quests/towns.txt` says the same
/// to the game.
struct Change {
    int quest, city, guest, guestSlot, decoration, decorationSlot;
};
static constexpr Change CHANGES[] = {{41, 2, 18, 5, 1, 6}, {12, 1, 6, 5, 2, 7}, {57, 2, 7, 10, 3, 11}};

static const ServerFeature city({
    .actions = {{"enter_city",
                 [](Player& player, const ServerTask& task, Dynamic& answer) {
                     Dynamic people = Dynamic::array();
                     size_t city = size_t(task.number("city_id")) - 1;
                     if (city < PEOPLE.size())
                         for (auto [person, slot] : PEOPLE[city])
                             people.push(Dynamic::object({{"def_id", person}, {"slot", slot}}));
                     Dynamic decorations = Dynamic::array();
                     for (const Change& change : CHANGES) {
                         if (change.city != int(city) + 1) continue;
                         for (const Dynamic& quest : player.part("quests_active", true).items())
                             if (quest["def_id"].toInt() == change.quest)
                                 people.push(Dynamic::object({{"def_id", change.guest}, {"slot", change.guestSlot}}));
                         for (const Dynamic& quest : player.part("quests_finished", true).items())
                             if (quest.toInt() == change.quest)
                                 decorations.push(
                                     Dynamic::object({{"def_id", change.decoration}, {"slot", change.decorationSlot}}));
                     }
                     answer.set("npcs", people).set("decors", decorations);
                 }}},
});
