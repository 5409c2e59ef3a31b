#include "game/session/FirebaseTracking.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/ScreenManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/museum/AchievementManager.h"
#include "host/services/IFirebaseAnalytics.h"
#include "host/services/StaticNativeExtension.h"
#include <exception>

using Analytics = IFirebaseAnalytics;

void FirebaseTracking::init(Core* core) {
    count("set user id failed", [](Analytics& device) { device.firebaseSetUserId(Session::getUid()); });
    InventoryManager* inventory = core->getInventoryManager();
    inventory->onNewLevel.add(bind(this, [this, inventory] { trackNewLevel(inventory->getLevel()); }));
    inventory->onGemsChanged.add(bind(this, &FirebaseTracking::trackGemsChanged));
    core->getScreenManager()->onShowScreen.add(bind(this, &FirebaseTracking::trackShowScreen));
    QuestManager* quests = core->getQuestManager();
    quests->onQuestFinished.add(bind(this, &FirebaseTracking::trackQuestFinished));
    quests->onTutorialStart.add(bind(this, &FirebaseTracking::trackTutorialStart));
    quests->onTutorialFinished.add(bind(this, &FirebaseTracking::trackTutorialFinished));
    core->getAchievementManager()->onAchievementConfirmed.add(bind(this, &FirebaseTracking::trackAchievement));
}

void FirebaseTracking::count(const char* failure, const std::function<void(Analytics&)>& call) {
    try {
        call(*StaticNativeExtension::instance().firebaseTrackingExtension());
    } catch (const std::exception&) {
        MurroError::warning("FirebaseTracking", failure);
    }
}

void FirebaseTracking::trackNewLevel(int level) {
    MurroError::info("TRACKING trackNewLevel");
    count("trackNewLevel failed", [=](Analytics& device) { device.firebaseLogLevelEvent(level); });
}

void FirebaseTracking::trackGemsChanged(int amount) {
    MurroError::info("TRACKING trackGemsChanged p_amount: " + formatNumber(amount));
    if (amount > 0)
        count("trackGemsChanged1 failed", [=](Analytics& device) { device.firebaseLogEarnGemEvent(amount); });
    if (amount < 0)
        count("trackGemsChanged2 failed", [=](Analytics& device) { device.firebaseLogSpendGemEvent(-amount); });
}

void FirebaseTracking::trackShowScreen(const std::string& screen) {
    MurroError::info("TRACKING trackShowScreen p_screen: " + screen);
    count("trackShowScreen failed", [&](Analytics& device) { device.firebaseSetCurrentScreen(screen); });
}

void FirebaseTracking::trackQuestFinished(int questId) {
    MurroError::info("TRACKING trackQuestFinished p_questId: " + formatNumber(questId));
    count("trackQuestFinished failed", [=](Analytics& device) {
        device.firebaseLogEvent("quest_finish", {{"quest_id", formatNumber(questId)}});
    });
}

void FirebaseTracking::trackTutorialStart(int questId) {
    MurroError::info("TRACKING trackTutorialStart p_questId: " + formatNumber(questId));
    count("trackTutorialStart failed", [](Analytics& device) { device.firebaseLogTutorialBeginEvent(); });
}

void FirebaseTracking::trackTutorialFinished(int questId) {
    MurroError::info("TRACKING trackTutorialFinished p_questId: " + formatNumber(questId));
    count("trackTutorialFinished failed", [](Analytics& device) { device.firebaseLogTutorialCompleteEvent(); });
}

void FirebaseTracking::trackAchievement(int id) {
    MurroError::info("TRACKING trackAchievement id: " + formatNumber(id));
    count("trackAchievement failed", [=](Analytics& device) { device.firebaseLogAchievementEvent(id); });
}
