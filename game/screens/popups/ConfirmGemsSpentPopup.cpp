#include "game/screens/popups/ConfirmGemsSpentPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/utils/GameHelper.h"

static const Register<ConfirmGemsSpentPopup, AbstractPopup> registered("ConfirmGemsSpentPopup");

void ConfirmGemsSpentPopup::setPrice(const std::function<int()>& price, const Callback<>& callback) {
    _price = price;
    _callback = callback;
    _shown = price();
}

void ConfirmGemsSpentPopup::show_protected() {
    YesNoPopup::show_protected();
    setText("label", LocalizationManager::trans("MOB189"));
    setText("gems", GameHelper::formatNumber(_shown));
}

void ConfirmGemsSpentPopup::update_protected(double deltaMs) {
    constexpr double LOOK = 500;
    YesNoPopup::update_protected(deltaMs);
    if ((_sinceLook += deltaMs) < LOOK) return;
    _sinceLook = 0;
    isStillRight();
}

bool ConfirmGemsSpentPopup::isStillRight() {
    int price = _callback ? _price() : 0; // whoever wanted to buy may have gone
    if (price == _shown) return true;
    if (price < 1) {
        close();
        return false;
    }
    setText("gems", GameHelper::formatNumber(_shown = price));
    getElement("btn_yes")->renew();
    return false;
}

void ConfirmGemsSpentPopup::onConfirmButton_handler() {
    if (!isStillRight()) return;
    Callback<> buy = _callback;
    hideDialog();
    buy();
}

void ConfirmGemsSpentPopup::onClose() {
    Dynamic then = _data["cancelCallback"];
    hideDialog();
    if (!then.isNull()) then();
}
