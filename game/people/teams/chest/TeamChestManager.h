#pragma once
#include "engine/GCallback.h"
#include "game/backend/ServerAlarm.h"
#include "game/managers/GameManagerInstance.h"

class Core;
class TeamChestTaskManager;

/// Some days in which the members of a team do tasks for map tokens. These fill the team's chests, one after the other; what
/// is in them comes by mail. In the last hours tasks can only be handed in.
class TeamChestManager : public GameManagerInstance {
public:
    /// How far the team is with the chest that it fills now.
    struct Chest {
        int id = 0, tokens = 0, maxTokens = 0, filledBefore = 0; // id 0: there is none
    };

    void init(Core* core);
    void update() override;
    bool isRunning() const;
    bool isUnlocked() const; // he is in a team
    bool isRunningFirstPart() const; // tasks can be done
    int getSecondsToChange() const; // to the last hours, then to the end
    int getTeamChestId() const { return _teamChestId; } // 0: none
    // null: he is in no team. Who comes in the last hours has the finished ones.
    TeamChestTaskManager* getTaskManager() const { return _tasksManager.get(); }
    int getMapTokens() const { return _mapTokens; } // of the whole team
    void addMapTokens(int amount);
    Chest getChest() const;
    GCallback0 onStateChanged; // the last hours begin, or it is over

protected:
    void dispose_protected() override;

private:
    void readWeek();
    void waitForChange();
    void createTasks();
    WeakRef<Core> _core;
    int _teamChestId = 0, _timeSecondPartStart = 0, _timeEnd = 0, _mapTokens = 0;
    Ref<TeamChestTaskManager> _tasksManager;
    ServerAlarm _change;
};
