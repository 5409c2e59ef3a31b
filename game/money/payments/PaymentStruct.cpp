#include "game/money/payments/PaymentStruct.h"
#include "game/backend/localization/LanguageFormat.h"

std::string StoreItemDef::getPriceString() const {
    bool isKnown = !priceCurrencyCode.empty() && priceAmount > 0;
    return formattedPrice.empty() && isKnown ? LanguageFormat::price(priceAmount, priceCurrencyCode) : formattedPrice;
}
