#include "game/seasons/daily/DailyTasksTaskManager.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/DailyTasksLoaderCSV.h"
#include "game/player/energy/EnergyManagers.h"
#include <algorithm>

DailyTasksTaskManager::DailyTasksTaskManager(int dailyTaskId, std::vector<TaskDef> tasks,
                                             std::vector<TaskDef> completed, DailyTasksLoaderCSV* table,
                                             DataManager* dataManager, GlobalTaskManager* global,
                                             EnergyManagers* energy, std::function<int(const std::string&)> countLeft)
    : TaskManager(std::move(tasks), global), _dailyTaskId(dailyTaskId), _completedTasks(std::move(completed)),
      _table(table), _dataManager(dataManager), _energy(energy), _countLeft(std::move(countLeft)) {
    evaluate();
    for (TaskDef& task : _tasks) task.evaluateStaticProgress(*energy);
}

int DailyTasksTaskManager::getNewTaskCooldown() const { return _table->getNewTaskCooldown(_dailyTaskId); }

std::vector<int> DailyTasksTaskManager::getTasksToCome() const {
    std::vector<int> ids = _table->getTaskIds(_dailyTaskId);
    for (const std::vector<TaskDef>* known : {&_tasks, &_completedTasks})
        for (const TaskDef& task : *known) std::erase(ids, task.def_id);
    std::erase_if(ids, [this](int id) { return !canBeDone(_table->tasks().getTask(id)); });
    return ids;
}

bool DailyTasksTaskManager::canBeDone(const TaskDef& task) const {
    return task.maxProgress - task.progress <= _countLeft(task.type);
}

int DailyTasksTaskManager::getNumberOnCooldown(const std::vector<TaskDef>& tasks) const {
    return int(std::count_if(tasks.begin(), tasks.end(),
                             [time = ServerTime::now(), cooldown = getNewTaskCooldown()](const TaskDef& t) {
                                 return t.isOnCooldown(time, cooldown);
                             }));
}

bool DailyTasksTaskManager::isCompleted() const {
    return _tasks.empty() || (getTasksToCome().empty() && std::all_of(_tasks.begin(), _tasks.end(),
                                                                      [](const TaskDef& t) { return t.isClaimed(); }));
}

/// Claimed tasks leave their places, and those whose time still runs come back as far as others are to follow them.
void DailyTasksTaskManager::evaluate() {
    std::erase_if(_tasks, [this](const TaskDef& t) { return !t.isFinished() && !canBeDone(t); });
    int toCome = int(getTasksToCome().size());
    std::vector<int> freed;
    for (int i = 0; i < getTasksLength(); ++i) {
        if (!_tasks[size_t(i)].isClaimed()) continue;
        freed.push_back(i);
        _completedTasks.push_back(_tasks[size_t(i)]);
    }
    std::erase_if(_tasks, [](const TaskDef& t) { return t.isClaimed(); });
    std::stable_sort(_completedTasks.begin(), _completedTasks.end(),
                     [](const TaskDef& a, const TaskDef& b) { return a.completed_at < b.completed_at; });
    bool hadFreed = !freed.empty();
    showCoolingTasks(freed, toCome);
    int before = getTasksLength();
    generateNewTasks(freed, toCome);
    bool isWaiting = waitForNextTask();
    if (hadFreed || getTasksLength() != before || isWaiting) dispatchTasksChangedNextFrame();
}

void DailyTasksTaskManager::showCoolingTasks(std::vector<int>& freed, int toCome) {
    // the last one has a place already
    if (toCome == 1 && getTasksLength() + getNumberOnCooldown(_completedTasks) < MAX_TASKS) return;
    for (auto task = _completedTasks.begin();
         task != _completedTasks.end() && toCome > 0 && getTasksLength() < MAX_TASKS;) {
        if (!task->isOnCooldown(ServerTime::now(), getNewTaskCooldown())) {
            ++task;
            continue;
        }
        put(*task, freed);
        task = _completedTasks.erase(task);
        --toCome;
    }
}

/// To the freed place that is furthest to the right.
void DailyTasksTaskManager::put(const TaskDef& task, std::vector<int>& freed) {
    int place = getTasksLength();
    if (!freed.empty()) {
        place = std::min(place, freed.back());
        freed.pop_back();
    }
    _tasks.insert(_tasks.begin() + place, task);
}

void DailyTasksTaskManager::generateNewTasks(std::vector<int>& freed, int toCome) {
    std::vector<int> ids = getTasksToCome();
    int count = std::min(MAX_TASKS - getTasksLength(), toCome - getNumberOnCooldown(_tasks));
    if (count < 1) return;
    ids.resize(std::min(ids.size(), size_t(count)));
    for (int id : ids) {
        TaskDef task = _table->tasks().getTask(id);
        task.evaluateStaticProgress(*_energy);
        put(task, freed);
        _dataManager->acceptDailyTask(id, _dailyTaskId, id == ids.back());
    }
    onTaskAdded.dispatch();
}

bool DailyTasksTaskManager::waitForNextTask() {
    _nextTask.stop();
    int wait = 0, time = ServerTime::now();
    for (const TaskDef& task : _tasks)
        if (int left = task.getRemainingCooldownTime(time, getNewTaskCooldown()); left > 0)
            wait = wait ? std::min(wait, left) : left;
    if (wait) _nextTask.set(time + wait, bind(this, &DailyTasksTaskManager::evaluate));
    return wait;
}

bool DailyTasksTaskManager::claimTask(int taskId) {
    TaskDef* task = getTaskByDefId(taskId);
    if (!task) {
        MurroError::warning("DailyTasksTasksManager.claimTask", "Task " + std::to_string(taskId) + " not found!");
        return false;
    }
    task->completed_at = ServerTime::now();
    _dataManager->finishDailyTask(taskId, _dailyTaskId);
    evaluate();
    return true;
}

/// The next task takes its place at once. Another look at all places would give this one to a claimed task that still
/// waits unseen.
void DailyTasksTaskManager::speedupCooldownOnTask(int taskId) {
    int place = getTaskIndex(taskId);
    if (place < 0 || !_tasks[size_t(place)].isOnCooldown(ServerTime::now(), getNewTaskCooldown())) {
        MurroError::warning("DailyTasksTasksManager.speedupCooldownOnTask",
                            "Task " + std::to_string(taskId) + " doesn't wait!");
        return evaluate();
    }
    TaskDef done = _tasks[size_t(place)];
    done.completed_at = ServerTime::now() - getNewTaskCooldown() - 1;
    removeTaskAtIndex(place);
    _completedTasks.push_back(done);
    std::vector<int> toCome = getTasksToCome();
    if (toCome.empty()) return;
    TaskDef next = _table->tasks().getTask(toCome.front());
    next.evaluateStaticProgress(*_energy);
    addTaskAtIndex(next, place);
    _dataManager->acceptDailyTask(next.def_id, _dailyTaskId, true);
    onTaskAdded.dispatch();
}

int DailyTasksTaskManager::reportFulfilled(int finished) {
    if (finished) onTaskFulfilled.dispatch();
    return finished;
}

int DailyTasksTaskManager::addProgress(const std::string& p_actionType, double p_progress) {
    return reportFulfilled(TaskManager::addProgress(p_actionType, p_progress));
}
int DailyTasksTaskManager::setProgress(const std::string& p_actionType, int p_progress) {
    return reportFulfilled(TaskManager::setProgress(p_actionType, p_progress));
}
