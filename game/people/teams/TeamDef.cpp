#include "game/people/teams/TeamDef.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"

TeamDef::TeamDef(int p_teamId, int p_teamPictureId, const std::string& p_teamName, const std::string& p_teamDescription,
                 int p_memberCount, const std::string& p_country, bool p_isOpen)
    : teamId(p_teamId), teamPictureId(p_teamPictureId), teamName(p_teamName), teamDescription(p_teamDescription),
      teamCountry(p_country), memberCount(p_memberCount), isOpen(p_isOpen),
      isDataInvalid(!p_teamPictureId || p_teamName.empty()) {
    if (isDataInvalid)
        MurroError::warning("TeamDef.new",
                            "Data from server was not properly parsed. p_teamId: " + formatNumber(p_teamId) +
                                ", p_teamPictureId: " + formatNumber(p_teamPictureId) + ", p_teamName: " + p_teamName +
                                ", p_memberCount: " + formatNumber(p_memberCount));
}

Ref<TeamDef> TeamDef::clone() const {
    Ref<TeamDef> copy =
        make<TeamDef>(teamId, teamPictureId, teamName, teamDescription, memberCount, teamCountry, isOpen);
    copy->teamPlayers = teamPlayers;
    copy->levelReq = levelReq;
    copy->teamScore = teamScore;
    return copy;
}

void TeamDef::setTeamPlayers(const std::vector<Ref<TeamPlayerDef>>& players) {
    teamPlayers = players;
    if (teamScore) return;
    for (const Ref<TeamPlayerDef>& player : players) teamScore += player->playerScore;
}

int TeamDef::getDescrptionLength() const { return utf16Length(teamDescription); }
