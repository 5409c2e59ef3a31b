#pragma once
#include "game/screens/AbstractPopup.h"

/// The player wanted to be reminded, but the device doesn't allow it: where he can change that.
class PushNotificationFailedPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override {
        return "assets/popups/push_notification_failed_popup_prototype.xml";
    }
    void show_protected() override;
};
