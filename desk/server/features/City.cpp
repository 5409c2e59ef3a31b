#include "desk/server/ServerFeature.h"
#include <vector>

/// Who stands in the towns: a person and a slot of the table city_slots.
static const std::vector<std::vector<std::pair<int, int>>> PEOPLE = {
    {{8, 1}, {9, 3}, {14, 4}, {20, 6}, {24, 8}, {22, 10}, {15, 11}},
    {{24, 2}, {4, 4}, {20, 7}, {3, 9}},
    {{23, 1}, {4, 4}, {17, 6}, {3, 9}},
};

static const ServerFeature city({
    .actions = {{"enter_city",
                 [](Player&, const ServerTask& task, Dynamic& answer) {
                     Dynamic people = Dynamic::array();
                     size_t city = size_t(task.number("city_id")) - 1;
                     if (city < PEOPLE.size())
                         for (auto [person, slot] : PEOPLE[city])
                             people.push(Dynamic::object({{"def_id", person}, {"slot", slot}}));
                     answer.set("npcs", people).set("decors", Dynamic::array());
                 }}},
});
