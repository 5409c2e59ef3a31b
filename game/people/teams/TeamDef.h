#pragma once
#include "game/people/teams/TeamPlayerDef.h"
#include <vector>

/// A team: the player's own, one that he found or that invites him, or one that is being founded or edited.
class TeamDef : public Object {
public:
    TeamDef(int p_teamId, int p_teamPictureId, const std::string& p_teamName, const std::string& p_teamDescription,
            int p_memberCount, const std::string& p_country, bool p_isOpen);
    Ref<TeamDef> clone() const; // with the same members
    // a team without a score gets the sum of theirs
    void setTeamPlayers(const std::vector<Ref<TeamPlayerDef>>& players);
    int getDescrptionLength() const; // as UTF-16 counts

    int teamId; // 0 while it is being founded
    int teamPictureId; // of the table g_teams
    std::string teamName, teamDescription, teamCountry;
    std::vector<Ref<TeamPlayerDef>> teamPlayers; // may be empty: lists of teams come without members
    int levelReq = 0; // the level that it asks of those who join
    int memberCount;
    bool isOpen; // anybody may join; a closed one takes applications
    int teamScore = 0;
    bool isDataInvalid = false; // what the server sent can't be used
};
