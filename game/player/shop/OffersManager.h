#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/managers/GameManagerInstance.h"

class Core;
class ExtrasLoaderCSV;
class InventoryManager;
class MurroSkinManager;
class OffersLoaderCSV;

/// Special offers of the shop: which of them are there for this player now, and until when.
class OffersManager : public GameManagerInstance {
public:
    // of the one that ends first; 0: there is none
    int getSpecialOfferFinishTime() const { return _specialOfferFinishTime; }
    int getSpecialOfferStartTime() const { return _specialOfferStartTime; } // of the one that ends first

    /// Those that can be bought first, then the sold out ones, then those for higher levels.
    std::vector<SaleItemStruct> filterSales(OffersLoaderCSV* offersLoader, ExtrasLoaderCSV* extrasLoader,
                                            InventoryManager* inventoryManager, MurroSkinManager* skinManager,
                                            int lastRegion);
    std::vector<SaleItemStruct> filterSales(Core& core); // for her player
    void update() override; // others may begin while he plays

private:
    enum Shelf { AVAILABLE, SOLD_OUT, LOCKED, NOWHERE };
    static Shelf getShelf(const SaleItemStruct& offer, InventoryManager& inventory, MurroSkinManager& skins);
    int _specialOfferFinishTime = 0, _specialOfferStartTime = 0;
    double _nextChange = 0; // when one begins or ends; 0: never
};
