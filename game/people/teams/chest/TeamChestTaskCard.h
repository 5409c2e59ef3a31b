#pragma once
#include "base/Object.h"
#include "game/backend/records/TaskDef.h"
#include <vector>

class Button;
class Core;
class GUIElement;
class ScreenAssetWrapper;
class TeamChestTaskManager;

/// A task for the team chest on its screen: how far it is, the tokens that it brings, and the way to hand it in or to change it.
class TeamChestTaskCard : public Object {
public:
    static constexpr const char *TOKEN = "map_token", *PICTURES = "graphics/gui/team_chest/";
    /// Tokens fly to `tokenTarget`.
    TeamChestTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget);
    void setData(const TaskDef& task);

protected:
    void onDispose() override;

private:
    void showPicture(const char* name, const std::string& picture, double width);
    void claim();
    GUIElement* part(const char* name) const;
    TeamChestTaskManager* tasks() const;

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    WeakRef<GUIElement> _tokenTarget;
    Ref<GUIElement> _element;
    std::vector<Ref<Button>> _buttons;
    TaskDef _task;
};
