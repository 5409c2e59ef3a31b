#pragma once
#include "base/Callback.h"
#include "engine/GCallback.h"
#include "game/player/shop/SaleRules.h"

/// Sells: asks before gems are spent, takes the price and hands over the thing.
///
///     _shopkeeper->buy(sale, bind(this, [this] { refresh(); }));
class Shopkeeper : public Object {
public:
    explicit Shopkeeper(Core* core);
    SaleRules rules; // what he sells by
    bool isEaten = false; // food is, as soon as it is bought

    std::string getOffer(const SaleItemStruct& sale) const; // "Buy", "Upgrade", "Free" .., as his buttons say it
    // A building is placed in the camp, and paid there. All else is his at once.
    void buy(const SaleItemStruct& sale, const Callback<>& bought);
    int sellMultiple(const SaleItemStruct& sale); // to the material seller; how many there were
    GCallback0 onLeave; // to the camp, or to where gems are sold
    /// Where a building may also go into the storage, this asks, and then calls one of the two. Nothing is paid yet.
    Callback<const SaleItemStruct&> askForPlace;
    void placeBuilding(const SaleItemStruct& sale); // in the lower camp; it is paid when it stands
    bool purchase(const SaleItemStruct& sale); // it is his at once; false: he can't pay, or may not buy it

private:
    WeakRef<Core> _core;
};
