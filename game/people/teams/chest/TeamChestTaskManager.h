#pragma once
#include "game/player/tasks/TaskManager.h"

class Core;
class TeamChestManager;
struct VideoRewardGeneratedId;

/// The player's tasks for the team chest. One that was handed in or changed gives way to another, which is drawn by chance.
class TeamChestTaskManager : public TaskManager {
public:
    TeamChestTaskManager(Core* core, TeamChestManager* manager, std::vector<TaskDef> tasks);
    int addProgress(const std::string& p_actionType, double p_progress) override; // not in the last hours
    int getTaskChangeGemCost() const;
    bool claimTask(int taskId); // false: it isn't done, or the time is over
    /// `video`: the film that paid for it; null: gems did.
    bool changeTask(int taskId, const VideoRewardGeneratedId* video);

private:
    int replace(int index); // gives the new task's id; 0: none follows
    std::vector<int> getAllowedTasks(int replaced) const;
    WeakRef<Core> _core;
    WeakRef<TeamChestManager> _teamChestManager;
};
