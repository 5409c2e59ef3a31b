#include "game/money/payments/PurchasePopup.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static constexpr double SPIN = 0.005; // radians a millisecond

PaymentManager& PurchasePopup::payments() const { return *_core->getPaymentManager(); }

void PurchasePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void PurchasePopup::show_protected() {
    _progress = _core->getPurchaseGrant()->follow([this](const std::string& id) { return isMine(id); },
                                                  [this] { return getPause(); });
    _progress->onChanged.add(bind(this, [this] {
        if (isDisposed() || !_core) return; // no core: the game ends, and its popups with it
        if (getState() == State::STATE_DEFAULT) refresh();
        refreshPaymentProgress();
    }));
    addButton(Button::create(getElement("btn_ok"), bind(this, &PurchasePopup::onClose), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &PurchasePopup::close), _core));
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

/// Opposite the cross: any purchase ends the films between the screens. Who sees none isn't told.
void PurchasePopup::showNoAdsBadge() {
    if (!VideoRewardsManager::seesInterstitials(_core)) return;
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

void PurchasePopup::refreshPaymentProgress() {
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
    if (GUIElement* badge = getElement("btn_noAds")) badge->setVisible(VideoRewardsManager::seesInterstitials(_core));
    setText("payment_text", _progress->getText());
}

void PurchasePopup::update_protected(double deltaMs) {
    if (!_prototypeInstance) return;
    auto* spinner = dynamic_cast<GUITextureSkin*>(getElement("payment_asset_loader")->getSkin());
    if (spinner && getState() != State::STATE_DEFAULT) spinner->setRotation(spinner->getRotation() + deltaMs * SPIN);
    if ((_sinceTick += deltaMs) < 1000) return;
    _progress->update(std::exchange(_sinceTick, 0) / 1000);
    tick();
}

// The end

bool PurchasePopup::canClose() const { return !_progress || _progress->canLeave(); }

void PurchasePopup::giveUnclaimedGems() {
    if (!_core) return;
    _core->getPurchaseGrant()->handOverGems([this](const ItemDef& gems) {
        addRewardElement(getElement("payment_progres"));
        createRewardDrops({gems});
    });
}

void PurchasePopup::onClose() {
    if (getState() == State::STATE_PAYMENT_COMPLETED) claim();
    hideDialog();
}

void PurchasePopup::hide() {
    if (getState() == State::STATE_PAYMENT_COMPLETED && _prototypeInstance) claim();
    if (_prototypeInstance) giveUnclaimedGems(); // of another purchase, which nobody else has shown
    if (_progress) _progress->dispose();
    _progress = nullptr;
    AbstractPopup::hide();
}
