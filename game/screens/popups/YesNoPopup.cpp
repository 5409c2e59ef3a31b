#include "game/screens/popups/YesNoPopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<YesNoPopup, AbstractPopup> registered("YesNoPopup");

void YesNoPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void YesNoPopup::show_protected() {
    // Lambdas, so that the subclass's handlers are meant.
    addButton(Button::create(getElement("btn_yes"), bind(this, [this] { onConfirmButton_handler(); }), _core));
    addButton(Button::create(getElement("btn_no"), bind(this, [this] { onCancelButton_handler(); }), _core));
    setText("yes", LocalizationManager::trans("MOB190"));
    setText("no", LocalizationManager::trans("MOB191"));
    setText("label", LocalizationManager::trans("MOB192"));
    AbstractPopup::show_protected();
}

void YesNoPopup::onConfirmButton_handler() { hideDialog(); }
void YesNoPopup::onCancelButton_handler() { close(); }
