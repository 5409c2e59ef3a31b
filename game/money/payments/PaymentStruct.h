#pragma once
#include <string>

/// One thing that is sold for real money.
struct PaymentStruct {
    enum : int {
        PRODUCT_TYPE_NONE,
        PRODUCT_TYPE_GEM,
        PRODUCT_TYPE_PACK,
        PRODUCT_TYPE_EVENTPASS,
        PRODUCT_TYPE_STORYPASS
    };
    int product_type = PRODUCT_TYPE_NONE;
    int def_id = 0; // in the table of its kind
    std::string store_id; // what this device's store calls it; "": it isn't sold there
    std::string reference_id; // what the game server calls it when it confirms a purchase
};

/// What the store says about a price.
struct StoreItemDef {
    std::string formattedPrice; // as the store writes it
    double priceAmount = 0;
    std::string priceCurrencyCode; // ISO 4217
    std::string getPriceString() const; // "4.99 EUR"
};
