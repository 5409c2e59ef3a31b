#include "desk/driver/Driver.h"
#include "desk/server/ServerFeature.h"
#include <map>
#include <mutex>
#include <stdexcept>

namespace {

std::mutex mutex; // the server has threads of its own
std::map<std::string, std::string> chosen; // groups that a script's player is in, by the test's name

/// Tests that put players into groups. Most have everybody in the group that has the feature; of the others each second
/// player knows the one side.
const ServerFeature tests({
    .profile =
        [](Player& player, Dynamic& profile) {
            bool isOdd = Dynamic(player.id).toInt() % 2;
            std::map<std::string, std::string> all = {{"minigames", "B"},
                                                      {"daily_tasks", "1"},
                                                      {"offer_wall", "B"},
                                                      {"new_energy_popup", "1"},
                                                      {"new_quest_screen", "1"},
                                                      {"interstitials", isOdd ? "B" : "A"},
                                                      {"gem_shop_window", isOdd ? "B" : "A"},
                                                      {"pack_finish_push", isOdd ? "B" : "A"},
                                                      {"tutorial_event", isOdd ? "1" : "0"},
                                                      {"test_quests", isOdd ? "A" : "B"}};
            std::lock_guard lock(mutex);
            for (const auto& [name, group] : chosen) all[name] = group;
            Dynamic groups = Dynamic::array();
            for (const auto& [name, group] : all) groups.push(Dynamic::object({{"name", name}, {"group", group}}));
            profile.set("ab_tests", groups);
        },
});

/// `group gem_shop_window A`
void putIntoGroup(Driver&, const Driver::Words& words) {
    if (words.size() < 3) throw std::runtime_error("Which group of which test?");
    std::lock_guard lock(mutex);
    chosen[words[1]] = words[2];
}

const bool worded = (Driver::addWord("group", putIntoGroup), true);

} // namespace
