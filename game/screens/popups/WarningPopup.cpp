#include "game/screens/popups/WarningPopup.h"
#include "base/Register.h"
#include "engine/input/GMouseInput.h"

static const Register<WarningPopup, AbstractPopup> registered("WarningPopup", [](auto& c) {
    c.method("okMouseUp_handler", &WarningPopup::okMouseUp_handler);
});

void WarningPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void WarningPopup::show_protected() {
    if (_data.has("text")) setText("text", _data["text"].toText());
    AbstractPopup::show_protected();
}

void WarningPopup::okMouseUp_handler(const GMouseInput&) { hideDialog(); }

void WarningPopup::hide() {
    AbstractPopup::hide();
    _data["callback"]();
}
