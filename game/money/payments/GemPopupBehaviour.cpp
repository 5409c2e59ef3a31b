#include "game/money/payments/GemPopupBehaviour.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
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
#include "game/money/payments/PaymentPopupFactory.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>

using L = LocalizationManager;

static const Register<GemPopupBehaviour, HostPopupBehaviour> registered("GemPopupBehaviour", [](auto& c) {
    using Popup = GemPopupBehaviour;
    c.property("ProductCards", &Popup::ProductCards);
    c.property("ProductHolder", &Popup::ProductHolder);
    c.property("BtnClose", &Popup::BtnClose);
    c.property("OfferwallProductBehaviour", &Popup::OfferwallProduct);
    c.property("PaymentInfoPopup", &Popup::PaymentInfoPopup);
    c.property("InterstitialButton", &Popup::InterstitialButton);
    c.property("InterstitialTooltip", &Popup::InterstitialTooltip);
    c.property("InterstitialTooltipCloseHitArea", &Popup::InterstitialTooltipCloseHitArea);
    c.method("ShowInterstitialsTooltip", &Popup::ShowInterstitialsTooltip);
    c.method("HideInterstitialsTooltip", &Popup::HideInterstitialsTooltip);
});

/// Both popups of the newer look have pictures of gems.
static const bool hasPictures = [] {
    for (const char* popup : {Popups::GemPopup, Popups::PaymentPopup})
        Popups::customWrapperFactories()[popup] = [](Core* core) {
            return make<PopupAssetWrapper>(core, nullptr, ResourceId::GEM_POPUP, "GemPopupAssetWrapper");
        };
    return true;
}();

static constexpr double HELD = 5;                          // seconds

void GemPopupBehaviour::Start() {
    HostPopupBehaviour::Start();
    if (OfferWallManager* offers = getCore()->getGameManagers()->getOfferWallManager())
        offers->prepare(OfferWallManager::PLACEMENT_GEMS_POPUP);
    DWHEvents::sendGemPopupOpened();
    getCore()->getTopMenu()->setGemsOnTop(true, 0, 0, false);
    _state = getInitialState();
    PaymentManager& payments = *getCore()->getPaymentManager();
    payments.getPurchaseSuccess().add(
        bind(this, [this] { setState(PurchasePopup::STATE_WAITING_FOR_CONFIRMATION_FAZA_1); }));
    payments.getPurchaseCompleted().add(
        bind(this, [this](const std::string&) { setState(PurchasePopup::STATE_PAYMENT_COMPLETED); }));
    payments.getPurchaseFailure().add(bind(this, &GemPopupBehaviour::OnPurchaseFailure_handler));
    payments.getPingPaymentFailed().add(
        bind(this, [this] { setState(PurchasePopup::STATE_WAITING_FOR_CONFIRMATION_FAZA_2); }));
    payments.getFetchDone().add(bind(this, &GemPopupBehaviour::Refresh));
    PaymentInfoPopup->GetOnCloseCallback().add(bind(this, [this] { OnCloseButtonClick(); }));
    OfferwallProduct->GetClickCallback().add(bind(this, [this] {
        getCore()->getGameManagers()->getOfferWallManager()->showOfferWall(OfferWallManager::PLACEMENT_GEMS_POPUP);
    }));
    for (const WeakRef<GemProductBehaviour>& card : ProductCards)
        card->GetClickCallback().add(bind(this, &GemPopupBehaviour::HandleProductBuy));
    Refresh();
}

/// A purchase may still be on its way from before.
GemPopupBehaviour::State GemPopupBehaviour::getInitialState() const {
    const PaymentManager& payments = *getCore()->getPaymentManager();
    const std::vector<std::string>& open = payments.getProcessingPurchases();
    if (open.empty()) return PurchasePopup::STATE_DEFAULT;
    bool isMine =
        std::any_of(payments.getGemItems().begin(), payments.getGemItems().end(), [&](const PaymentStruct& product) {
            return std::find(open.begin(), open.end(), product.reference_id) != open.end();
        });
    return isMine ? PurchasePopup::STATE_WAITING_FOR_CONFIRMATION_FAZA_2
                  : PurchasePopup::STATE_WAITING_FOR_OTHER_PAYMENT;
}

/// What happens to another purchase changes nothing here.
void GemPopupBehaviour::setState(State state) {
    bool isOther = _state == PurchasePopup::STATE_WAITING_FOR_OTHER_PAYMENT && state != PurchasePopup::STATE_DEFAULT &&
                   state != PurchasePopup::STATE_WAITING_FOR_CONFIRMATION_FAZA_2;
    if (!isOther) _state = state;
    Refresh();
}

