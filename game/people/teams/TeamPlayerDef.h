#pragma once
#include "base/Object.h"
#include <string>

/// A player as the others see him: his member profile.
class TeamPlayerDef : public Object {
public:
    TeamPlayerDef(int p_playerId, int p_playerPictureId, const std::string& p_playerName, int p_level,
                  int p_playerScore, const std::string& p_country, int p_teamId, int p_teamLeftAt);

    int playerId, playerPictureId;
    std::string playerName;
    int playerLevel, playerScore;
    std::string country; // "" until the server tells it
    bool isTeamLeader = false, canChangePlayerNameForFree = false;
    bool isDataInvalid = false; // what the server sent can't be used
    int teamId; // 0: none
    int teamLeftAt; // when he last left one, in the server's seconds; 0: never
};
