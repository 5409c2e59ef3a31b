#pragma once
#include "engine/tween/RunningTween.h"
#include "game/player/tasks/TaskCard.h"

class DailyTasksManager;
class FloatingTextElement;
class SandGlass;

/// One place of the daily tasks on their screen: what is to be done, how far it is, and the claim; after that the time until
/// the next task comes.
class DailyTaskCard : public TaskCard {
public:
    static constexpr const char* TOKEN = "daily_task_token"; // its picture
    /// Claimed tokens fly to `tokenTarget`.
    DailyTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget);
    void setData(const TaskDef& task);

protected:
    void onDispose() override;

private:
    void showRewards();
    void addReward(const std::string& folder, const std::string& asset, const std::string& amount);
    void showCooldown();
    void claim();
    void showVideo(); // ends the wait for the next task
    DailyTasksManager& manager() const;

    RunningTween _timer;
    Ref<SandGlass> _sandGlass;
    bool _isWatching = false; // the film that ends this wait
    Ref<FloatingTextElement> _noFilm;
};