/// It sells again once the other purchase is through.
void GemPopupBehaviour::Update2PerSecond(double) {
    if (_state != PurchasePopup::STATE_WAITING_FOR_OTHER_PAYMENT || getInitialState() == _state) return;
    _state = getInitialState();
    Refresh();
}

// What it shows

void GemPopupBehaviour::Refresh() {
    GameHelper::disposeTween(_forceContinueButtonDelayTweenStep);
    if (!PaymentInfoPopup) return;
    bool isShop = _state == PurchasePopup::STATE_DEFAULT, isDone = _state == PurchasePopup::STATE_PAYMENT_COMPLETED;
    setShown(PaymentInfoPopup, !isShop);
    setShown(ProductHolder, isShop);
    setShown(BtnClose, isShop);
    if (isShop) {
        PaymentInfoPopup->HideLoading();
        return ShowProducts();
    }
    static constexpr std::pair<const char*, const char*> TEXTS[] = {{"", ""},
                                                                    {"", "GUI3869"},
                                                                    {"MOB070", "GUI3869"},
                                                                    {"MOB071", "GUI3869"},
                                                                    {"MOB073", "GUI3870"},
                                                                    {"MOB216", "GUI3871"}};
    const auto& [text, title] = TEXTS[_state];
    PaymentInfoPopup->ShowText(*text ? L::trans(text) : "", title);
    isDone ? PaymentInfoPopup->HideLoading() : PaymentInfoPopup->ShowLoading();
    isDone ? PaymentInfoPopup->ShowClaimButtonText() : PaymentInfoPopup->ShowContinueButtonText();
    PaymentInfoPopup->ShowGems(isDone ? getCore()->gemsFromPayments : 0);
    PaymentInfoPopup->SetContinueButtonActive(CanClose());
    if (!CanClose())
        _forceContinueButtonDelayTweenStep = GTween::delay(HELD, bind(this, &GemPopupBehaviour::ForceContinueButton));
}

void GemPopupBehaviour::ForceContinueButton() {
    _continueButtonActiveForce = true;
    Refresh();
}

void GemPopupBehaviour::ShowProducts() {
    std::vector<GemsPopup::PricedProduct> products = GemsPopup::getPricedProducts(*getCore()->getPaymentManager());
    std::reverse(products.begin(), products.end());
    for (size_t i = 0; i < ProductCards.size(); ++i) {
        setShown(ProductCards[i], i < products.size());
        if (i < products.size()) ProductCards[i]->ShowProduct(products[i].product, products[i].text, int(i));
    }
    OfferwallProduct->RefreshOfferwall();
    const VideoRewardsManager* videos = VideoRewardsManager::of(getCore());
    setShown(InterstitialButton, videos && videos->canShowInterstitialsRemoveAnnouncement());
    showTooltip(false);
}

void GemPopupBehaviour::showTooltip(bool value) {
    setShown(InterstitialTooltip, value);
    setShown(InterstitialTooltipCloseHitArea, value);
}

// Buying

void GemPopupBehaviour::HandleProductBuy(const PaymentStruct& product) {
    if (_state != PurchasePopup::STATE_DEFAULT) return;
    MurroError::warning("PaymentTracking", "GemsPopup make purchase " + product.store_id);
    _continueButtonActiveForce = false;
    _state = PurchasePopup::STATE_WAITING_FOR_EXTERNAL_API_PAYMENT;    // first: the store may answer at once
    if (getCore()->getPaymentManager()->makePurchase(product)) Refresh();
    else OnPurchaseFailure_handler();
}

void GemPopupBehaviour::OnPurchaseFailure_handler() {
    setState(PurchasePopup::STATE_DEFAULT);
    PaymentPopupFactory::openPaymentErrorPopup(getCore(), getCore()->getPaymentManager()->getFailureText());
}

// Closing

bool GemPopupBehaviour::CanClose() const {
    return _continueButtonActiveForce || (_state != PurchasePopup::STATE_WAITING_FOR_EXTERNAL_API_PAYMENT &&
                                          _state != PurchasePopup::STATE_WAITING_FOR_CONFIRMATION_FAZA_1);
}

void GemPopupBehaviour::Hide() {
    GameHelper::disposeTween(_forceContinueButtonDelayTweenStep);
    if (PaymentInfoPopup) PaymentInfoPopup->GiveGems();
    getCore()->getTopMenu()->setGemsOnTop(false);
    getCore()->getGameManagers()->getOfferWallManager()->seenNotification();
    HostPopupBehaviour::Hide();
}
