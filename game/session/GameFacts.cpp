#include "game/session/GameFacts.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/login/LoginManager.h"
#include "game/money/ads/VideoRewardsManager.h"

void GameFacts::install() {
    static GameFacts facts;
    IGameFacts::instance = &facts;
}

std::string GameFacts::playerId() { return Session::getUid(); }
bool GameFacts::isTester() { return Session::isTester(); }
bool GameFacts::isFakeLogin() { return !Session::testerFakeLogin.empty(); }
bool GameFacts::areRequestsLogged() { return Session::logRequestsEnabled; }
double GameFacts::serverTimestamp() { return ServerTime::getTimestamp(); }

std::string GameFacts::loginType() {
    LoginManager* login = Core::instance ? Core::instance->getLoginManager() : nullptr;
    if (!login || login->isFakeLogin()) return "fake_login";
    if (login->hasAppleLogin()) return "apple";
    if (login->hasFacebookLogin()) return "fb";
    return login->hasPortalLogin() ? "portal" : "guest";
}

int GameFacts::lastMine() {
    DataManager* data = Core::instance ? Core::instance->getDataManager() : nullptr;
    return data ? data->getLastMine() : 0;
}

void GameFacts::connectionWorks() {
    if (Core::instance) Core::instance->hideNoConnectionIndicator();
}

std::string GameFacts::videoDebugLog() { return VideoRewardsManager::getDebugLog(); }
