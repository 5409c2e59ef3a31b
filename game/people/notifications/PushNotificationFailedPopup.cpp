#include "game/people/notifications/PushNotificationFailedPopup.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<PushNotificationFailedPopup, AbstractPopup> registered("PushNotificationFailedPopup");

void PushNotificationFailedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PushNotificationFailedPopup::show_protected() {
    addButton(Button::create(getElement("btn_yes"), bind(this, [this] { close(); }), _core));
    setText("title_text", LocalizationManager::trans("QVNT18"));
    setText("label", LocalizationManager::trans("QVNT22"));
    setText("btn_yes_text", LocalizationManager::trans("MOB103"));
    AbstractPopup::show_protected();
}
