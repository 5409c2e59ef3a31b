#include "game/money/payments/PurchasePopup.h"
#include "base/Numbers.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr double SPIN = 0.005;                      // radians a millisecond
// seconds: then a purchase may be left alone, and counts as slow
static constexpr double HELD = 5, LONGEST_CONFIRMATION = 30;

PaymentManager& PurchasePopup::payments() const { return *_core->getPaymentManager(); }

void PurchasePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PurchasePopup::show_protected() {
    _state = getInitialState();
    payments().getPurchaseSuccess().add(bind(this, [this] { setState(STATE_WAITING_FOR_CONFIRMATION_FAZA_1); }));
    payments().getPurchaseFailure().add(bind(this, [this] { setState(STATE_DEFAULT); }));
    payments().getPingPaymentFailed().add(bind(this, [this] { setState(STATE_WAITING_FOR_CONFIRMATION_FAZA_2); }));
    payments().getPurchaseCompleted().add(
        bind(this, [this](const std::string&) { setState(STATE_PAYMENT_COMPLETED); }));
    payments().getFetchDone().add(bind(this, [this] {
        if (_state == STATE_DEFAULT) refresh();
    }));
    addButton(Button::create(getElement("btn_ok"), bind(this, &PurchasePopup::onClose), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &PurchasePopup::onClose), _core));
    addButton(Button::create(getElement("btn_gem"), bind(this, [this] { claim(), claimed(); }), _core));
    setText("btn_ok_text", LocalizationManager::transToUpperCase("MOB103"));
    setText("btn_gem_text", LocalizationManager::transToUpperCase("MOB218"));
    if (auto* spinner = dynamic_cast<GUITextureSkin*>(getElement("payment_asset_loader")->getSkin()))
        spinner->setTextureId("loading_big");
    refresh();
    refreshPaymentProgress();
    AbstractPopup::show_protected();
}

PurchasePopup::State PurchasePopup::getInitialState() const {
    const std::vector<std::string>& open = payments().getProcessingPurchases();
    if (std::any_of(open.begin(), open.end(), [this](const std::string& id) { return isMine(id); }))
        return STATE_WAITING_FOR_CONFIRMATION_FAZA_2;
    return payments().getProcessingPurchase().empty() && getPause() <= 0 ? STATE_DEFAULT
                                                                         : STATE_WAITING_FOR_OTHER_PAYMENT;
}

// A purchase

void PurchasePopup::buy(const PaymentStruct& product) {
    if (_state != STATE_DEFAULT) return;
    MurroError::warning("PaymentTracking", getName() + " make purchase " + product.store_id);
    _state = STATE_WAITING_FOR_EXTERNAL_API_PAYMENT;       // first: the store may answer at once
    if (payments().makePurchase(product)) return setState(_state);
    setState(STATE_DEFAULT);
    PaymentPopupFactory::openPaymentErrorPopup(_core, payments().getFailureText());
}

/// What happens to somebody else's purchase changes nothing here: `update_protected` sees when it is over.
void PurchasePopup::setState(State state) {
    bool isOther = _state == STATE_WAITING_FOR_OTHER_PAYMENT && state != STATE_DEFAULT;
    if (isDisposed() || !_core || isOther) return;        // no core: the game ends, and its popups with it
    if (_state != state) _waited = 0;
    _state = state;
    if (_state == STATE_DEFAULT) refresh();
    refreshPaymentProgress();
}

void PurchasePopup::refreshPaymentProgress() {
    static constexpr const char* TEXTS[] = {"", "", "MOB070", "MOB071", "MOB073", "MOB216"};
    bool isBuying = _state != STATE_DEFAULT, isDone = _state == STATE_PAYMENT_COMPLETED;
    for (const char* name : getContent())
        if (GUIElement* element = getElement(name)) element->setVisible(!isBuying);
    getElement("payment_progres")->setVisible(isBuying);
    getElement("payment_asset_loader")->setVisible(!isDone);
    getElement("btn_gem")->setVisible(isDone);
    getElement("btn_ok")->setVisible(isBuying && !isDone && canClose());
    if (GUIElement* reward = getElement("payment_reward")) {
        reward->setVisible(isDone && _core->gemsFromPayments > 0);
        setText("payment_amount", GameHelper::formatNumber(_core->gemsFromPayments));
    }
    setText("payment_text", *TEXTS[_state] ? LocalizationManager::trans(TEXTS[_state]) : "");
}

void PurchasePopup::update_protected(double deltaMs) {
    if (!_prototypeInstance) return;
    auto* spinner = dynamic_cast<GUITextureSkin*>(getElement("payment_asset_loader")->getSkin());
    if (spinner && _state != STATE_DEFAULT) spinner->setRotation(spinner->getRotation() + deltaMs * SPIN);
    if ((_sinceTick += deltaMs) < 1000) return;
    _waited += _sinceTick / 1000;
    _sinceTick = 0;
    bool isSlow = _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1 && _waited > LONGEST_CONFIRMATION;
    bool isWaiting = _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_2 || _state == STATE_WAITING_FOR_OTHER_PAYMENT;
    if (isSlow) setState(STATE_WAITING_FOR_CONFIRMATION_FAZA_2);
    else if (_state == STATE_DEFAULT && getInitialState() != STATE_DEFAULT) setState(getInitialState());
    else if (isWaiting && getInitialState() != _state) _state = STATE_DEFAULT, setState(getInitialState());
    else refreshPaymentProgress();                         // the button to leave comes after a while
    tick();
}

// The end

bool PurchasePopup::canClose() const {
    bool isHeld = _state == STATE_WAITING_FOR_EXTERNAL_API_PAYMENT || _state == STATE_WAITING_FOR_CONFIRMATION_FAZA_1;
    return !isHeld || _waited >= HELD;
}

/// Gems that were paid for go to the inventory exactly once, whoever shows them first.
void PurchasePopup::giveUnclaimedGems() {
    if (!_core || !_core->getInventoryManager()) return;   // the game ends: the server has counted them
    int gems = std::exchange(_core->gemsFromPayments, 0);
    if (gems < 1) return;
    addRewardElement(getElement("payment_progres"));
    createRewardDrops({{ItemId::ITEM_GEM, ItemType::MATERIAL, gems}});
    _core->getInventoryManager()->addItem(ItemType::MATERIAL, ItemId::ITEM_GEM, gems);
}

void PurchasePopup::onClose() {
    if (_state == STATE_PAYMENT_COMPLETED) claim();
    hideDialog();
}

void PurchasePopup::close() {
    if (canClose()) onClose();
}

void PurchasePopup::hide() {
    if (_state == STATE_PAYMENT_COMPLETED && _prototypeInstance) claim();
    if (_prototypeInstance) giveUnclaimedGems(); // of another purchase, which nobody else has shown
    AbstractPopup::hide();
}
