#include "game/money/payments/GemPopupBehaviour.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/ResourceId.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/OfferWallManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/GemProductBehaviour.h"
#include "game/money/payments/GemsPopup.h"
#include "game/money/payments/OfferwallProductBehaviour.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PaymentPopupContentBehaviour.h"
#include "game/money/payments/PurchaseGrant.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<GemPopupBehaviour, HostPopupBehaviour> registered("GemPopupBehaviour", [](auto& c) {
    using Popup = GemPopupBehaviour;
    c.template members<&Popup::ProductCards, &Popup::ProductHolder, &Popup::BtnClose, &Popup::NoProductsText>();
    c.property("OfferwallProductBehaviour", &Popup::OfferwallProduct);
    c.template members<&Popup::PaymentInfoPopup, &Popup::InterstitialButton, &Popup::InterstitialTooltip,
                       &Popup::InterstitialTooltipCloseHitArea, &Popup::ShowInterstitialsTooltip,
                       &Popup::HideInterstitialsTooltip>();
});

/// Both popups of the newer look have pictures of gems.
static const bool hasPictures = [] {
    for (const char* popup : {Popups::GemPopup, Popups::PaymentPopup})
        Popups::customWrapperFactories()[popup] = [](Core* core) {
            return make<PopupAssetWrapper>(core, nullptr, ResourceId::GEM_POPUP, "GemPopupAssetWrapper");
        };
    return true;
}();

void GemPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    GemsPopup::enterShop(*getCore());
    PaymentManager& payments = *getCore()->getPaymentManager();
    GemsPopup::reportOpened(payments);
    _progress = getCore()->getPurchaseGrant()->follow(
        [&payments](const std::string& id) { return GemsPopup::isGemProduct(payments, id); });
    _progress->onChanged.add(bind(this, &GemPopupBehaviour::Refresh));
    PaymentInfoPopup->GetOnCloseCallback().add(bind(this, [this] { OnCloseButtonClick(); }));
    OfferwallProduct->GetClickCallback().add(bind(this, [this] {
        getCore()->getGameManagers()->getOfferWallManager()->showOfferWall(OfferWallManager::PLACEMENT_GEMS_POPUP);
    }));
    for (const WeakRef<GemProductBehaviour>& card : ProductCards)
        card->GetClickCallback().add(bind(this, &GemPopupBehaviour::HandleProductBuy));
    Refresh();
}

// What it shows

void GemPopupBehaviour::Refresh() {
    if (!PaymentInfoPopup || !getCore()) return;
    PurchaseProgress::State state = _progress->getState();
    bool isShop = state == PurchaseProgress::STATE_DEFAULT, isDone = state == PurchaseProgress::STATE_PAYMENT_COMPLETED;
    setShown(PaymentInfoPopup, !isShop);
    setShown(ProductHolder, isShop);
    setShown(BtnClose, isShop);
    if (isShop) {
        PaymentInfoPopup->HideLoading();
        return ShowProducts();
    }
    bool isOther = state == PurchaseProgress::STATE_WAITING_FOR_OTHER_PAYMENT;
    PaymentInfoPopup->ShowText(_progress->getText(), isDone ? "GUI3871" : isOther ? "GUI3870" : "GUI3869");
    if (isDone) {
        PaymentInfoPopup->HideLoading();
        PaymentInfoPopup->ShowClaimButtonText();
    } else {
        PaymentInfoPopup->ShowLoading();
        PaymentInfoPopup->ShowContinueButtonText();
    }
    PaymentInfoPopup->ShowGems(isDone ? getCore()->getPurchaseGrant()->gemsFromPayments : 0);
    PaymentInfoPopup->SetContinueButtonActive(CanClose());
}

void GemPopupBehaviour::Update2PerSecond() { _progress->update(0.5); }

void GemPopupBehaviour::ShowProducts() {
    std::vector<GemsPopup::PricedProduct> products = GemsPopup::getPricedProducts(*getCore()->getPaymentManager());
    std::reverse(products.begin(), products.end());
    for (size_t i = 0; i < ProductCards.size(); ++i) {
        setShown(ProductCards[i], i < products.size());
        if (i < products.size()) ProductCards[i]->ShowProduct(products[i].product, products[i].text, int(i));
    }
    setShown(NoProductsText, products.empty());
    OfferwallProduct->RefreshOfferwall();
    setShown(InterstitialButton, VideoRewardsManager::seesInterstitials(getCore()));
    showTooltip(false);
}

void GemPopupBehaviour::showTooltip(bool value) {
    setShown(InterstitialTooltip, value);
    setShown(InterstitialTooltipCloseHitArea, value);
}

void GemPopupBehaviour::HandleProductBuy(const PaymentStruct& product) { _progress->buy(product, "GemsPopup"); }

// Closing

bool GemPopupBehaviour::CanClose() const { return !_progress || _progress->canLeave(); }

void GemPopupBehaviour::Hide() {
    if (_progress) _progress->dispose();
    if (PaymentInfoPopup) PaymentInfoPopup->GiveGems();
    GemsPopup::leaveShop(*getCore());
    HostPopupBehaviour::Hide();
}
