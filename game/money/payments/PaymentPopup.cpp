#include "game/money/payments/PaymentPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/screens/utils/ButtonBase.h"

using L = LocalizationManager;

static const Register<PaymentPopup, AbstractPopup> registered("PaymentPopup");

void PaymentPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
}

void PaymentPopup::show_protected() {
    addButton(Button::create(getElement("btn_gem"), bind(this, &PaymentPopup::onBtnGem), _core));
    addButton(Button::create(getElement("btn_eventpass"), bind(this, &PaymentPopup::hideDialog), _core));
    refresh();
    AbstractPopup::show_protected();
}

void PaymentPopup::refresh() {
    bool isError = canClose(), isPack = _data.has("pack");
    getElement("payment_fail")->setVisible(isError);
    getElement("payment_ok")->setVisible(!isError);
    getElement("payment_asset_pack")->setVisible(isPack);
    getElement("rewardImage")->setVisible(!isPack);
    setText("btn_gem_text", L::transToUpperCase("MOB218"));
    setText("btn_eventpass_text", L::transToUpperCase("MOB103"));
    setText("payment_text_fail", _data["error"].toText());
    setText("payment_text", _data.has("linkAccount") ? L::trans("MOB232", {_data["linkAccount"].toText()})
                            : _data.has("gemsForPass")
                                ? L::trans(_data["why"].toText(), {_data["gemsForPass"].toText()})
                                : L::trans(isPack ? "MOB074" : "MOB072"));
}

/// All that was bought and not yet shown, and the present for linking the account: each once.
void PaymentPopup::giveGems() {
    if (!_core || !_core->getInventoryManager()) return; // the game ends: the server has counted them
    int present = _core->getPlayerSettings()->getPairedAccountBonus() ? _data["linkAccount"].toInt() : 0;
    if (present > 0) {
        _data.set("linkAccount", 0);
        _core->getDataManager()->confirmPairedAccountBonus();
        _core->getPlayerSettings()->setPairedAccountBonus(0);
    }
    auto fly = [this](const ItemDef& gems) {
        _useHDDecalManager = true;
        addRewardElement(getElement("rewardImage"));
        createRewardDrops({gems});
    };
    _core->getPurchaseGrant()->handOverGems(fly, present);
}

void PaymentPopup::onBtnGem() {
    giveGems();
    hideDialog();
}

void PaymentPopup::hide() {
    if (!canClose() && _prototypeInstance) giveGems(); // however it closes
    AbstractPopup::hide();
}
