#include "game/player/tasks/TaskManager.h"
#include <algorithm>

TaskManager::TaskManager(std::vector<TaskDef> p_tasks, GlobalTaskManager* p_global)
    : _tasks(std::move(p_tasks)), _global(p_global) {
    if (p_global) p_global->addTaskManager(this);
}

TaskDef* TaskManager::getTaskByDefId(int id) {
    int index = getTaskIndex(id);
    return index < 0 ? nullptr : &_tasks[size_t(index)];
}

int TaskManager::getTaskIndex(int def_id) const {
    auto found = std::find_if(_tasks.begin(), _tasks.end(), [&](const TaskDef& t) { return t.def_id == def_id; });
    return found != _tasks.end() ? int(found - _tasks.begin()) : -1;
}

std::vector<int> TaskManager::getAllTasksDefIds() const {
    std::vector<int> ids;
    for (const TaskDef& task : _tasks) ids.push_back(task.def_id);
    return ids;
}

bool TaskManager::isAnyTaskFinished() const {
    return std::any_of(_tasks.begin(), _tasks.end(), [](const TaskDef& t) { return t.isFinished(); });
}

int TaskManager::addProgress(const std::string& p_actionType, double p_progress) {
    int finished = 0;
    bool touched = false;
    for (TaskDef& task : _tasks) {
        if (task.type != p_actionType || task.isFinished()) continue;
        touched = true;
        task.setProgress(task.progress + p_progress);
        finished += task.isFinished();
    }
    if (touched) dispatchTasksChangedNextFrame();
    return finished;
}

int TaskManager::setProgress(const std::string& p_actionType, int p_progress) {
    int finished = 0;
    bool touched = false;
    for (TaskDef& task : _tasks) {
        if (task.type != p_actionType || task.completed_at > 0) continue;
        touched = true;
        bool before = task.isFinished();
        task.setProgress(p_progress);
        finished += !before && task.isFinished();
    }
    if (touched) dispatchTasksChangedNextFrame();
    return finished;
}

bool TaskManager::addProgressByTaskDefId(int p_taskDefId, int p_progress) {
    bool touched = false;
    for (TaskDef& task : _tasks) {
        if (task.def_id != p_taskDefId || task.isFinished()) continue;
        task.setProgress(task.progress + p_progress);
        touched = true;
    }
    if (touched) dispatchTasksChangedNextFrame();
    return touched;
}

void TaskManager::addTask(const TaskDef& p_task) { addTaskAtIndex(p_task, getTasksLength()); }

void TaskManager::addTaskAtIndex(const TaskDef& task, int p_index) {
    _tasks.insert(_tasks.begin() + std::clamp(p_index, 0, getTasksLength()), task);
    dispatchTasksChangedNextFrame();
}

bool TaskManager::removeTask(int p_task_def_id) { return removeTaskAtIndex(getTaskIndex(p_task_def_id)); }

bool TaskManager::removeTaskAtIndex(int p_index) {
    if (p_index < 0 || p_index >= getTasksLength()) return false;
    _tasks.erase(_tasks.begin() + p_index);
    dispatchTasksChangedNextFrame();
    return true;
}

void TaskManager::dispatchTasksChangedNextFrame() {
    if (_dispatchingChanged) return;
    _dispatchingChanged = true;
    GTween::delay(0.1, bind(this, &TaskManager::dispatchTasksChanged));
    _tasksChanged.dispatch();
}

void TaskManager::dispatchTasksChanged() {
    _dispatchingChanged = false;
    _tasksChanged.dispatch();
}

void TaskManager::onDispose() {
    if (_global) _global->removeTaskManager(this);
    _tasks.clear();
    Object::onDispose();
}

void GlobalTaskManager::doTaskAction(const std::string& p_actionType, double p_progress) {
    for (const WeakRef<TaskManager>& manager : std::vector<WeakRef<TaskManager>>(_managers))
        if (manager) manager->addProgress(p_actionType, p_progress);
}

void GlobalTaskManager::setTaskProgress(const std::string& p_actionType, int p_progress) {
    for (const WeakRef<TaskManager>& manager : std::vector<WeakRef<TaskManager>>(_managers))
        if (manager) manager->setProgress(p_actionType, p_progress);
}

void GlobalTaskManager::addTaskManager(TaskManager* p_manager) {
    removeTaskManager(p_manager);
    if (p_manager) _managers.emplace_back(p_manager);
}

void GlobalTaskManager::removeTaskManager(TaskManager* p_manager) {
    std::erase_if(_managers, [&](const WeakRef<TaskManager>& m) { return !m || m == p_manager; });
}
