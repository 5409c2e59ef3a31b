#pragma once
#include "game/screens/AbstractPopup.h"

class ShowVideoCommand;
class TeamChestTaskManager;

/// Changes a task for the team chest, for gems or for watching a film. The data "task_id" is the task's definition.
class TaskChangePopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/task_change_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;
    bool canClose() const override { return !_showVideoCommand; }

private:
    void changeByGem();
    void showVideo();
    void videoEnded();
    TeamChestTaskManager* tasks() const;
    Ref<ShowVideoCommand> _showVideoCommand;
};
