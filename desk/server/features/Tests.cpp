#include "desk/server/ServerFeature.h"

/// Tests that put players into groups: here everybody is in the one that has the feature.
static const ServerFeature tests({
    .profile =
        [](Player&, Dynamic& profile) {
            Dynamic groups = Dynamic::array();
            for (const auto& [name, group] : {std::pair{"minigames", "B"},
                                              {"daily_tasks", "1"},
                                              {"offer_wall", "B"},
                                              {"new_energy_popup", "1"},
                                              {"new_quest_screen", "1"}})
                groups.push(Dynamic::object({{"name", name}, {"group", group}}));
            profile.set("ab_tests", groups);
        },
});
