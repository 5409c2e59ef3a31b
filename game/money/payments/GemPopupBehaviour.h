#pragma once
#include "game/money/payments/PaymentStruct.h"
#include "game/money/payments/PurchaseProgress.h"
#include "game/screens/templates/HostPopup.h"

class GemProductBehaviour;
class OfferwallProductBehaviour;
class PaymentPopupContentBehaviour;
class Text;

/// The newer shop for gems, for the players whose group gets it: a card for each product, the dearest first, and the offer
/// wall. A purchase is followed in the same popup; what it brought goes to the inventory when that closes.
class GemPopupBehaviour : public HostPopupBehaviour {
public:
    std::vector<WeakRef<GemProductBehaviour>> ProductCards;
    WeakRef<RectTransform> ProductHolder, BtnClose, InterstitialButton, InterstitialTooltip,
        InterstitialTooltipCloseHitArea;
    WeakRef<Text> NoProductsText; // the store hasn't told them yet
    WeakRef<OfferwallProductBehaviour> OfferwallProduct;
    WeakRef<PaymentPopupContentBehaviour> PaymentInfoPopup;

    void Hide() override;
    // Templates name them
    void ShowInterstitialsTooltip() { showTooltip(true); } // a purchase ends the films between the screens
    void HideInterstitialsTooltip() { showTooltip(false); }
    bool CanClose() const override;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void Refresh();
    void ShowProducts();
    void showTooltip(bool value);
    void HandleProductBuy(const PaymentStruct& product);

    Ref<PurchaseProgress> _progress;
};
