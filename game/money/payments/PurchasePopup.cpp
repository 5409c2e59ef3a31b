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
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static constexpr double SPIN = 0.005;                      // radians a millisecond

PaymentManager& PurchasePopup::payments() const { return *_core->getPaymentManager(); }

void PurchasePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PurchasePopup::show_protected() {
    _progress = make<PurchaseProgress>(
        &payments(), [this](const std::string& id) { return isMine(id); }, [this] { return getPause(); });
    _progress->onChanged.add(bind(this, [this] {
        if (isDisposed() || !_core) return;                // no core: the game ends, and its popups with it
        if (getState() == State::STATE_DEFAULT) refresh();
        refreshPaymentProgress();
    }));
    payments().getFetchDone().add(bind(this, [this] {
        if (getState() == State::STATE_DEFAULT) refresh();
    }));
    addButton(Button::create(getElement("btn_ok"), bind(this, &PurchasePopup::onClose), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &PurchasePopup::onClose), _core));
    addButton(Button::create(getElement("btn_gem"), bind(this, [this] { claim(), claimed(); }), _core));
    setText("btn_ok_text", LocalizationManager::transToUpperCase("MOB103"));
    setText("btn_gem_text", LocalizationManager::transToUpperCase("MOB218"));
    if (auto* spinner = dynamic_cast<GUITextureSkin*>(getElement("payment_asset_loader")->getSkin()))
        spinner->setTextureId("loading_big");
    showNoAdsBadge();
    refresh();
    refreshPaymentProgress();
    AbstractPopup::show_protected();
}

bool PurchasePopup::seesAdvertising() const {
    const VideoRewardsManager* films = VideoRewardsManager::of(_core);
    return films && films->canShowInterstitialsRemoveAnnouncement();
}

/// Opposite the cross: any purchase ends the films between the screens. Who sees none isn't told.
void PurchasePopup::showNoAdsBadge() {
    if (!seesAdvertising()) return;
    GUIElement *content = getElement(getContent().front()), *cross = getElement("btn_cancel");
    Ref<GUIElement> badge = _assetWrapper->createGUIElement("assets/popups/no_ads_badge_prototype.xml");
    badge->setAnchorX(-cross->getAnchorX());
    badge->setAnchorY(cross->getAnchorY());
    content->addChild(badge);
    setText("tooltip_noAds_text", LocalizationManager::trans("GUI3779"));
    addButton(Button::create(badge,
                             bind(this,
                                  [this] {
                                      GUIElement* tooltip = getElement("tooltip_noAds");
                                      tooltip->setVisible(!tooltip->isVisible());
                                  }),
                             _core));
}

// A purchase

void PurchasePopup::buy(const PaymentStruct& product) {
    if (getState() != State::STATE_DEFAULT) return;
    MurroError::warning("PaymentTracking", getName() + " make purchase " + product.store_id);
    if (!_progress->buy(product)) PaymentPopupFactory::openPaymentErrorPopup(_core, payments().getFailureText());
}

void PurchasePopup::refreshPaymentProgress() {
    static constexpr const char* TEXTS[] = {"", "", "MOB070", "MOB071", "MOB073", "MOB216"};
    bool isBuying = getState() != State::STATE_DEFAULT, isDone = getState() == State::STATE_PAYMENT_COMPLETED;
    for (const char* name : getContent())
        if (GUIElement* element = getElement(name)) element->setVisible(!isBuying);
    getElement("payment_progres")->setVisible(isBuying);
    getElement("payment_asset_loader")->setVisible(!isDone);
    getElement("btn_gem")->setVisible(isDone);
    getElement("btn_ok")->setVisible(isBuying && !isDone && canClose());
    if (GUIElement* reward = getElement("payment_reward")) {
        reward->setVisible(isDone && _core->getPurchaseGrant()->gemsFromPayments > 0);
        setText("payment_amount", GameHelper::formatNumber(_core->getPurchaseGrant()->gemsFromPayments));
    }
    if (GUIElement* badge = getElement("btn_noAds")) badge->setVisible(seesAdvertising()); // not after he has bought
    setText("payment_text", *TEXTS[getState()] ? LocalizationManager::trans(TEXTS[getState()]) : "");
}

void PurchasePopup::update_protected(double deltaMs) {
    if (!_prototypeInstance) return;
    auto* spinner = dynamic_cast<GUITextureSkin*>(getElement("payment_asset_loader")->getSkin());
    if (spinner && getState() != State::STATE_DEFAULT) spinner->setRotation(spinner->getRotation() + deltaMs * SPIN);
    if ((_sinceTick += deltaMs) < 1000) return;
    _progress->update(std::exchange(_sinceTick, 0) / 1000);
    refreshPaymentProgress();                              // the button to leave comes after a while
    tick();
}

// The end

bool PurchasePopup::canClose() const { return !_progress || _progress->canLeave(); }

/// Gems that were paid for go to the inventory exactly once, whoever shows them first.
void PurchasePopup::giveUnclaimedGems() {
    if (!_core || !_core->getInventoryManager()) return;   // the game ends: the server has counted them
    int gems = std::exchange(_core->getPurchaseGrant()->gemsFromPayments, 0);
    if (gems < 1) return;
    addRewardElement(getElement("payment_progres"));
    createRewardDrops({{ItemId::ITEM_GEM, ItemType::MATERIAL, gems}});
    _core->getInventoryManager()->addItem(ItemType::MATERIAL, ItemId::ITEM_GEM, gems);
}

void PurchasePopup::onClose() {
    if (getState() == State::STATE_PAYMENT_COMPLETED) claim();
    hideDialog();
}

/// A drag of the cards may end beside the popup.
void PurchasePopup::close() {
    if (canClose() && !DragController::isDragging()) onClose();
}

void PurchasePopup::hide() {
    if (getState() == State::STATE_PAYMENT_COMPLETED && _prototypeInstance) claim();
    if (_prototypeInstance) giveUnclaimedGems(); // of another purchase, which nobody else has shown
    if (_progress) _progress->dispose();
    _progress = nullptr;
    AbstractPopup::hide();
}
