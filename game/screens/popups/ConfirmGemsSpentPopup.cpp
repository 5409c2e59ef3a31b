#include "game/screens/popups/ConfirmGemsSpentPopup.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"

static const Register<ConfirmGemsSpentPopup, AbstractPopup> registered("ConfirmGemsSpentPopup");

void ConfirmGemsSpentPopup::setup(Core* core, const Dynamic& dialogData) {
    YesNoPopup::setup(core, dialogData);
    _name = "ConfirmGemsSpentPopup";
}

void ConfirmGemsSpentPopup::show_protected() {
    YesNoPopup::show_protected();
    setText("label", LocalizationManager::trans("MOB189"));
    setText("gems", _data["gems"].toText());
}

void ConfirmGemsSpentPopup::answer(const char* callback) {
    Dynamic then = _data[callback];
    hideDialog();
    if (!then.isNull()) then();
}
