#pragma once
#include "game/managers/GameManagerInstance.h"

class Core;

/// Passes on to the device's analytics what players do: levels, gems, screens, quests, achievements.
class FirebaseTracking : public GameManagerInstance {
public:
    void init(Core* core);

private:
    void trackGemsChanged(int amount);
    void trackQuestFinished(int questId);
    WeakRef<Core> _core;
    bool _wasTutorialFinished = false;
};
