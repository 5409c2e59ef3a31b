/*
 * Keeps scheduled notifications with the time at which each is due and moves them to the arrived
 * ones when it comes. `takeDue` does that move: a watching thread calls it about once a second and
 * shows the results, or, where there is no such thread, `getArrived` calls it when asked. One
 * mutex guards both lists and the flag that ends the thread.
 */
#include "desk/phone/DeskNotifications.h"
#include "base/Clock.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include "host/device/HostDevice.h"
#include <chrono>
#include <spawn.h>
#include <stdexcept>
#include <sys/wait.h>

DeskNotifications* DeskNotifications::instance = nullptr;

DeskNotifications::DeskNotifications(bool isShown) {
    instance = this;
    HostDevice::onFocusChanged().add(bind(this, [this](bool isBack) {
        std::lock_guard lock(_mutex);
        // Cleared when the player leaves the game, so what arrives while he is away is kept for
        // his return.
        if (!isBack) _arrived.clear();
    }));
    if (isShown) _watcher = std::thread([this] { watch(); });
}

void DeskNotifications::init(const Callback<bool>& done) {
    _isInitialized = true;
    done(true);
}

void DeskNotifications::schedule(const LocalNotification& notification) {
    std::lock_guard lock(_mutex);
    // The delay becomes a point in time here, so later checks only compare it with the clock.
    _waiting.push_back({Clock::utcSeconds() + notification.delay, notification});
    _changed.notify_all();
}

void DeskNotifications::cancelAll() {
    // Called before the lock is taken, as it takes the same lock itself.
    getArrived(); // what has come can't be taken back
    std::lock_guard lock(_mutex);
    _waiting.clear();
    _changed.notify_all();
}

std::vector<LocalNotification> DeskNotifications::takeDue(double seconds) {
    std::lock_guard lock(_mutex);
    std::vector<LocalNotification> due;
    for (size_t i = 0; i < _waiting.size();) {
        Waiting& waiting = _waiting[i];
        if (waiting.time > seconds) {
            ++i;
            continue;
        }
        due.push_back(waiting.notification);
        // A repeating one arrives once, however many turns were missed: due at 100 with an
        // interval of 60 and asked at 250, it moves on to 160, 220 and then 280. One without an
        // interval is erased. The index stays in both cases: it now points to the next one, or to
        // one that is no longer due.
        if (waiting.notification.interval > 0)
            while (waiting.time <= seconds) waiting.time += waiting.notification.interval;
        else _waiting.erase(_waiting.begin() + long(i));
    }
    _arrived.insert(_arrived.end(), due.begin(), due.end());
    return due;
}

std::vector<LocalNotification> DeskNotifications::getArrived() {
    // Without the thread nobody else moves what is due.
    if (!_watcher.joinable()) takeDue(Clock::utcSeconds());
    std::lock_guard lock(_mutex);
    return _arrived;
}

// Showing

void DeskNotifications::watch() {
    std::unique_lock lock(_mutex);
    while (!_isOver) {
        _changed.wait_for(lock, std::chrono::seconds(1));
        // `takeDue` locks for itself, and showing waits for another program; holding the lock
        // would block the game's calls meanwhile.
        lock.unlock();
        for (const LocalNotification& notification : takeDue(Clock::utcSeconds())) show(notification);
        lock.lock();
    }
}

/// Where the desktop has no program for it, nothing is shown.
void DeskNotifications::show(const LocalNotification& notification) {
    // After "--" a title that begins with a dash isn't taken for an option.
    std::string words[] = {"notify-send", "--app-name=Murro", "--", notification.title, notification.text};
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), words[4].data(), nullptr};
    pid_t program = 0;
    // Waiting for the program to end keeps it from staying behind as a zombie process.
    if (posix_spawnp(&program, arguments[0], nullptr, nullptr, arguments, environ) == 0) waitpid(program, nullptr, 0);
}

void DeskNotifications::onDispose() {
    {
        // The lock must be released before the join below, since the thread needs it to see the
        // flag and finish.
        std::lock_guard lock(_mutex);
        _isOver = true;
        _changed.notify_all();
    }
    if (_watcher.joinable()) _watcher.join();
    if (instance == this) instance = nullptr;
    ILocalNotifications::onDispose();
}

// Scripts

static const bool worded =
    (Driver::addWord("notified",
                     [](Driver&, const Driver::Words& words) {
                         std::string heard, wanted = words.size() > 1 ? words[1] : "",
                                            then = words.size() > 2 ? words[2] : "";
                         if (wanted.size() > 1 && wanted.front() == '"') wanted = wanted.substr(1, wanted.size() - 2);
                         // The first match decides: it fails the script for `never`, is clicked
                         // for `tap`, and otherwise is enough. What was passed over is collected
                         // for the error message.
                         for (const LocalNotification& notification : DeskNotifications::instance
                                                                          ? DeskNotifications::instance->getArrived()
                                                                          : std::vector<LocalNotification>()) {
                             heard += "\n  " + notification.title + ": " + notification.text;
                             if (!contains(notification.title + ": " + notification.text, wanted)) continue;
                             if (then == "never") throw std::runtime_error("There was a notification:" + heard);
                             if (then == "tap") DeskNotifications::instance->onClicked.dispatch(notification);
                             return;
                         }
                         if (then == "never") return;
                         throw std::runtime_error("no notification says " + wanted +
                                                  (heard.empty() ? "" : "; there were" + heard));
                     }),
     true);
