#pragma once
#include "game/screens/AbstractScreen.h"
#include <vector>

class Button;
class TeamChestChestAnimation;
class TeamChestManager;
class TeamChestTaskCard;
class TeamList;

/// The team chest: the player's tasks, the chest that the team fills, and how it works.
class TeamChestScreen : public AbstractScreen {
public:
    // states of its prototype
    static constexpr const char *TAB_TASKS = "tasks", *TAB_REWARDS = "rewards",
                                *TAB_LEADERBOARD_TEAM = "leaderboard_team", *TAB_INFO = "info";
    TeamChestScreen() { showLoading = true; }
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    IMurroCameraController* getCamera() const override;
    void initBeforeFirstShow_custom() override { setupUI(); }
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    void invalidate(); // the last hours began, or it is over
    void openTab(const std::string& tab);
    void refreshTasks();
    void refreshChest();
    void refreshMembers();
    void refreshTime();
    TeamChestManager& manager() const;
    WeakRef<GUIElement> _view;
    std::string _currentTab = TAB_TASKS; // it opens there again
    std::vector<Ref<Button>> _buttons;
    std::vector<Ref<TeamChestTaskCard>> _taskClips;
    Ref<TeamChestChestAnimation> _chestSpine;
    Ref<TeamList> _members;
    double _sinceRefresh = 0;
};
