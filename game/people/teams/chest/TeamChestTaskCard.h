#pragma once
#include "game/player/tasks/TaskCard.h"

class TeamChestTaskManager;

/// A task for the team chest on its screen: how far it is, the tokens that it brings, and the way to hand it in or to change it.
class TeamChestTaskCard : public TaskCard {
public:
    static constexpr const char *TOKEN = "map_token", *PICTURES = "graphics/gui/team_chest/";
    /// Tokens fly to `tokenTarget`.
    TeamChestTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget);
    void setData(const TaskDef& task);

private:
    void showPicture(const char* name, const std::string& picture, double width);
    void claim();
    TeamChestTaskManager* tasks() const;
};
