#pragma once
#include "game/managers/GameManagerInstance.h"
#include <functional>

class Core;
class IFirebaseAnalytics;

/// Passes on to the device's analytics what players do: levels, gems, screens, quests, achievements.
class FirebaseTracking : public GameManagerInstance {
public:
    void init(Core* core);

private:
    /// Whatever goes wrong there is only a warning: nobody plays worse for being counted.
    static void count(const char* failure, const std::function<void(IFirebaseAnalytics&)>& call);
    void trackNewLevel(int level);
    void trackGemsChanged(int amount);
    void trackShowScreen(const std::string& screen);
    void trackQuestFinished(int questId);
    void trackTutorialStart(int questId);
    void trackTutorialFinished(int questId);
    void trackAchievement(int id);
};
