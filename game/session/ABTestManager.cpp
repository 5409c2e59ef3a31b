#include "game/session/ABTestManager.h"
#include "client/log/MurroError.h"
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/money/ads/InterstitialsManager.h"
#include "game/money/payments/GemsPopupFactory.h"
#include "game/people/notifications/PushNotificationsManager.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "game/seasons/games/puzzles/MiniGameManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialManager.h"

namespace {

/// Group `group` of the test has the feature. One that `staysOn` isn't taken from a player when he logs in anew.
const struct {
    const char *test, *group;
    bool& feature;
    bool staysOn;
} SWITCHES[] = {
    {"offer_wall", "B", ConfigMobilesLoaderCSV::OFERWALL_ENABLED, false},
    {"offer_wall_tap_joy", "B", ConfigMobilesLoaderCSV::OFERWALL_TAPJOY_ENABLED, false},
    {"new_quest_screen", "1", QuestManager::IS_NEW_QUEST_SCREEN, true},
    {"new_energy_popup", "1", PopupManager::IS_NEW_ENERGY_POPUP, true},
    {"tutorial_event", "1", TutorialManager::TUTORIA_EVENT_ENABLED, true},
    {"interstitials", "B", InterstitialsManager::INTERSTITIALS_ENABLED, false},
    {"gem_shop_window", "B", GemsPopupFactory::NEW_GEMS_POPUP, false},
    {"pack_finish_push", "B", PushNotificationsManager::PACK_FINISH_ENABLED, false},
    {"daily_tasks", "1", DailyTasksManager::DAILY_TASKS_ENABLED, true},
    {"minigames", "B", MiniGameManager::MINIGAMES_ENABLED, false},
};

} // namespace

ABTestManager::ABTestManager(const Dynamic& profile) {
    Dynamic tests = profile["ab_tests"];
    if (!tests.isNull() && !tests.isArray()) tests = Dynamic::array({tests});
    for (const Dynamic& test : tests.items()) {
        if (test.isNull()) continue;
        if (!test.has("name")) MurroError::warning("ABTestManager.init", "Missing name for ab test " + test.toJson());
        else if (!test.has("group"))
            MurroError::warning("ABTestManager.init", "Missing group for ab test " + test.toJson());
        else _abTestGroups.push_back({test["name"].toText(), test["group"].toText()});
    }
    evaluate();
}

std::optional<std::string> ABTestManager::getGroupForABTest(const std::string& name) const {
    for (const ABTestData& test : _abTestGroups)
        if (test.name == name) return test.group;
    return std::nullopt;
}

void ABTestManager::evaluate() {
    for (const auto& [test, group, feature, staysOn] : SWITCHES)
        feature = getGroupForABTest(test) == group || (staysOn && feature);
    std::string videos = getGroupForABTest("tutorial_video_ad").value_or(""); // in large or small letters
    VideoAdsLoaderCSV::REQ_OR_DISABLED = videos == "A" || videos == "a";
    VideoAdsLoaderCSV::REQ_QUEST_DISABLED = videos == "B" || videos == "b";
    QuestsLoaderCSV::AB_TEST_GROUP = getGroupForABTest("test_quests").value_or("");
    DefinitionLoaderCSVBaseClass::earlyRebalanceGroup = getGroupForABTest("early_rebalance").value_or("");
}
