#pragma once
#include "client/IGameFacts.h"

/// Tells the client library's reports and requests who plays, and where.
class GameFacts : public IGameFacts {
public:
    static void install();
    std::string playerId() override;
    bool isTester() override;
    bool isFakeLogin() override;
    bool areRequestsLogged() override;
    double serverTimestamp() override;
    std::string loginType() override;
    int lastMine() override;
    void connectionWorks() override;
    std::string videoDebugLog() override;
};
