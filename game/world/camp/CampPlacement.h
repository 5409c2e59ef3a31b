#pragma once
#include "base/Object.h"

class CampBuilding;
class Core;
class InventoryManager;
struct SaleItemStruct;

/// A building has got its place in the lower camp: the server hears of it, and the player has what it gives.
class CampPlacement {
public:
    CampPlacement(Core* core, CampBuilding* building, int line, int slot);
    void buy(const SaleItemStruct& sale, bool isOffer); // it is paid already
    /// It comes from the storage, or stands in the other camp and from now on in both.
    void takeOut(bool isStored, bool isListed);
    void move(); // it stood here before

private:
    InventoryManager& owned() const;
    int getLineId() const;
    void giveNumber(); // by which the server knows it

    WeakRef<Core> _core;
    Ref<CampBuilding> _building;
    int _line, _serverSlot;
};
