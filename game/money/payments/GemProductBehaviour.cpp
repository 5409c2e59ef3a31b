#include "game/money/payments/GemProductBehaviour.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/PriceLevelManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/utils/GameHelper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>

static const Register<GemProductBehaviour, MurroBehaviour> registered("GemProductBehaviour", [](auto& c) {
    using Card = GemProductBehaviour;
    c.template members<&Card::GemImage, &Card::GemAmountText, &Card::GemAmountCrossedText, &Card::GemAmountCross,
                       &Card::GemSaleBadgeHolder, &Card::GemSaleText, &Card::GemSaleCountdownHolder,
                       &Card::GemSaleCountdownText, &Card::BestRibbonHolder, &Card::PopularRibbonHolder,
                       &Card::BackgroundHighlight, &Card::BuyButtontext, &Card::OnBuyClicked>();
});

static constexpr int LARGEST = 6; // pictures of ever more gems

void GemProductBehaviour::ShowProduct(const PaymentStruct& product, const std::string& price, int index) {
    _paymentStruct = product;
    _isBest = index == 0;
    _isPopular = getCore()->getLoadersManager()->getProductsLoader()->getSelected(product.def_id) == 1;
    GemImage->setSprite("gem_gem" + formatNumber(std::max(1, LARGEST - index)));
    BuyButtontext->setText(price);
    setShown(BackgroundHighlight, _isBest || _isPopular);
    EvaluateGemAmounts();
    Refresh();
    RefreshGemSaleCountdown();
}

int GemProductBehaviour::GetGemSalePromotionRemainingTime() const {
    const SpecialWeeksInstance* sale = getCore()->getGameManagers()->getSpecialWeeksManager()->getSpecialWeekGemSale();
    return sale ? std::max(0, roundHalfUp(sale->time_finish - ServerTime::getTimestamp())) : 0;
}

void GemProductBehaviour::EvaluateGemAmounts() {
    ProductsLoaderCSV& table = *getCore()->getLoadersManager()->getProductsLoader();
    _gems = table.getGems(_paymentStruct.def_id);
    _bonusGems = 0;
    if (GetGemSalePromotionRemainingTime() < 1) return;
    std::vector<int> onSale =
        getCore()->getGameManagers()->getSpecialWeeksManager()->getSpecialWeekGemSale()->getInfoByPriceCategory(
            getCore()->getGameManagers()->getPriceLevelManager()->getPriceLevel());
    if (contains(onSale, _paymentStruct.def_id)) _bonusGems = table.getMobileBonusGems(_paymentStruct.def_id);
}

/// The badge of a sale takes the place of the ribbons.
void GemProductBehaviour::Refresh() {
    bool isSale = _bonusGems > 0;
    GemAmountText->setText(GameHelper::formatNumber(_gems + _bonusGems));
    for (Component* part : std::initializer_list<Component*>{GemSaleBadgeHolder, GemSaleCountdownHolder,
                                                             GemAmountCrossedText, GemAmountCross})
        setShown(part, isSale);
    setShown(BestRibbonHolder, !isSale && _isBest);
    setShown(PopularRibbonHolder, !isSale && _isPopular && !_isBest);
    if (!isSale) return;
    GemSaleText->setText("+" + LanguageFormat::percent(roundHalfUp(_bonusGems * 100.0 / std::max(1, _gems))));
    GemAmountCrossedText->setText(GameHelper::formatNumber(_gems));
}

void GemProductBehaviour::RefreshGemSaleCountdown() {
    if (!_bonusGems) return;
    int left = GetGemSalePromotionRemainingTime();
    if (left < 1) {
        _bonusGems = 0;
        return Refresh();
    }
    GemSaleCountdownText->setText(LocalizationManager::formatTime(left));
    _refreshGemSaleStep = GTween::delay(1, bind(this, &GemProductBehaviour::RefreshGemSaleCountdown));
}
