#pragma once
#include "base/Object.h"
#include <string>

/// Somebody applies to a closed team. Of the player's own applications the server tells the team's score, level, name
/// and logo; of those to his team the applicant's.
class TeamJoinRequestDef : public Object {
public:
    TeamJoinRequestDef(int p_playerId, int p_createdAt, int p_score, int p_level, const std::string& p_name, int p_logo,
                       int p_teamId, int p_teamLeftAt)
        : playerId(p_playerId), createdAt(p_createdAt), score(p_score), level(p_level), name(p_name),
          playerLogo(p_logo), teamId(p_teamId), teamLeftAt(p_teamLeftAt) {}

    const int playerId, createdAt, score, level;
    const std::string name;
    const int playerLogo, teamId;
    const int teamLeftAt; // 0: he has never left one
};
