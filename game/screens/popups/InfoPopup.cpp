#include "game/screens/popups/InfoPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/text/GUITextLabel.h"

static const Register<InfoPopup, AbstractPopup> registered("InfoPopup");

void InfoPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    if (const InfoPopupData* info = dialogData.record<InfoPopupData>()) _info = *info;
    setAutoZoom();
}

void InfoPopup::show_protected() {
    if (_info.smallerPopup && _prototypeInstance) _prototypeInstance->setState("smaller");
    addButton(Button::create(getElement("info_popup_back_btn"), bind(this, [this] { close(); }), _core));
    if (!_info.text.empty()) addTextLabel(make<GUITextLabel>(getElement("info_popup_text"), _info.text));
    if (!_info.title.empty()) setText("info_popup_title", _info.title);
    AbstractPopup::show_protected();
}
