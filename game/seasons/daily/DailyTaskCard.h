#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/TaskDef.h"
#include <vector>

class Button;
class Core;
class DailyTasksManager;
class FloatingTextElement;
class GUIElement;
class SandGlass;
class ScreenAssetWrapper;
struct ItemDef;

/// One place of the daily tasks on their screen: what is to be done, how far it is, and the claim; after that the time until
/// the next task comes.
class DailyTaskCard : public Object {
public:
    static constexpr const char* TOKEN = "daily_task_token"; // its picture
    /// Claimed tokens fly to `tokenTarget`.
    DailyTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget);
    void setData(const TaskDef& task);

protected:
    void onDispose() override;

private:
    void showRewards();
    void addReward(const char* folder, const std::string& asset, const std::string& amount);
    void showCooldown();
    void claim();
    void showVideo(); // ends the wait for the next task
    GUIElement* part(const char* name) const;
    DailyTasksManager& manager() const;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    WeakRef<GUIElement> _tokenTarget;
    Ref<GUIElement> _element;
    std::vector<Ref<Button>> _buttons;
    TaskDef _task;
    RunningTween _timer;
    Ref<SandGlass> _sandGlass;
    bool _isWatching = false; // the film that ends this wait
    Ref<FloatingTextElement> _noFilm;
};
