#pragma once
#include "engine/GCallback.h"
#include "game/backend/loaders/csv_loaders/DailyTasksLoaderCSV.h"
#include "game/managers/GameManagerInstance.h"
#include <vector>

class Core;
class DailyTasksTaskManager;
class QuestDef;

/// The campaign of daily tasks that the player is in: its tokens and the rewards for them. It begins with a quest and ends
/// when all tasks are done and all rewards taken.
class DailyTasksManager : public GameManagerInstance {
public:
    enum class RewardState { NOT_FINISHED, FINISHED, CLAIMED };

    static inline bool DAILY_TASKS_ENABLED = false; // for his test group: new campaigns may begin
    void init(Core* core);
    void begin() override; // with what the profile says
    bool isRunning() const { return _dailyTaskId > 0; }
    int getDailyTaskId() const { return _dailyTaskId; }
    int getTokenAmount() const { return _tokenAmount; }
    const std::vector<int>& getClaimedRewards() const { return _claimedRewards; }
    DailyTasksTaskManager* getTasksTaskManager() const { return _tasksManager; } // null: no campaign
    GCallback0 onChanged;

    void openDailyTaskScreen();
    bool isFreshlyStarted() const { return _isFreshlyStarted; }
    bool isAnyTaskOrRewardNew() const { return _isAnyTaskOrRewardNew; }
    void markAsSeen() { _isAnyTaskOrRewardNew = false; }

    void claimTask(int taskId); // a finished one
    // The track of rewards, from the cheapest
    const std::vector<DailyTaskMainRewardDef>& getRewards() const { return _rewards; }
    int getRelativeReqForMainReward(int index) const; // tokens from the reward before to this one
    double getFill(int index) const; // how much of them the player has, 0 to 1
    RewardState getRewardState(int index) const;
    int getFirstIndex(RewardState state) const; // -1: none is in that state
    void claimMainReward(int index);

protected:
    void dispose_protected() override;

private:
    void checkToStartDailyTask(QuestDef* quest);
    void start(int id, const std::vector<TaskDef>& tasks, const std::vector<TaskDef>& completedTasks);
    void evaluateCompleted();
    void markAsNew() { _isAnyTaskOrRewardNew = true; }
    DailyTasksLoaderCSV& table() const;

    WeakRef<Core> _core;
    int _dailyTaskId = 0, _tokenAmount = 0;
    std::vector<int> _claimedRewards;
    std::vector<DailyTaskMainRewardDef> _rewards;
    Ref<DailyTasksTaskManager> _tasksManager;
    bool _isFreshlyStarted = false, _isAnyTaskOrRewardNew = false;
};
