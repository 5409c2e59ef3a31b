#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/money/payments/PaymentStruct.h"
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;

/// A card of the newer shop for gems: so many gems, their price, and what makes them special. While a sale runs that
/// makes them more, it counts down.
class GemProductBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> GemImage;
    WeakRef<Text> GemAmountText, GemAmountCrossedText, GemSaleText, GemSaleCountdownText, BuyButtontext;
    WeakRef<RectTransform> GemAmountCross, GemSaleBadgeHolder, GemSaleCountdownHolder, BestRibbonHolder,
        PopularRibbonHolder, BackgroundHighlight;

    /// The dearest has index 0.
    void ShowProduct(const PaymentStruct& product, const std::string& price, int index);
    GCallback1<const PaymentStruct&>& GetClickCallback() { return _clickCallback; }
    void OnBuyClicked() { _clickCallback.dispatch(_paymentStruct); } // templates name it

private:
    void EvaluateGemAmounts();
    void Refresh();
    void RefreshGemSaleCountdown();
    int GetGemSalePromotionRemainingTime() const;

    PaymentStruct _paymentStruct;
    int _gems = 0, _bonusGems = 0;
    bool _isBest = false, _isPopular = false;
    GCallback1<const PaymentStruct&> _clickCallback;
    RunningTween _refreshGemSaleStep;
};
