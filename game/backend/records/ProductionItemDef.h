#pragma once
#include "base/Object.h"
#include "game/backend/records/ItemDef.h"
#include <string>
#include <vector>

class LoadersManager;

/// One thing that a production gives. Some amounts are drawn when it is ready.
struct CargoDef {
    int object_id = 0;
    std::string type;
    int amount = 0; // -1: not drawn yet
    int min = 0, max = 0;
    bool isRandom() const { return min != max; }
    /// The server draws the same. Without a slot the amount stays open.
    void setAmount(int index, int slotId, int unloadedCount);
    std::string getAmount() const; // "12", or "10 - 20" while it is open
};

/// What can be produced: a caravan's destination, a recipe, an alloy, or a thing to craft.
class ProductionItemDef : public Object {
public:
    ProductionItemDef(LoadersManager* loaders, int id);

    int getDefId() const { return _def_id; }
    std::string getItemName() const; // translated
    int getStandardTravelTime() const { return _standard_travel_time; } // seconds
    std::string getStandardTravel() const; // "01:30:00"
    int getReqLevel() const { return _req_level; }
    int getRegionID() const { return _region_id; }
    int getOrderId() const { return _orderId; }
    bool isRandom() const;
    std::vector<CargoDef> cargo;
    std::vector<CargoDef> getCargoVisible() const; // without hidden tokens
    std::vector<CargoDef> getOpenCargo() const; // the same before random amounts are drawn
    const std::vector<ItemDef>& getRequirements() const { return *_requirements; }
    bool hasItemInRequirements(const std::string& itemType, int itemId) const;
    bool hasTokenInCargo() const; // a visible one

    // Marks of the screen where one chooses
    void setLocked(int value) { _locked = value; }
    int getLocked() const { return _locked; } // a lock of GameHelper::getLockType
    void setInactive(bool value) { _inactive = value; }
    bool isInactive() const { return _inactive; } // the player hasn't activated it yet

    // Orders, for std::sort
    static bool compare(const ProductionItemDef& a, const ProductionItemDef& b) { return a._req_level < b._req_level; }
    static bool compareByRegion(const ProductionItemDef& a, const ProductionItemDef& b) {
        return a._region_id != b._region_id ? a._region_id > b._region_id : a._def_id < b._def_id;
    }

private:
    WeakRef<LoadersManager> _loaders;
    const std::vector<ItemDef>* _requirements; // the table's
    int _def_id, _standard_travel_time, _req_level, _region_id, _orderId, _locked = 0;
    bool _inactive;
    std::string _name_loc;
};
