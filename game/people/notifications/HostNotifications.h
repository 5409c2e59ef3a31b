#pragma once
#include "game/backend/records/PushNotificationText.h"
#include "host/services/ILocalNotifications.h"
#include "host/services/IPushNotificationExtension.h"
#include <optional>

class DataManager;
class InventoryManager;
class PopupManager;

/// The game's notifications on a device. Where the system asks the player only once (iOS), the game asks first, at a
/// good moment, and lets the system ask those who agree.
class HostNotifications : public IPushNotificationExtension {
public:
    // seconds between the first questions
    static constexpr int LOWER_ASK_DELAY = 7200, LOWER_ASK_DELAY_MAX_TRIES = 3;
    static constexpr int HIGHER_ASK_DELAY = 86400, HIGHER_ASK_DELAY_AFTER_LEVEL = 259200, HIGHER_ASK_DELAY_LEVEL = 35;
    static constexpr int NOT_AGAIN_CHECKBOX_LEVEL = 35; // from then on he can say that he doesn't want to be asked

    explicit HostNotifications(const Ref<ILocalNotifications>& package);
    void setData(Object* dataManager, Object* inventoryManager) override;
    bool displayPushDialog(bool forced, double currentTimestamp, Object* popupManager, int text) override;
    void scheduleNotification(const LocalNotification& notification) override;
    void cancelAllScheduledNotifications() override;
    bool isInitialized() const override { return _package->isInitialized(); }

    bool isFreeToDisplayAskPushDialog(double now) const;

private:
    bool mayCome() const;
    void beginLate();
    void init();
    void onNotificationClicked(const LocalNotification& notification);
    void pushDialogConfirmed();
    void pushDialogCanceled(bool notAskAgain);
    void stageActivate();
    void checkSuccess();
    void answered(bool isEnabled);
    int getLevel() const;

    Ref<ILocalNotifications> _package;
    WeakRef<DataManager> _dataManager;
    WeakRef<InventoryManager> _inventoryManager;
    WeakRef<PopupManager> _popupManager;
    std::optional<LocalNotification> _clicked; // not yet reported
    PushNotificationText _lastTextDisplayed;
    // until the player's answer to the system is looked at; -1: none
    int _timer = -1;
    bool _isAnswered = false;
};
