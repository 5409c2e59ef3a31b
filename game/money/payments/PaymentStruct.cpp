#include "game/money/payments/PaymentStruct.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include <cmath>

std::string StoreItemDef::getPriceString() const {
    if (priceCurrencyCode.empty() || priceAmount <= 0) return formattedPrice;
    return formatNumber(std::floor(priceAmount * 100 + 0.5) / 100) + " " + toUpperCase(priceCurrencyCode);
}
