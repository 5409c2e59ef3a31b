#include "game/screens/login/AppTrackingTransparencyPopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<AppTrackingTransparencyPopup, AbstractPopup> registered("AppTrackingTransparencyPopup");

void AppTrackingTransparencyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void AppTrackingTransparencyPopup::show_protected() {
    addButton(Button::create(getElement("btn_yes"), bind(this, [this] { answer("callbackConfirm"); }), _core));
    addButton(Button::create(getElement("btn_no"), bind(this, &AppTrackingTransparencyPopup::close), _core));
    AbstractPopup::show_protected();
}

void AppTrackingTransparencyPopup::answer(const char* callback) {
    Dynamic call = _data[callback];
    hideDialog();
    call();
}
