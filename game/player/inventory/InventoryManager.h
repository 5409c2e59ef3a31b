#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/QuestAction.h"
#include "game/player/inventory/CampBuilding.h"
#include "game/player/inventory/ShopItemStruct.h"
#include <map>
#include <vector>

class DataManager;
class EnergyManagers;
class GlobalTaskManager;
class LoadersManager;

/// The hero's skins that the player owns: rewards of that kind go there.
class IOwnedSkins {
public:
    virtual ~IOwnedSkins() = default;
    virtual bool isSkinOwned(int skinId) = 0;
    virtual void addOwnedSkin(int skinId, bool showPopup) = 0;
};

/// All that the player owns. It is read from the profile once and then changes the moment the player acts; whoever
/// changes it tells the server too, with the action that fits.
///
/// Its sources: InventoryManager.cpp (life, profile, experience), InventoryItems.cpp (items, rewards, payments),
/// InventoryCamp.cpp (camp buildings, energy, what is eaten).
class InventoryManager : public AbstractGameObject {
public:
    static constexpr int DEBRIS_BUILDLINE_COUNT = 6, DEBRIS_SLOTS_PER_LINE = 24;
    static constexpr int DEBRIS_BUILDLINE_IDS[] = {1, 2, 3, 5, 7, 9}; // the tables' ids of lines 1 to 6
    static constexpr int TRACKED_USABLES[] = {1, 6, 7, 8}; // the server is told what one has of these
    static constexpr const char *ADD_STAMINA = "add_stamina", *SPEEDUP_CTRL = "speedup_ctrl";

    InventoryManager(DataManager* dataManager, LoadersManager* loadersManager, GlobalTaskManager* globalTaskManager,
                     EnergyManagers* energyManagers);
    /// Takes what the profile says. Quests listen before: what is owned already counts for some of them.
    void load();
    void setOwnedSkins(IOwnedSkins* skins) { _skins = skins; }

    // What it tells
    GCallback0 onSpeedupChanged, onXpChanged;
    GCallback3<const std::string&, int, int> onItemsChanged; // kind, id, by how many
    GCallback0 onPassiveEffectsChanged;
    GCallback1<int> onGemsChanged, onTowerCrownsChanged; // by how many
    GCallback0 onRegenChanged, onStorageChanged, onRopeChanged;
    GCallback0 onNewLevel; // for each level
    GCallback1<const std::vector<int>&> onNewLevelFinish; // once for all levels of one gain
    GCallback1<const ItemDef&> onAddItem; // a reward went into the store
    GCallback2<int, bool> onTabletAdded; // id; owned from the start
    GCallback2<int, int> onEventPassXp; // for the pass of an event: its id, how much
    GCallback1<const QuestAction&> onQuestAction; // for the quests
    GCallback3<const std::string&, int, int> onCollected; // for the achievements: kind, id, how many

    // Items, by kind (ItemType) and id
    void addItem(const std::string& type, int id, int amount); // gained: tasks and achievements count it
    /// What he had paid with: it wasn't earned, and isn't spent any more.
    void giveBack(int material, int amount);
    bool removeItem(const std::string& type, int id, int amount); // false, and no change, when there are fewer
    void tellSpent(); // to the quests, which else hear half a second later what went
    bool hasItem(const std::string& type, int id, int amount) const { return getItemAmount(type, id) >= amount; }
    int getItemAmount(const std::string& type, int id) const;
    int getItemAmountOfType(const std::string& type) const;
    std::vector<ShopItemStruct> getItems(const std::string& type, int leaveOut = 0) const; // of which there is one
    std::vector<ShopItemStruct> getUsables() const;
    std::vector<ShopItemStruct> getTokens() const;
    std::vector<ShopItemStruct> getMaterials(int leaveOut = 0) const;
    // what the token_mechanics table gives for it
    void addMechanicToken(const std::string& action);

    // Rewards of every kind; `message` is the reason, for the log
    void addReward(const std::string& message, const std::string& type, int id, int amount,
                   bool notifyAchievement = true);
    void collectReward(const std::string& message, const std::vector<ItemDef>& rewards);
    /// Of something that belongs to an event: its pass counts its share. 0: it belongs to none.
    void collectReward(const std::string& message, const std::vector<ItemDef>& rewards, int eventId);
    /// What there will be of the food that the server counts, once these are collected.
    std::map<int, int> getAfterClaimUsables(const std::vector<ItemDef>& rewards) const;

