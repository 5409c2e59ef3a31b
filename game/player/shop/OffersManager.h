#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/managers/GameManagerInstance.h"

class ExtrasLoaderCSV;
class InventoryManager;
class MurroSkinManager;
class OffersLoaderCSV;

/// Special offers of the shop: which of them are there for this player now, and until when.
class OffersManager : public GameManagerInstance {
public:
    // of the one that ends first; 0: there is none
    int getSpecialOfferFinishTime() const { return _specialOfferFinishTime; }

    /// Those that can be bought first, then the sold out ones, then those for higher levels.
    std::vector<SaleItemStruct> filterSales(OffersLoaderCSV* offersLoader, ExtrasLoaderCSV* extrasLoader,
                                            InventoryManager* inventoryManager, MurroSkinManager* skinManager,
                                            int lastRegion);

private:
    enum Shelf { AVAILABLE, SOLD_OUT, LOCKED, NOWHERE };
    static Shelf getShelf(const SaleItemStruct& offer, InventoryManager& inventory, MurroSkinManager& skins);
    int _specialOfferFinishTime = 0;
};
