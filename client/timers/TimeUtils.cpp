/*
 * Delayed calls rest on IdTimer, clock readings on Clock. The first onNextFrame() starts an
 * interval of delay 0, whose ticks work off the queued callbacks. In GetTimer, pause() notes when
 * an absence began, and unpause() turns that into a duration and adds it to the total that
 * getActiveTime() subtracts.
 */
#include "client/timers/TimeUtils.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include <ctime>

namespace {
std::vector<Callback<>> nextFrameCallbacks;
int nextFrameTicker = 0;
} // namespace

int TimeUtils::setTimeoutArguments(const Dynamic& callback, int delay, const std::vector<Dynamic>& params) {
    return IdTimer::setTimeout(bind([callback, params] { callback.callWith(params); }), delay);
}

void TimeUtils::onNextFrame(const Callback<>& callback) {
    if (!nextFrameTicker) nextFrameTicker = setInterval(bind(&TimeUtils::onNextFrameTicker), 0);
    nextFrameCallbacks.push_back(callback);
}

void TimeUtils::onNextFrameTicker() {
    // The count is taken beforehand, so a callback that queues itself again can't keep the loop
    // going. The queue may also run empty early, when a callback causes a nested tick.
    for (size_t left = nextFrameCallbacks.size(); left > 0 && !nextFrameCallbacks.empty(); --left) {
        Callback<> callback = nextFrameCallbacks.back();
        nextFrameCallbacks.pop_back();
        callback();
    }
}

double TimeUtils::getNowTime() { return double(Clock::utcMilliseconds()); }

std::string TimeUtils::getLocalTimeText() {
    // The offset is in minutes: 120 adds 7200 seconds. With it added, gmtime_r, which applies no
    // zone, yields local time.
    std::time_t now = std::time_t(Clock::utcMilliseconds() / 1000) + Clock::timeZoneOffset() * 60;
    std::tm parts{};
    gmtime_r(&now, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &parts);
    return text;
}

double AppTimer::getStamp() { return Clock::sinceStart() * 1000; }

namespace {
int inactiveDeltaTime = 0, activeDeltaTime = 0, lastInactiveDuration = 0, inactiveTotalTime = 0;
}

void GetTimer::pause() {
    // Zero means "not paused", so a repeated pause() keeps the first moment.
    if (!inactiveDeltaTime) inactiveDeltaTime = truncToInt(Clock::utcSeconds());
}

void GetTimer::unpause() {
    activeDeltaTime = roundHalfUp(Clock::utcSeconds());
    if (inactiveDeltaTime < 1) return;
    // The start was cut to whole seconds, and the difference is rounded: away from 100.9 to 105.2
    // counts as 105.2 - 100 = 5.2, thus 5.
    lastInactiveDuration = roundHalfUp(Clock::utcSeconds() - inactiveDeltaTime);
    inactiveTotalTime += lastInactiveDuration;
    inactiveDeltaTime = 0;
}

int GetTimer::getLastInactiveDuration() { return lastInactiveDuration; }

int GetTimer::getTimeFromLastActivate() {
    return activeDeltaTime < 1 ? getActiveTime() : roundHalfUp(Clock::utcSeconds() - activeDeltaTime);
}

int GetTimer::getActiveTime() { return roundHalfUp(Clock::utcSeconds() - inactiveTotalTime); }
int GetTimer::getTotalTime() { return roundHalfUp(Clock::utcSeconds()); }
