#include "game/money/ads/OnlineCheckController.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include <algorithm>

bool OnlineCheckController::isOnline() {
    if (!_dataManager) return false;
    _pingResponseTimeStamp = std::max(_pingResponseTimeStamp, _dataManager->getLastSyncResponseTimestamp());
    return ServerTime::getTimestamp() - _pingResponseTimeStamp <= MAX_SYNC_AGE_TO_EVALUATE_AS_ONLINE;
}

void OnlineCheckController::checkOnlineStatus(const Callback<>& onOnline, const Callback<>& onOffline) {
    _onlineCallbacks.push_back(onOnline);
    _offlineCallbacks.push_back(onOffline);
    if (isOnline()) decide(true);
    else if (!_pingStartTimestamp) callPing();
}

void OnlineCheckController::callPing() {
    if (!_dataManager) return decide(false);
    _pingStartTimestamp = ServerTime::now();
    _pingTimeoutActuator = GTween::delay(PING_TIMEOUT, bind(this, &OnlineCheckController::pingTimeout));
    _dataManager->ping(bind(this, &OnlineCheckController::pingResponse));
}

void OnlineCheckController::pingResponse() {
    _pingTimeoutActuator.stop();
    if (!std::exchange(_pingStartTimestamp, 0)) return; // too late
    _pingResponseTimeStamp = ServerTime::now();
    decide(true);
}

void OnlineCheckController::pingTimeout() {
    if (std::exchange(_pingStartTimestamp, 0)) decide(false);
}

void OnlineCheckController::decide(bool online) {
    std::vector<Callback<>> onOnline = std::exchange(_onlineCallbacks, {}),
                            onOffline = std::exchange(_offlineCallbacks, {});
    std::vector<Callback<>>& told = online ? onOnline : onOffline;
    for (size_t i = told.size(); i-- > 0;) told[i]();
}
