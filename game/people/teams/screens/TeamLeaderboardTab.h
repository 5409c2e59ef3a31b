#pragma once
#include "game/people/teams/screens/TeamTab.h"
#include <string>

/// The best teams and the best players, of the world and of the player's country. His own row stays below the list while
/// its place isn't in sight.
class TeamLeaderboardTab : public TeamTab {
public:
    static constexpr const char *TEAMS_WORLD = "teams_world_selected", *TEAMS_LOCAL = "teams_local_selected",
                                *MEMBERS_WORLD = "members_world_selected", *MEMBERS_LOCAL = "members_local_selected";

    TeamLeaderboardTab(Core* core, GUIElement* tabPrototypeInstance, ScreenAssetWrapper* assetWrapper);
    void invalidate() override;
    void destroyScrollables() override;

protected:
    void playerNameSuccesfullyEdited() override;

private:
    void setupRegionBadges();
    std::string getLocalMemberString() const;
    std::string getLocalTeamString() const;
    void select(const char* board);
    void showNotice(const char* text);
    void leaderboardTeamDataRetrieved(const std::vector<Ref<TeamDef>>& teams, int position);
    void leaderboardMemberDataRetrieved(const std::vector<Ref<TeamPlayerDef>>& players, int position);
    void addAnchoredRow(const char* prototype);
    void finishList(int position);
    void setRank(GUIElement* row, int position);
    void invalidateOwnRow(); // it shows while its place is out of sight

    std::string _state; // the board that is shown
    int _request = 0; // answers to older ones are dropped
    WeakRef<GUIElement> _ownRow; // in the list; null: he isn't among the best
    Ref<GUIElement> _anchoredRow;
};
