#include "game/screens/popups/ExitGamePopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/ButtonBase.h"
#include <numbers>

static const Register<ExitGamePopup, AbstractPopup> registered("ExitGamePopup");

void ExitGamePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "YesNoPopup";
}

void ExitGamePopup::show_protected() {
    addButton(Button::create(getElement("btn_yes"), bind(this, &ExitGamePopup::onConfirmButton_handler), _core));
    for (const char* cancel : {"btn_no", "btn_cancel"})
        addButton(Button::create(getElement(cancel), bind(this, [this] { close(); }), _core));
    setText("title", toUpperCase(LocalizationManager::trans("MOB298")));
    AbstractPopup::show_protected();
}

void ExitGamePopup::onConfirmButton_handler() {
    if (std::exchange(_leaving, true)) return;
    DataManager* data = _core && _core->isInGame() ? _core->getDataManager() : nullptr;
    if (!data || data->isDisposed()) return exitGame();
    showLoading();
    data->ping(bind(this, &ExitGamePopup::exitGame));
}

void ExitGamePopup::showLoading() {
    GUIElement* icon = getElement("loading_icon");
    if (!icon || !icon->getSkin()) return;
    icon->setVisible(true);
    icon->getSkin()->setRotation(0);
    addTween(GTween::create(icon->getSkin(), 1.2)
                 ->to("rotation", 2 * std::numbers::pi, GCubic::easeOut)
                 ->onComplete(bind(this, &ExitGamePopup::showLoading)));
}

void ExitGamePopup::exitGame() {
    GTween::delay(0.3, bind([] { SystemUtil::exitApplication(); })); // outlives the popup
    hideDialog();
}
