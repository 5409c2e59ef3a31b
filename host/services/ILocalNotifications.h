#pragma once
#include "engine/GCallback.h"
#include <map>
#include <string>

/// A notification that the device shows later, by itself.
struct LocalNotification {
    int id = 0;
    int delay = 0, interval = 0; // seconds; an interval of 0: it comes once
    std::string title, text;
    std::map<std::string, std::string> data; // comes back with the tap on it
};

/// The device's own notifications.
class ILocalNotifications : public Object {
public:
    GCallback1<const LocalNotification&> onClicked;

    /// The first time the device may ask the player whether he wants any.
    virtual void init(const Callback<bool>& done) = 0;
    virtual bool isInitialized() const = 0;
    virtual bool areEnabled() const = 0; // the player lets them come
    virtual void schedule(const LocalNotification& notification) = 0;
    virtual void cancelAll() = 0;
};
