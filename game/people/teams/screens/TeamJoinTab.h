#pragma once
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamTab.h"

class Button;
class TextInputWrapper;

/// Where a player finds a team: those that invite him, and below them some that would suit him; or those whose names hold
/// what he searches for.
class TeamJoinTab : public TeamTab {
public:
    TeamJoinTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);
    void invalidate() override;
    void hideTextInputs() override;
    void restoreTextInputs() override;

protected:
    void dispose_protected() override;

private:
    void listInvitationsAndRecommendations();
    TeamsManager::TeamsCallback forThisList(const TeamsManager::TeamsCallback& callback);
    Callback<> noAnswer();
    void showNotice(const char* text); // where the list would be
    void getRecommendedTeams();
    void invalidateMyInvites(const std::vector<Ref<TeamDef>>& teams);
    void teamDataRetrieved(const std::vector<Ref<TeamDef>>& teams);
    void initInviteTeamScrollableElementVisual(TeamDef* team);
    void initJoinTeamScrollableElementVisual(TeamDef* team);
    void setSearched(bool value);
    void onSearchBtn_handler();
    void onSearchCancelBtn_handler();
    void onTeamDetailAcceptInvite_handler(TeamDef* team);
    void onTeamDetailRejectInvite_handler(TeamDef* team);

    Ref<TextInputWrapper> _tiSearchWrapper;
    bool _searched = false; // the list shows what was searched for
    int _request = 0; // answers to older ones are dropped
    Ref<Button> _searchButton, _cancelSearchButton;
};
