#include "game/session/FirebaseTracking.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/ScreenManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/museum/AchievementManager.h"
#include "host/services/IFirebaseAnalytics.h"
#include "host/services/StaticNativeExtension.h"

static IFirebaseAnalytics& device() { return *StaticNativeExtension::instance().firebaseTrackingExtension(); }

void FirebaseTracking::init(Core* core) {
    _core = core;
    _wasTutorialFinished = core->isTutorialFinished();
    device().firebaseSetUserId(Session::getUid());
    InventoryManager* inventory = core->getInventoryManager();
    inventory->onNewLevel.add(bind(this, [inventory] { device().firebaseLogLevelEvent(inventory->getLevel()); }));
    inventory->onGemsChanged.add(bind(this, &FirebaseTracking::trackGemsChanged));
    core->getScreenManager()->onShowScreen.add(
        bind(this, [](const std::string& screen) { device().firebaseSetCurrentScreen(screen); }));
    core->getQuestManager()->onQuestFinished.add(bind(this, &FirebaseTracking::trackQuestFinished));
    if (!_wasTutorialFinished && core->getQuestManager()->getActiveQuests().empty())
        core->getQuestManager()->onQuestAccepted.addOnce(
            bind(this, [](QuestDef*) { device().firebaseLogTutorialBeginEvent(); }));
    core->getAchievementManager()->onAchievementConfirmed.add(
        bind(this, [](int id) { device().firebaseLogAchievementEvent(id); }));
}

void FirebaseTracking::trackGemsChanged(int amount) {
    if (amount > 0) device().firebaseLogEarnGemEvent(amount);
    if (amount < 0) device().firebaseLogSpendGemEvent(-amount);
}

void FirebaseTracking::trackQuestFinished(int questId) {
    std::map<std::string, std::string> data;
    data["quest_id"] = formatNumber(questId);
    device().firebaseLogEvent("quest_finish", data);
    if (_wasTutorialFinished || !_core->isTutorialFinished()) return;
    _wasTutorialFinished = true;
    device().firebaseLogTutorialCompleteEvent();
}
