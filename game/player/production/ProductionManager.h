#pragma once
#include "client/signals/BaseSignal.h"
#include "engine/GCallback.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/production/ProductionSlot.h"
#include <map>
#include <string>
#include <vector>

class DataManager;
class GlobalTaskManager;
class InventoryManager;
class LoadersManager;

/// A production building that was won: it asks for attention until the player has looked into it.
struct AddonBuildingInstance {
    static inline const std::string STATE_NONE = "none", STATE_SPAWNED = "spawned", STATE_VISITED = "visited";
    int item_id = 0;
    std::string state = STATE_NONE;
    std::string getItemName() const; // the kind that is produced there; "": none
};

/// Something was taken out of production, or bought for it. The achievements count it: they register for this with the
/// core's `EventAggregator`.
struct ProductionActed {
    std::string type, action; // "caravan", "send" or "building", "production"
};

/// All places of production with what is made there. Screens address a place by its kind and its number in the kind's
/// list. What the player does takes effect at once; the server is told.
class ProductionManager : public GameManagerInstance {
public:
    static constexpr int PROD_SLOT_COUNT = 6, CRAFTING_EVENT_SLOT_COUNT = 3;
    static const std::vector<std::string> PROD_TYPES;

    static ProductionManager& current(); // of the session that runs
    void init(LoadersManager* loaders, DataManager* dataManager, InventoryManager* inventory, GlobalTaskManager* tasks);
    void begin() override;
    void update() override; // ends what is ready

    // Questions
    const std::vector<Ref<ProductionSlot>>& getSlots(const std::string& kind) const;
    const std::vector<Ref<ProductionItemDef>>& getItems(const std::string& kind) const; // that can be made there
    // of which the player should hear first; null: none
    ProductionSlot* getSlotHighestState(const std::string& kind) const;
    bool isState(const std::string& kind, int itemId, const std::string& state) const; // that thing, somewhere
    int getSlotDef(const std::string& kind, int position) const; // 0: the table has none
    int getSpeedupPrice(const std::string& kind, int index) const; // in gems; NOT_FOR_SALE: it is ready already
    bool isReached(int level, int regionId) const;
    bool isOffered(const ProductionItemDef& item) const; // what an event brings goes with it
    std::vector<ItemDef> getCargoToPay(const ProductionSlot& slot) const; // special weeks included
    bool isStateChange(const std::string& kind) const; // since the camp last looked
    void setStateChange(const std::string& kind, bool value) { _stateChange[kind] = value; }

    // What the player does; in a wrong state nothing happens but a warning
    // after `initProduction` of the slot
    void sendSlot(const std::string& kind, int index, int objectId, int itemId);
    void initProduction(ProductionSlot* slot); // makes the last thing again, if there are materials
    void resendSlot(const std::string& kind, int index); // takes out what is ready, and makes it again
    void speedupSlot(const std::string& kind, int index);
    void unloadSlot(const std::string& kind, int index, bool notifyAchievement = true);
    void cancelSlot(const std::string& kind, int index);
    bool buySlot(const std::string& kind, int index); // false: it can't be bought now, or not by him
    void checkLockedSlots();

    GCallback2<const std::string&, int> onSlotSpeedup; // the player has agreed to pay; the kind's screen does it
    GCallback1<ProductionSlot*> onSlotArrived;
    Signal0 onSlotUnlocked;

    // Buildings in the camp
    const std::vector<AddonBuildingInstance>& getAddonBuildingInstances() const { return _addonBuildings; }
    GCallback1<const AddonBuildingInstance&> onAddonBuildingStateChanged;
    void onProductionScreenShow(const std::string& kind);

    /// What happened to the pots, for the report when the server disagrees.
    void log(const ProductionSlot& slot, const std::string& message);

    LoadersManager* getLoadersManager() const { return _loadersManager; }
    InventoryManager* getInventoryManager() const { return _inventoryManager; }

protected:
    void dispose_protected() override;

private:
    struct Kind;
    static const Kind& find(const std::string& kind);
    void createSlots(const Kind& kind, const Dynamic& profile);
    void createItems(const Dynamic& profile);
    void giveBackPaid(const ProductionSlot& slot);
    void sortOutSlots(const std::string& kind);
    ProductionSlot* get(const std::string& kind, int index) const;
    ProductionSlot* check(const std::string& kind, int index, const std::string& state, const char* operation) const;
    void addAddonBuilding(const ItemDef& item);
    void changeAddonBuildings(const std::string& from, const std::string& to, const std::string& kind);

    std::map<std::string, std::vector<Ref<ProductionSlot>>> _prodSlots;
    std::map<std::string, std::vector<Ref<ProductionItemDef>>> _items;
    std::map<std::string, bool> _stateChange;
    std::vector<AddonBuildingInstance> _addonBuildings;
    bool _isLogged = false;
    std::vector<std::string> _slotChanges;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<DataManager> _dataManager;
    WeakRef<InventoryManager> _inventoryManager;
    WeakRef<GlobalTaskManager> _globalTaskManager;
};
