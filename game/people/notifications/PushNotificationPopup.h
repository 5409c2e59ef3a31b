#pragma once
#include "game/screens/AbstractPopup.h"

/// Asks whether the player wants to be reminded. Its data:
/// - "text": key of the question
/// - "displayNotAgain": he may say that he doesn't want to be asked again
/// - "callbackConfirm"; "callbackCancel", with whether he said so
class PushNotificationPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/push_notification_popup_prototype.xml"; }
    void show_protected() override;
    void onClose() override;

private:
    void onConfirmButton_handler();
    void onCheckbox_handler();
    bool _notAgain = false;
};
