#pragma once
#include "game/screens/AbstractPopup.h"

class Button;
class SandGlass;
class TeamChestTaskManager;

/// Changes a task for the team chest, for gems or for watching a film. The data "task_id" is the task's definition.
class TaskChangePopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/task_change_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    void changeByGem();
    void showVideo();
    bool isWatching() const;
    TeamChestTaskManager* tasks() const;
    WeakRef<Button> _videoButton;
    Ref<SandGlass> _sandGlass;
};
