#pragma once
#include "client/AbstractGameObject.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamPlayerDef.h"
#include <vector>

class ButtonBase;
class Core;
class GUIElement;
class ScreenAssetWrapper;
class TeamList;
class TeamsManager;

/// One page of the team screen: its element, and a list of teams or members that the finger scrolls.
class TeamTab : public AbstractGameObject {
public:
    TeamTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);

    virtual void invalidate() = 0; // it is opened
    virtual void destroyScrollables(); // it is left
    virtual void hideTextInputs() {}
    virtual void restoreTextInputs() {}
    virtual void invalidateAlreadyAppliedButtons(); // he has applied to other teams
    void invalidateMyPlayerLogo(int logoId); // he has chosen another picture

protected:
    struct Row {
        Ref<GUIElement> element;
        Ref<TeamDef> team; // one of the two
        Ref<TeamPlayerDef> player;
        bool isInvite = false;
        std::vector<Ref<ButtonBase>> buttons;
    };
    GUIElement* get(const char* name) const;
    TeamsManager* getTeamManager() const;
    int getMyId() const;
    void createList(const char* area, const char* holder);
    Row& addRow(const char* prototype, TeamDef* team, TeamPlayerDef* player);
    void removeRow(const GUIElement* element);
    void addButton(Row& row, const char* element, const Callback<>& action);
    void showTeam(int teamId);
    virtual void showPlayer(TeamPlayerDef* player);
    virtual void playerNameSuccesfullyEdited();
    void dispose_protected() override;

    WeakRef<Core> _core;
    WeakRef<GUIElement> _tabPrototypeInstance;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    Ref<TeamList> _list;
    std::vector<Row> _rows;
};
