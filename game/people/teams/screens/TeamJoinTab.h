#pragma once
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
    void invalidateMyInvites(const std::vector<Ref<TeamDef>>& teams);
    void teamDataRetrieved(const std::vector<Ref<TeamDef>>& teams);
    void searchTeamDataRetrieved(const std::vector<Ref<TeamDef>>& teams);
    void noTeamDataRetrieved();
    void initInviteTeamScrollableElementVisual(TeamDef* team);
    void initJoinTeamScrollableElementVisual(TeamDef* team);
    void setSearched(bool value);
    void onSearchBtn_handler();
    void onSearchCancelBtn_handler();
    void onTeamDetailAcceptInvite_handler(TeamDef* team);
    void onTeamDetailRejectInvite_handler(TeamDef* team);

    Ref<TextInputWrapper> _tiSearchWrapper;
    bool _searched = false; // the list shows what was searched for
    Ref<Button> _searchButton, _cancelSearchButton;
};
