#pragma once
#include "base/Object.h"

struct LocalNotification;

/// Notifications that the device shows while the game is away, and the question whether it may.
class IPushNotificationExtension : public Object {
public:
    virtual void setData(Object* dataManager, Object* inventoryManager) = 0;
    /// Asks the player, unless he has answered or was asked a short time ago; `text` is one of `PushNotificationText`.
    virtual bool displayPushDialog(bool forced, double currentTimestamp, Object* popupManager, int text) = 0;
    virtual void scheduleNotification(const LocalNotification& notification) = 0;
    virtual void cancelAllScheduledNotifications() = 0;
    virtual bool isInitialized() const = 0;
};

class DummyPushNotificationExtension : public IPushNotificationExtension {
public:
    void setData(Object*, Object*) override {}
    bool displayPushDialog(bool, double, Object*, int) override { return false; }
    void scheduleNotification(const LocalNotification&) override {}
    void cancelAllScheduledNotifications() override {}
    bool isInitialized() const override { return true; }
};
