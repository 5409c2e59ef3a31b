#pragma once
#include "game/backend/ServerAlarm.h"
#include "game/player/tasks/TaskManager.h"
#include <functional>

class DailyTasksLoaderCSV;
class DataManager;
class EnergyManagers;

/// The three places for tasks of a campaign. A claimed task keeps its place for a while before the next one comes there;
/// when none is to follow, the place closes.
class DailyTasksTaskManager : public TaskManager {
public:
    static constexpr int MAX_TASKS = 3;

    /// `completed` are the tasks that were claimed before; `countLeft` tells how often he can still do one of a type.
    DailyTasksTaskManager(int dailyTaskId, std::vector<TaskDef> tasks, std::vector<TaskDef> completed,
                          DailyTasksLoaderCSV* table, DataManager* dataManager, GlobalTaskManager* global,
                          EnergyManagers* energy, std::function<int(const std::string&)> countLeft);
    bool claimTask(int taskId); // the server is told; false: it isn't here
    void speedupCooldownOnTask(int taskId); // the next task comes to its place now
    bool isCompleted() const; // all tasks were handed out and claimed
    int getNewTaskCooldown() const; // seconds
    // without those that keep a place
    const std::vector<TaskDef>& getCompletedTasks() const { return _completedTasks; }
    int addProgress(const std::string& p_actionType, double p_progress) override;
    int setProgress(const std::string& p_actionType, int p_progress) override;

    GCallback0 onTaskFulfilled, onTaskAdded;

private:
    void evaluate();
    void showCoolingTasks(std::vector<int>& freed, int toCome);
    void generateNewTasks(std::vector<int>& freed, int toCome);
    void put(const TaskDef& task, std::vector<int>& freed);
    bool waitForNextTask(); // true: one is to come
    std::vector<int> getTasksToCome() const;
    bool canBeDone(const TaskDef& task) const;
    int getNumberOnCooldown(const std::vector<TaskDef>& tasks) const;
    int reportFulfilled(int finished);

    int _dailyTaskId;
    std::vector<TaskDef> _completedTasks; // from the earliest claim
    WeakRef<DailyTasksLoaderCSV> _table;
    WeakRef<DataManager> _dataManager;
    WeakRef<EnergyManagers> _energy;
    std::function<int(const std::string&)> _countLeft;
    ServerAlarm _nextTask;
};
