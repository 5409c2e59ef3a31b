#pragma once
#include "base/Dynamic.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ProductionItemDef.h"
#include "game/player/production/ProductionState.h"
#include <optional>
#include <string>
#include <vector>

class ProductionManager;

/// One place of production: a caravan, a pot, an anvil or a crafting place, and what is made there. Only the production
/// manager moves it from state to state.
class ProductionSlot : public Object {
public:
    /// `active` is what the profile says of it; null for one that the player doesn't own.
    ProductionSlot(ProductionManager* manager, int slotId, int index, const std::string& type,
                   const Dynamic& active = {});

    const std::string& getState() const { return _state; }
    bool isDelivered() const { return _state == ProductionState::STATE_DELIVERED; }
    bool isIdle() const { return _state == ProductionState::STATE_IDLE; }
    void setState(const std::string& state, const std::string& message);

    // What is made
    ProductionItemDef* getProducedItem() const { return _producedItem; } // also the last one; null: none yet
    void setProducedItem(const Ref<ProductionItemDef>& item, double arrival);
    const std::vector<ItemDef>& getPaid() const { return _paid; } // what comes back when it is called off
    void setPaid(const std::vector<ItemDef>& value) { _paid = value; }
    // takes the materials; false, and no change, when some are short
    bool initProduction();
    bool canResendSlot() const; // the same could be made again now
    void setAmount(); // draws what it gives
    void finishProduction(bool notifyAchievement); // pays it out

    double getArrival() const { return _arrival; } // the server's seconds
    void setArrival(double value, const std::string& message);
    double getStarted() const { return _started; }
    void setStarted(double value, const std::string& message);
    int getIndexId() const { return _index_id; } // its place in the list of its kind
    int getSlotId() const { return _slot_id; } // in the table
    int getObjectId() const { return _object_id; } // for the server
    int getItemId() const { return _item_id; } // of what is made
    int getUnloaded() const { return _unloaded; } // how often something was taken from it
    void setInactive(bool value) { _inactive = value; }
    bool isInactive() const { return _inactive; } // another one has to be bought first
    int getLevel() const { return _level; }
    int getRegionId() const { return _region_id; }
    const std::optional<ItemDef>& getPriceItemDef() const { return _price; }
    int getDuration() const { return _duration; }
    const std::string& getType() const { return _type; }

private:
    WeakRef<ProductionManager> _productionManager;
    Ref<ProductionItemDef> _producedItem;
    std::string _state, _type;
    int _index_id, _slot_id, _object_id = 0, _item_id = 0, _cargo = 0, _unloaded = 0, _level = 0, _region_id = 0,
                             _duration = 0;
    double _arrival = 0, _started = 0;
    bool _inactive = false;
    std::optional<ItemDef> _price;
    std::vector<ItemDef> _paid;
};
