#include "game/backend/ServerTime.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "game/backend/Session.h"
#include "host/services/IDevConsole.h"
#include <algorithm>
#include <cmath>
#include <ctime>
#include <vector>

namespace {

constexpr double LONGEST_STEP = 6, HOUR = 3600; // seconds
double timeStamp = 0, lastTime = 0, elapsed = 0;
double unproven = 0; // the device says that it has passed; the next reply knows
double granted = 0; // went by as the device says, since the last reply
double missing = 0; // nobody has asked for it yet

std::vector<Callback<bool>>& tickers() {
    static auto* list = new std::vector<Callback<bool>>;
    return *list;
}

double deviceSeconds() { return std::floor(Clock::utcSeconds() + 0.5); }

void advance() {
    double now = deviceSeconds(), passed = lastTime > 0 ? std::max(0.0, now - lastTime) : 0;
    double step = std::min(passed, LONGEST_STEP);
    if (now < lastTime) unproven = HOUR; // the device's clock was put back: only the server knows how long ago
    lastTime = now;
    timeStamp += step;
    elapsed += step;
    granted += step;
    unproven += passed - step;
    missing += passed - step;
}

std::string localTimeText(double seconds) {
    std::time_t time = std::time_t(seconds) + Clock::timeZoneOffset() * 60;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &parts);
    return text;
}

} // namespace

double ServerTime::getTimestamp() {
    return Session::isTester() ? timeStamp + DevConsoleFactory::getDevConsole()->getTimeOffset() * 3600 : timeStamp;
}
int ServerTime::now() { return roundHalfUp(getTimestamp()); }
double ServerTime::getElapsed() { return elapsed; }

double ServerTime::takeMissing() {
    advance();
    return std::exchange(missing, 0);
}

void ServerTime::update() {
    advance();
    size_t count = tickers().size();
    for (size_t i = 0; i < count && i < tickers().size(); ++i) {
        Callback<bool> ticker = tickers()[i]; // the list may move while it runs
        ticker(false);
    }
}

void ServerTime::setTimestamp(double ts) {
    if (std::isnan(ts)) {
        MurroError::warning("Servertime.setTimestamp", "ts is NaN", false);
        return;
    }
    advance();
    double change = timeStamp > 0 ? ts - timeStamp : 0;
    // a device's clock that runs fast gives back what it took ahead; a server's that is put back takes nothing
    bool isOneClockPutRight = std::abs(change) > LONGEST_STEP && change < -granted;
    double counted = isOneClockPutRight ? 0 : std::abs(change) <= LONGEST_STEP ? change : std::min(change, unproven);
    elapsed += counted;
    if (std::abs(change) > HOUR) missing += std::abs(change);
    unproven = std::max(0.0, -counted); // the next reply may come from a server whose clock is ahead of this one's
    granted = 0;
    timeStamp = ts;
    if (!Config::isLive() || Session::isTester())
        MurroError::info("Server time synchronized: " + formatNumber(ts) + " " + localTimeText(ts));
}

void ServerTime::addTimerTicker(const Callback<bool>& fn) { tickers().push_back(fn); }

void ServerTime::removeTimerTicker(const CallbackBase& fn) {
    auto found = std::find_if(tickers().begin(), tickers().end(), [&](const auto& ticker) { return ticker == fn; });
    if (found != tickers().end()) tickers().erase(found);
}

bool ServerTime::hasTimerTicker(const CallbackBase& fn) {
    return std::any_of(tickers().begin(), tickers().end(), [&](const auto& ticker) { return ticker == fn; });
}

void ServerTime::reset() {
    timeStamp = lastTime = elapsed = unproven = granted = missing = 0;
    tickers().clear();
}
