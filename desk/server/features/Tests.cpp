#include "desk/server/ServerFeature.h"

/// Tests that put players into groups. Most have everybody in the group that has the feature; of the others each second
/// player knows the one side.
static const ServerFeature tests({
    .profile =
        [](Player& player, Dynamic& profile) {
            Dynamic groups = Dynamic::array();
            for (const auto& [name, group] : {std::pair{"minigames", "B"},
                                              {"daily_tasks", "1"},
                                              {"offer_wall", "B"},
                                              {"new_energy_popup", "1"},
                                              {"new_quest_screen", "1"}})
                groups.push(Dynamic::object({{"name", name}, {"group", group}}));
            bool isOdd = Dynamic(player.id).toInt() % 2;
            for (const char* name : {"interstitials", "gem_shop_window", "pack_finish_push"})
                groups.push(Dynamic::object({{"name", name}, {"group", isOdd ? "B" : "A"}}));
            groups.push(Dynamic::object({{"name", "tutorial_event"}, {"group", isOdd ? "1" : "0"}}));
            groups.push(Dynamic::object({{"name", "test_quests"}, {"group", isOdd ? "A" : "B"}}));
            profile.set("ab_tests", groups);
        },
});
