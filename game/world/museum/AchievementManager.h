#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/loaders/csv_loaders/AchievementsLoaderCSV.h"
#include <map>

class Core;
class DataManager;
class LoadersManager;
class StoriesManager;

/// How far the player is with one achievement. A level that is reached waits until he claims it in the museum; what he did
/// beyond it counts for the next.
class AchievementDef {
public:
    AchievementDef() = default;
    /// `confirmedLevel` is the last one that was claimed.
    AchievementDef(int id, AchievementLevels levels, int confirmedLevel, int level, int progress, bool confirmed,
                   bool done = false);
    int getId() const { return _id; }
    int getLevel() const { return _level; }
    int getMaxLevel() const { return _maxLevel; }
    int getProgress() const { return _progress; }
    void setProgress(int value) { _progress = value; }
    int getMaxProgress() const { return _maxProgress; } // of this level
    int getTotalProgress() const { return _totalProgress; }
    bool isCompleted() const { return _done; }
    bool isConfirmed() const { return _confirmed; } // false: a reward waits
    void setConfirm(bool value) { _confirmed = value; }
    void levelUp(); // after the claim
    std::vector<ItemDef> getRewardsForSegmentedRegion(int region) const;

private:
    const AchievementLevelDef* getLevelDef(int level) const;
    int _id = 0, _level = 1, _maxLevel = 0, _progress = 0, _maxProgress = 0, _totalProgress = 0;
    bool _done = false, _confirmed = true;
    AchievementLevels _levels;
};

/// Counts what the player does. Features report it here, or by their events.
class AchievementManager : public AbstractGameObject {
public:
    AchievementManager(LoadersManager* loadersManager, DataManager* dataManager, StoriesManager* storyManager);
    /// Hears of what is collected, dug, produced and cleared.
    void listen(Core* core);

    void achievementChange(const std::string& type, const std::string& action, int objectId, int amount);
    AchievementDef* getAchievement(int id); // null: he doesn't know it
    const std::map<int, AchievementDef>& getItems() const { return _achievements; }
    bool haveAchievements() const; // one level at least
    bool isWaitingConfirmation() const;
    /// Claims a level: the server is told; the caller pays the rewards.
    void confirm(int id, const std::map<int, int>& afterClaimUsables = {});
    /// A film was seen for the level that waits: its reward is multiplied until it is claimed, also after a new start.
    void filmSeen(int id, const VideoRewardGeneratedId& film);
    std::optional<VideoRewardGeneratedId> getFilm(int id) const;
    bool isInABVideoTesting() const; // films are offered at all

    GCallback0 onAchievementLevelUp; // a level waits
    GCallback1<int> onAchievementConfirmed;

private:
    void eventAchievementStart(int eventId);
    void checkLevel(AchievementDef& achievement);
    AchievementsLoaderCSV& table() const;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<DataManager> _dataManager;
    WeakRef<StoriesManager> _storyManager;
    std::map<int, AchievementDef> _achievements, _hiddenStoryAchievements; // those of stories that rest
};
