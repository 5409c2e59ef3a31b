#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/GTween.h"
#include "game/backend/records/TaskDef.h"
#include <vector>

class GlobalTaskManager;

/// Keeps one feature's tasks and counts what the player does for them. It listens to the global task manager for life.
class TaskManager : public Object {
public:
    TaskManager(std::vector<TaskDef> p_tasks, GlobalTaskManager* p_global);

    const std::vector<TaskDef>& getTasks() const { return _tasks; }
    int getTasksLength() const { return int(_tasks.size()); }
    TaskDef* getTaskByDefId(int id); // null: none
    std::vector<int> getAllTasksDefIds() const;
    int getTaskIndex(int def_id) const; // -1: none
    bool isAnyTaskFinished() const;

    /// Adds to every unfinished task of that type; gives how many of them it finished.
    virtual int addProgress(const std::string& p_actionType, double p_progress);
    /// Sets every unclaimed task of that type; gives how many became finished.
    virtual int setProgress(const std::string& p_actionType, int p_progress);
    bool addProgressByTaskDefId(int p_taskDefId, int p_progress);
    void addTask(const TaskDef& p_task);
    void addTaskAtIndex(const TaskDef& task, int p_index);
    bool removeTask(int p_task_def_id);
    bool removeTaskAtIndex(int p_index);
    /// Told at the first of a burst of changes, and once more a moment after it.
    GCallback0& getTaskChangedCallback() { return _tasksChanged; }

protected:
    void onDispose() override;
    void dispatchTasksChangedNextFrame();
    std::vector<TaskDef> _tasks;

private:
    void dispatchTasksChanged();
    WeakRef<GlobalTaskManager> _global;
    GCallback0 _tasksChanged;
    bool _dispatchingChanged = false;
};

/// Tells every task manager what the player does.
class GlobalTaskManager : public AbstractGameObject {
public:
    void doTaskAction(const std::string& p_actionType, double p_progress);
    void setTaskProgress(const std::string& p_actionType, int p_progress);
    void addTaskManager(TaskManager* p_manager);
    void removeTaskManager(TaskManager* p_manager);

private:
    std::vector<WeakRef<TaskManager>> _managers;
};