    // Prices are materials
    bool canBuy(int objectId, const std::string& saleType, int saleId, const std::vector<ItemDef>& requirements,
                bool withWarning = true);
    // all of it; false, and nothing is taken, when anything is short
    bool pay(const std::string& saleType, int saleId, const std::vector<ItemDef>& requirements);
    bool hasGems(const std::vector<ItemDef>& requirements) const;
    int getSaleBought(int id, bool offer) const; // how often
    void addSaleBought(int id, bool offer);
    void forgetSaleBought(int id) { _salesBought.erase(id); } // its event begins anew

    // Lasting effects and the rope, by level
    int getPassiveEffectLevel(int id) const;
    void setPassiveEffectLevel(int id, int level);
    const std::map<int, int>& getPassiveEffects() const;
    int getRopeId() const { return _rope_id; }
    void addRope(int amount) { _rope_id += amount, onRopeChanged.dispatch(); }

    // Level and experience
    int getLevel() const { return _level; }
    double getCurrentXp() const { return _xpCurrent; } // within the level
    double getMaxXp() const { return _xpMax; } // that the level takes; 0: it is the last
    void addXp(double value);
    void setXp(double current, double max) { _xpCurrent = current, _xpMax = max; }

    // The lower camp
    const std::vector<Ref<CampBuilding>>& getCampBuildings() const { return _campBuildings; }
    CampBuilding* getCampBuilding(int instanceId) const;
    CampBuilding* getCampBuildingById(int defId) const; // the first of that kind
    CampBuilding* initCampBuilding(int instanceId, int defId, int campState, int lineNumber, int slot);
    int getBuildingCount(int defId) const; // placed and stored
    // that can be placed in the camp shown; see `BuildingFilter`
    std::vector<ShopItemStruct> getBuildings(int filter = 0) const;
    void moveFromCampToStorage(CampBuilding* building);
    void moveFromStorageToCamp(CampBuilding* building, bool removeStored); // its place was set before
    void sellBuilding(int defId, bool fromStorage = true);
    // energy's limit and course follow the buildings
    void refreshStaminaStats(bool start = false);
    int getActiveBuildlineId(int lineNumber) const; // 0: no such line
    /// Debris covers the ends of the lines: so many slots from the left are open, for lines 1 to 6.
    const std::vector<int>& getDebrisInstance() const { return _debrisInstance; }
    bool hasDebris() const;
    // "standard" or "gems"
    void removeDebris(int lineNumber, const std::string& payment, const std::map<int, int>& afterClaimUsables);
    static int getBuildlineNumber(int lineId); // 0: no such line
    int getMaxBuild() const { return _maxBuild; }
    void setMaxBuild(int value) { _maxBuild = value; }

    // What is eaten
    void eatUsable(int id, int amount = 1);
    void eatUsableAll(int id) { eatUsable(id, getItemAmount("usable", id)); }
    int getStoredEnergy() const; // in all that could be eaten
    int getSpeedupCtrlRemainingTime() const; // seconds in which the hero is quicker
    void addSpeedup(double seconds);
    void debugSpeedupCtrl(double seconds);
    void update(); // twice a second

protected:
    void dispose_protected() override;

private:
    void loadItem(const std::string& type, int id, int amount) { store(type, id, amount, true); }
    void loadItems(const char* list, const std::string& type);
    void loadIds(const char* list, const std::string& type);
    void loadCamp();
    void initDebrisInstance();
    void checkLevelup();
    bool addUncounted(const std::string& type, int id, int amount); // by achievements; false: it isn't allowed
    void store(const std::string& type, int id, int amount, bool initial = false);
    void task(const char* action, double amount) const;

    WeakRef<DataManager> _dataManager;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<GlobalTaskManager> _globalTaskManager;
    WeakRef<EnergyManagers> _energyManager;
    WeakRef<IOwnedSkins> _skins;
    std::map<std::string, std::map<int, int>> _items;
    std::vector<QuestAction> _spent; // that the quests haven't heard of yet
    int _level = 1;
    double _xpCurrent = 0, _xpMax = 0;
    int _maxBuild = 0, _rope_id = 0;
    std::map<int, int> _specialOffersBought, _salesBought;
    double _speedupCtrl = 0; // the server's time at its end
    int _speedupPrevRemaining = 0;
    std::vector<Ref<CampBuilding>> _campBuildings;
    std::vector<int> _debrisInstance = std::vector<int>(DEBRIS_BUILDLINE_COUNT);
};
