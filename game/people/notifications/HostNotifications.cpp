#include "game/people/notifications/HostNotifications.h"
#include "client/Config.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "game/backend/DataManager.h"
#include "game/people/notifications/PushNotificationFailedPopup.h"
#include "game/people/notifications/PushNotificationPopup.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "host/services/DeviceLibraries.h"
#include "host/services/INativeStage.h"

static constexpr int ANSWER_AFTER = 30000; // milliseconds

// What is known of the player's wishes outlives the session
static constexpr const char *REGISTERED = "push_ios_already_called_register", *SUCCESS = "push_ios_success",
                            *FAILED = "push_ios_failed", *NOT_AGAIN = "push_ios_not_ask_again",
                            *ASKED = "push_ios_ask_count", *ASKED_AT = "push_ios_ask_timestamp";

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }
static bool isSet(const char* flag) { return settings().getInt(flag) == 1; }
static void set(const char* flag) { settings().setInt(flag, 1); }

HostNotifications::HostNotifications(const Ref<ILocalNotifications>& package) : _package(package) {}

void HostNotifications::setData(Object* dataManager, Object* inventoryManager) {
    _dataManager = dynamic_cast<DataManager*>(dataManager);
    _inventoryManager = dynamic_cast<InventoryManager*>(inventoryManager);
    if (mayCome()) init();
    if (INativeStage* stage = NativeStageWrapper::instance())
        stage->onActivateSignal.add(bind(this, &HostNotifications::beginLate));
    if (_clicked) onNotificationClicked(*std::exchange(_clicked, std::nullopt));
}

void HostNotifications::beginLate() {
    if (!isInitialized() && mayCome()) init();
}

/// Whoever refused them may have allowed them since, in the device's settings.
bool HostNotifications::mayCome() const {
    return !Config::isOperationSystem(Config::OS_IOS) || isSet(SUCCESS) || (isSet(FAILED) && _package->areEnabled());
}

void HostNotifications::init() {
    _package->onClicked.add(bind(this, &HostNotifications::onNotificationClicked));
    auto begun = bind(this, [this](bool isReady) {
        if (isReady) _package->cancelAll(); // those of the last time
        else MurroError::warning("HostNotifications", "init failed!");
    });
    DeviceLibraries::use("HostNotifications", [&] { _package->init(begun); });
}

void HostNotifications::scheduleNotification(const LocalNotification& notification) {
    if (isInitialized()) _package->schedule(notification);
}

void HostNotifications::cancelAllScheduledNotifications() {
    if (isInitialized()) _package->cancelAll();
}

/// It may be what brings the player back: then his session begins only now.
void HostNotifications::onNotificationClicked(const LocalNotification& notification) {
    if (!_dataManager) _clicked = notification;
    auto ref = notification.data.find("ref");
    if (_dataManager && notification.id && ref != notification.data.end())
        _dataManager->pushNotification("start", ref->second, notification.id);
}

// May they come?

int HostNotifications::getLevel() const { return _inventoryManager ? _inventoryManager->getLevel() : 0; }

bool HostNotifications::displayPushDialog(bool forced, double currentTimestamp, Object* popupManager, int text) {
    auto* popups = dynamic_cast<PopupManager*>(popupManager);
    if (!popups || Config::isOperationSystem(Config::OS_ANDROID) || isSet(SUCCESS) || isSet(FAILED) ||
        (!forced && !isFreeToDisplayAskPushDialog(currentTimestamp)))
        return false;
    settings().setInt(ASKED, settings().getInt(ASKED) + 1);
    settings().setInt(ASKED_AT, int(currentTimestamp));
    _popupManager = popups;
    _lastTextDisplayed.type = text;
    DWHEvents::sendEventIOSNotificationGameShow(_lastTextDisplayed.getPlacementForTracking());
    popups->showDialog<PushNotificationPopup>(
        Dynamic::object({{"text", _lastTextDisplayed.getText()},
                         {"displayNotAgain", getLevel() >= NOT_AGAIN_CHECKBOX_LEVEL},
                         {"callbackConfirm", bind(this, &HostNotifications::pushDialogConfirmed)},
                         {"callbackCancel", bind(this, &HostNotifications::pushDialogCanceled)}}));
    return true;
}

bool HostNotifications::isFreeToDisplayAskPushDialog(double now) const {
    if (isSet(NOT_AGAIN)) return false;
    int count = settings().getInt(ASKED), last = settings().getInt(ASKED_AT);
    if (!count || !last) return true;
    int delay = count < LOWER_ASK_DELAY_MAX_TRIES     ? LOWER_ASK_DELAY
                : getLevel() < HIGHER_ASK_DELAY_LEVEL ? HIGHER_ASK_DELAY
                                                      : HIGHER_ASK_DELAY_AFTER_LEVEL;
    return last + delay < now;
}

void HostNotifications::pushDialogCanceled(bool notAskAgain) {
    DWHEvents::sendEventIOSNotificationGameAction(_lastTextDisplayed.getPlacementForTracking(), false);
    if (notAskAgain) set(NOT_AGAIN);
}

/// Now the system asks. Its answer isn't told: when the player is back from its question, it is looked at.
void HostNotifications::pushDialogConfirmed() {
    DWHEvents::sendEventIOSNotificationGameAction(_lastTextDisplayed.getPlacementForTracking(), true);
    set(REGISTERED);
    init();
    if (INativeStage* stage = NativeStageWrapper::instance())
        stage->onActivateSignal.addOnce(bind(this, &HostNotifications::stageActivate));
    _timer = IdTimer::setTimeout(bind(this, &HostNotifications::checkSuccess), ANSWER_AFTER);
}

void HostNotifications::stageActivate() {
    if (_isAnswered) return;
    if (_timer >= 0) IdTimer::clearTimeout(std::exchange(_timer, -1));
    answered(_package->areEnabled());
}

/// He may have agreed without leaving the game. That they aren't enabled means nothing yet: the question may be open.
void HostNotifications::checkSuccess() {
    _timer = -1;
    if (!_isAnswered && _package->areEnabled()) answered(true);
}

void HostNotifications::answered(bool isEnabled) {
    _isAnswered = true;
    DWHEvents::sendEventIOSNotificationDeviceAction(_lastTextDisplayed.getPlacementForTracking(), isEnabled);
    set(isEnabled ? SUCCESS : FAILED);
    if (!isEnabled && _popupManager) _popupManager->showDialog<PushNotificationFailedPopup>();
}
