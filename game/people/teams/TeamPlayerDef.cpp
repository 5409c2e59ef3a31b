#include "game/people/teams/TeamPlayerDef.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"

TeamPlayerDef::TeamPlayerDef(int p_playerId, int p_playerPictureId, const std::string& p_playerName, int p_level,
                             int p_playerScore, const std::string& p_country, int p_teamId, int p_teamLeftAt)
    : playerId(p_playerId), playerPictureId(p_playerPictureId), playerName(p_playerName), playerLevel(p_level),
      playerScore(p_playerScore), country(p_country),
      isDataInvalid(!p_playerId || !p_playerPictureId || !p_level || p_playerName.empty()), teamId(p_teamId),
      teamLeftAt(p_teamLeftAt) {
    if (isDataInvalid)
        MurroError::warning("TeamPlayerDef.new",
                            "Data from server was not properly parsed. p_playerId: " + formatNumber(p_playerId) +
                                ", p_playerPictureId: " + formatNumber(p_playerPictureId) +
                                ", p_playerName: " + p_playerName + ", p_level: " + formatNumber(p_level));
}
