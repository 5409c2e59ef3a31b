#include "game/backend/ServerAlarm.h"
#include "game/backend/ServerTime.h"
#include <utility>

void ServerAlarm::set(double time, const Callback<>& callback) {
    stop();
    _time = time;
    _callback = callback;
    _ticker = bind([this](bool) { look(); });
    ServerTime::addTimerTicker(_ticker);
}

void ServerAlarm::stop() {
    if (_ticker) ServerTime::removeTimerTicker(std::exchange(_ticker, {}));
    _callback = {};
}

void ServerAlarm::look() {
    if (ServerTime::getTimestamp() < _time) return;
    Callback<> callback = _callback; // it may end this alarm's owner, or set it anew
    stop();
    callback();
}
