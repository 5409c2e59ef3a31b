#pragma once
#include "host/services/ILocalNotifications.h"
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

/// Notifications on the desk: the system's own, while the game runs behind another window. Without a display they are only
/// noted, for the scripts' word `notified`.
class DeskNotifications : public ILocalNotifications {
public:
    static DeskNotifications* instance;
    explicit DeskNotifications(bool isShown);
    void init(const Callback<bool>& done) override;
    bool isInitialized() const override { return _isInitialized; }
    bool areEnabled() const override { return isAllowed; }
    bool isAllowed = true; // by the player; an Apple device asks him first
    void schedule(const LocalNotification& notification) override;
    void cancelAll() override;

    std::vector<LocalNotification> getArrived(); // since the game was left
    /// Those that are due at a time; one that repeats waits for its next turn.
    std::vector<LocalNotification> takeDue(double seconds);

protected:
    void onDispose() override;

private:
    struct Waiting {
        double time; // seconds since 1970
        LocalNotification notification;
    };
    void watch();
    static void show(const LocalNotification& notification);

    bool _isInitialized = false, _isOver = false;
    std::vector<Waiting> _waiting;
    std::vector<LocalNotification> _arrived;
    std::mutex _mutex; // of all above
    std::condition_variable _changed;
    std::thread _watcher;
};
