#pragma once
#include "base/Object.h"
#include <string>

class PushNotificationScheduleData;

/// Notifications that the device shows while the game is away, and the question whether it may.
class IPushNotificationExtension : public Object {
public:
    virtual void setData(Object* dataManager, Object* inventoryManager) = 0;
    virtual bool displayPushDialog(bool forced, double currentTimestamp, Object* popupManager, const std::string& text) = 0;
    virtual void scheduleNotification(const PushNotificationScheduleData& data) = 0;
    virtual void cancelAllScheduledNotifications() = 0;
    virtual bool isInitialized() const = 0;

    virtual void init() {}
    virtual bool notificationsAllowed() const { return false; }
    virtual bool notificationsEnabled() const { return false; }
    virtual bool pushNotificationsEnabled() const { return false; }
};

class DummyPushNotificationExtension : public IPushNotificationExtension {
public:
    void setData(Object*, Object*) override {}
    bool displayPushDialog(bool, double, Object*, const std::string&) override { return false; }
    void scheduleNotification(const PushNotificationScheduleData&) override {}
    void cancelAllScheduledNotifications() override {}
    bool isInitialized() const override { return true; }
};
