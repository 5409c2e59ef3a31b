#include "game/people/notifications/PushNotificationPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<PushNotificationPopup, AbstractPopup> registered("PushNotificationPopup");

void PushNotificationPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PushNotificationPopup::show_protected() {
    addButton(
        Button::create(getElement("btn_yes"), bind(this, &PushNotificationPopup::onConfirmButton_handler), _core));
    addButton(Button::create(getElement("btn_no"), bind(this, &PushNotificationPopup::close), _core));
    addButton(Button::create(getElement("checkbox"), bind(this, &PushNotificationPopup::onCheckbox_handler), _core));
    getElement("display_not_again_txt")->onMouseUp().add(bind(this, [this](const GMouseInput&) {
        onCheckbox_handler();
    }));
    setText("label", LocalizationManager::trans(_data["text"].toText()));
    setText("title_text", LocalizationManager::trans("QVNT18"));
    setText("btn_yes_text", LocalizationManager::trans("QVNT19"));
    setText("btn_no_text", LocalizationManager::trans("QVNT20"));
    setText("display_not_again_txt", LocalizationManager::trans("QVNT21"));
    if (_data["displayNotAgain"].toBool()) _prototypeInstance->setState("display_not_again");
    AbstractPopup::show_protected();
}

void PushNotificationPopup::onCheckbox_handler() {
    _notAgain = !_notAgain;
    getElement("check")->setVisible(_notAgain);
}

void PushNotificationPopup::onConfirmButton_handler() {
    hideDialog();
    _data["callbackConfirm"]();
}

void PushNotificationPopup::onClose() {
    hideDialog();
    _data["callbackCancel"](_notAgain);
}
