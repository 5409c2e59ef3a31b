#include "game/player/production/ProductionManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionSlotsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include <algorithm>
#include <cmath>

const std::vector<std::string> ProductionManager::PROD_TYPES = {
    ProductionType::TYPE_CARAVAN, ProductionType::TYPE_KITCHEN, ProductionType::TYPE_METALURG,
    ProductionType::TYPE_CRAFTING_EVENT};

/// What differs between the kinds: fields of the profile, and how the server and the tasks call what happens.
struct ProductionManager::Kind {
    std::string name, itemType;
    const char *slots, *slotId = "", *itemId, *owned, *activated = "";
    bool isFirstFree = false, isKeyedByPlace = false;
    bool isOfEvent = false; // its places are there only when he owns them
    const char *mechanic, *task = ""; // "send_" .. as its tokens are named
    void (DataManager::*send)(int, int);
    void (DataManager::*cancel)(int);
    void (DataManager::*buy)(int);
};

const ProductionManager::Kind& ProductionManager::find(const std::string& kind) {
    static const Kind kinds[] = {
        {.name = "caravan",
         .itemType = "destination",
         .slots = "caravans",
         .itemId = "dest_id",
         .owned = "max_caravan",
         .activated = "destinations",
         .isKeyedByPlace = true,
         .mechanic = "caravan",
         .task = "collect_caravan",
         .send = &DataManager::sendCaravan,
         .cancel = &DataManager::cancelCaravan,
         .buy = &DataManager::buyCaravan},
        {.name = "cooking",
         .itemType = "recipe",
         .slots = "pots",
         .slotId = "pot_id",
         .itemId = "pot_recipe_id",
         .owned = "max_pot",
         .activated = "pot_recipes",
         .isFirstFree = true,
         .mechanic = "pot",
         .task = "cook_consumable",
         .send = &DataManager::startPotRecipe,
         .cancel = &DataManager::cancelPotRecipe,
         .buy = &DataManager::buyPot},
        {.name = "metalurg",
         .itemType = "alloy",
         .slots = "anvils",
         .slotId = "anvil_id",
         .itemId = "alloy_id",
         .owned = "max_anvils",
         .activated = "alloys",
         .isFirstFree = true,
         .mechanic = "anvil",
         .task = "produce_alloy",
         .send = &DataManager::startAnvilAlloy,
         .cancel = &DataManager::cancelAnvilAlloy,
         .buy = &DataManager::buyAnvil},
        {.name = "crafting",
         .itemType = "crafting",
         .slots = "craftings",
         .slotId = "production_slot_id",
         .itemId = "production_id",
         .owned = "max_crafting_production_slots",
         .isFirstFree = true,
         .isOfEvent = true,
         .mechanic = "crafting",
         .send = &DataManager::startCraftingEventProduction,
         .cancel = &DataManager::cancelCraftingEventOption,
         .buy = &DataManager::buyCraftingSlot},
    };
    for (const Kind& known : kinds)
        if (known.name == kind) return known;
    return kinds[0];
}

std::string AddonBuildingInstance::getItemName() const {
    return item_id == ProductionType::BUILDING_CARAVAN    ? ProductionType::TYPE_CARAVAN
           : item_id == ProductionType::BUILDING_KITCHEN  ? ProductionType::TYPE_KITCHEN
           : item_id == ProductionType::BUILDING_METALURG ? ProductionType::TYPE_METALURG
                                                          : "";
}

// From the profile

ProductionManager& ProductionManager::current() { return *Core::instance->getGameManagers()->getProductionManager(); }

void ProductionManager::init(LoadersManager* loaders, DataManager* dataManager, InventoryManager* inventory,
                             GlobalTaskManager* tasks) {
    _loadersManager = loaders;
    _dataManager = dataManager;
    _inventoryManager = inventory;
    _globalTaskManager = tasks;
    inventory->onNewLevel.add(bind(this, &ProductionManager::checkLockedSlots));
    dataManager->onRegionChange.add(bind(this, &ProductionManager::checkLockedSlots));
    for (int building :
         {ProductionType::BUILDING_CARAVAN, ProductionType::BUILDING_KITCHEN, ProductionType::BUILDING_METALURG})
        _addonBuildings.push_back({building, inventory->hasItem(ItemType::ADDON_BUILDING, building, 1)
                                                 ? AddonBuildingInstance::STATE_VISITED
                                                 : AddonBuildingInstance::STATE_NONE});
    inventory->onAddItem.add(bind(this, &ProductionManager::addAddonBuilding));
    _isLogged = readInt(dataManager->getMainXml()["unload_pot_recipe_log"]) == 1;
    dataManager->onRefusal.add(bind(this, [this](const std::string& action, const std::string&) {
        if (action == "unload_pot_recipe" && !_slotChanges.empty())
            MurroError::warning("unload_pot_recipe", join(std::exchange(_slotChanges, {}), ";"), false);
    }));
}

/// Special weeks say how long something takes.
void ProductionManager::begin() {
    const Dynamic& profile = _dataManager->getMainXml();
    for (const std::string& kind : PROD_TYPES) createSlots(find(kind), profile);
    createItems(profile);
    for (const std::string& kind : PROD_TYPES) _stateChange[kind] = true;
}

void ProductionManager::log(const ProductionSlot& slot, const std::string& message) {
    constexpr size_t LONGEST = 1500;
    if (!_isLogged || slot.getType() != ProductionType::TYPE_KITCHEN) return;
    if (_slotChanges.size() > LONGEST) _slotChanges.clear();
    _slotChanges.push_back(slot.getType() + "|" + std::to_string(slot.getIndexId()) + "|" +
                           formatNumber(std::floor(ServerTime::getTimestamp())) + "|" + message);
}

// The profile says what is made and when it is ready. When it began, for what a week was worth then, and what was paid,
// though the tables may have another price since: this device remembers both.
static std::string getKey(const ProductionSlot& slot) {
    return "production_" + slot.getType() + "_" + std::to_string(slot.getIndexId());
}

static void remember(const ProductionSlot& slot) {
    std::vector<std::string> known = {std::to_string(slot.getItemId()), std::to_string(int(slot.getArrival())),
                                      std::to_string(int(slot.getStarted()))};
    for (const ItemDef& item : slot.getPaid())
        if (item.amount > 0) known.insert(known.end(), {std::to_string(item.object_id), std::to_string(item.amount)});
    PersistentStorageService::instance().setString(getKey(slot), join(known, ","));
}

/// Something else may have been begun on another device.
static void recall(ProductionSlot& slot) {
    constexpr double SAME = 60; // seconds between two clocks
    std::vector<int> known = readIntList(Dynamic(PersistentStorageService::instance().getString(getKey(slot))));
    if (known.size() < 3 || known[0] != slot.getItemId() || std::abs(known[1] - slot.getArrival()) >= SAME) return;
    slot.setStarted(known[2], "recall");
    std::vector<ItemDef> paid;
    for (size_t i = 4; i < known.size(); i += 2) paid.push_back({known[i - 1], ItemType::MATERIAL, known[i]});
    slot.setPaid(paid);
}

/// Those that are owned are made from their records.
void ProductionManager::createSlots(const Kind& kind, const Dynamic& profile) {
    std::vector<Dynamic> records = readList(profile[kind.slots]);
    int owned = readInt(profile["camp"][kind.owned]);
    if (kind.isKeyedByPlace && int(records.size()) < owned)
        MurroError::warning("ProductionManager", "Caravan slots inconsistency!");
    if (!kind.isKeyedByPlace && !kind.isOfEvent && int(records.size()) != owned) {
        owned = 0;
        for (const Dynamic& record : records) owned = std::max(owned, readInt(record[kind.slotId]));
    }
    std::vector<Ref<ProductionSlot>>& slots = _prodSlots[kind.name];
    const int count = kind.isOfEvent ? std::min(owned, CRAFTING_EVENT_SLOT_COUNT) : PROD_SLOT_COUNT;
    for (int i = 0; i < count; ++i) {
        Dynamic active;
        if (i < owned && kind.isKeyedByPlace && i < int(records.size())) active = records[size_t(i)];
        if (i < owned && !kind.isKeyedByPlace)
            for (const Dynamic& record : records)
                if (readInt(record[kind.slotId]) == i + 1) active = record;
        Ref<ProductionSlot> slot = make<ProductionSlot>(this, getSlotDef(kind.name, i + 1), i, kind.name, active);
        slots.push_back(slot);
        if (int item = readInt(active[kind.itemId])) {
            slot->setProducedItem(make<ProductionItemDef>(_loadersManager.get(), item),
                                  active[kind.isKeyedByPlace ? "arrival" : "finish"].toDouble());
            recall(*slot);
            slot->setAmount();
        } else if (i == 0 && kind.isFirstFree) {
            slot->setState(ProductionState::STATE_IDLE, "ProductionManager.constructor");
        }
    }
    sortOutSlots(kind.name);
}

/// Places are bought in their order: one is active when all before it are owned.
void ProductionManager::sortOutSlots(const std::string& kind) {
    if (kind == ProductionType::TYPE_CRAFTING_EVENT) return; // it sells its places itself
    bool areAllOwned = true;
    for (const Ref<ProductionSlot>& slot : getSlots(kind)) {
        bool isFree = slot->getState() == ProductionState::STATE_EMPTY;
        if (isFree) slot->setInactive(!areAllOwned);
        areAllOwned &= !isFree && slot->getState() != ProductionState::STATE_LOCKED;
    }
}

void ProductionManager::createItems(const Dynamic& profile) {
    ProductionsLoaderCSV& table = *_loadersManager->getProductionLoader();
    for (int id : table.getKeys()) {
        if (id < 1 || table.getHide(id)) continue;
        for (const std::string& kind : PROD_TYPES)
            if (find(kind).itemType == table.getType(id))
                _items[kind].push_back(make<ProductionItemDef>(_loadersManager.get(), id));
    }
    for (const std::string& kind : PROD_TYPES) {
        if (!*find(kind).activated) continue;
        Dynamic activated = profile[find(kind).activated];
        std::vector<int> ids = activated.isText() ? readIntList(activated) : std::vector<int>();
        if (!activated.isText())
            for (const Dynamic& id : readList(activated)) ids.push_back(readInt(id));
        for (const Ref<ProductionItemDef>& item : _items[kind])
            if (contains(ids, item->getDefId())) item->setInactive(false);
    }
}

int ProductionManager::getSlotDef(const std::string& kind, int position) const {
    ProductionSlotsLoaderCSV& table = *_loadersManager->getProductionSlotLoader();
    for (int id : table.getKeys())
        if (table.getType(id) == kind && table.getObjectId(id) == position) return id;
    return 0;
}

bool ProductionManager::isReached(int level, int regionId) const {
    return _inventoryManager->getLevel() >= level && _dataManager->getLastRegion() >= regionId;
}

// Questions

const std::vector<Ref<ProductionSlot>>& ProductionManager::getSlots(const std::string& kind) const {
    static const std::vector<Ref<ProductionSlot>> none;
    auto found = _prodSlots.find(kind);
    return found != _prodSlots.end() ? found->second : none;
}

const std::vector<Ref<ProductionItemDef>>& ProductionManager::getItems(const std::string& kind) const {
    static const std::vector<Ref<ProductionItemDef>> none;
    auto found = _items.find(kind);
    return found != _items.end() ? found->second : none;
}

ProductionSlot* ProductionManager::get(const std::string& kind, int index) const {
    const std::vector<Ref<ProductionSlot>>& slots = getSlots(kind);
    return index >= 0 && index < int(slots.size()) ? slots[size_t(index)].get() : nullptr;
}

ProductionSlot* ProductionManager::getSlotHighestState(const std::string& kind) const {
    ProductionSlot* best = nullptr;
    for (const Ref<ProductionSlot>& slot : getSlots(kind)) {
        int order =
            best ? ProductionState::getPriority(slot->getState()) - ProductionState::getPriority(best->getState()) : 1;
        bool isSoonest =
            slot->getState() == ProductionState::STATE_DELIVERING && best && best->getArrival() <= slot->getArrival();
        if (order > 0 || (order == 0 && !isSoonest)) best = slot;
    }
    return best;
}

bool ProductionManager::isState(const std::string& kind, int itemId, const std::string& state) const {
    const std::vector<Ref<ProductionSlot>>& slots = getSlots(kind);
    return std::any_of(slots.begin(), slots.end(), [&](const Ref<ProductionSlot>& slot) {
        return slot->getItemId() == itemId && slot->getState() == state;
    });
}

bool ProductionManager::isStateChange(const std::string& kind) const {
    auto found = _stateChange.find(kind);
    return found != _stateChange.end() && found->second;
}

bool ProductionManager::isOffered(const ProductionItemDef& item) const {
    ProductionsLoaderCSV& table = *_loadersManager->getProductionLoader();
    if (!table.exists(item.getDefId())) return false; // it has left the game
    int event = table.getEventId(item.getDefId()), region = item.getRegionID();
    StoriesManager* stories = Core::instance ? Core::instance->getStoriesManager() : nullptr;
    bool isOfFair = table.getType(item.getDefId()) == ProductionType::TYPE_CRAFTING_EVENT;
    if (event < 1 || isOfFair || !stories) return true; // the fair's workshop closes with it
    const StoryDef* story = stories->getStoryDef(event);
    bool isForItsShop = std::ranges::any_of(item.cargo, [&](const CargoDef& entry) {
        return entry.type == ItemType::MATERIAL &&
               _loadersManager->getMaterialsLoader()->getEventId(entry.object_id) == event;
    });
    if (isForItsShop && !stories->isStoryActive(event, true)) return false; // nobody takes that any more
    return story && !story->waiting_for_start_quest && (region < 1 || region == stories->getSegmentedRegionId(event));
}

/// A week that runs now counts, or else one in which it was begun. Tokens are never more.
std::vector<ItemDef> ProductionManager::getCargoToPay(const ProductionSlot& slot) const {
    std::vector<ItemDef> items;
    if (!slot.getProducedItem()) return items;
    double now = ServerTime::getTimestamp(),
           coefficient = SpecialWeeks::getCoefficient(
               SpecialWeeks::PRODUCTION, SpecialWeeks::isAt(SpecialWeeks::PRODUCTION, now) ? now : slot.getStarted());
    for (const CargoDef& entry : slot.getProducedItem()->cargo)
        items.push_back({entry.object_id, entry.type,
                         entry.type == ItemType::TOKEN ? entry.amount : int(roundHalfUp(coefficient * entry.amount))});
    return items;
}

// What the player does

ProductionSlot* ProductionManager::check(const std::string& kind, int index, const std::string& state,
                                         const char* operation) const {
    ProductionSlot* slot = get(kind, index);
    if (slot && slot->getState() == state) return slot;
    MurroError::warning(kind + "." + operation, "state = " + (slot ? slot->getState() : "null"), false);
    return nullptr;
}

void ProductionManager::sendSlot(const std::string& kind, int index, int objectId, int itemId) {
    ProductionSlot* slot = check(kind, index, ProductionState::STATE_IDLE, "sendSlot");
    if (!slot) return;
    slot->setState(ProductionState::STATE_DELIVERING, "sendSlot");
    (_dataManager->*find(kind).send)(objectId, itemId);
    _inventoryManager->addMechanicToken((kind == ProductionType::TYPE_CARAVAN ? "send_" : "start_") +
                                        std::string(find(kind).mechanic));
}

void ProductionManager::initProduction(ProductionSlot* slot) {
    if (!slot->isIdle() || !slot->getProducedItem() || !isOffered(*slot->getProducedItem()) || !slot->initProduction())
        return MurroError::info("ProductionManager.initProduction():Insufficient resources!");
    remember(*slot);
    sendSlot(slot->getType(), slot->getIndexId(), slot->getObjectId(), slot->getItemId());
}

void ProductionManager::resendSlot(const std::string& kind, int index) {
    ProductionSlot* slot = get(kind, index);
    if (slot && slot->isDelivered()) unloadSlot(kind, index);
    else if (!slot || !slot->canResendSlot())
        return MurroError::warning(kind + ".resendSlot", "state = " + (slot ? slot->getState() : "null"), false);
    initProduction(slot);
}

/// A token pays if there is one. Screens have asked before whether there are gems.
int ProductionManager::getSpeedupPrice(const std::string& kind, int index) const {
    ProductionSlot* slot = get(kind, index);
    bool isWorking = slot && slot->getState() == ProductionState::STATE_DELIVERING;
    return isWorking ? _loadersManager->getProductionLoader()->getGemsPrice(slot->getItemId()) : NOT_FOR_SALE;
}

void ProductionManager::speedupSlot(const std::string& kind, int index) {
    ProductionSlot* slot = check(kind, index, ProductionState::STATE_DELIVERING, "speedupSlot");
    if (!slot) return;
    int token = _loadersManager->getProductionLoader()->getSpeedupTokenId(slot->getItemId()),
        price = getSpeedupPrice(kind, index);
    bool paidByToken = token > 0 && _inventoryManager->removeItem(ItemType::TOKEN, token, 1);
    if (!paidByToken && price > 0 && !_inventoryManager->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price))
        return MurroError::info("ProductionManager.speedupSlot: too few gems");
    slot->setState(ProductionState::STATE_DELIVERED, "ProductionManager.speedupSlot");
    slot->setArrival(ServerTime::getTimestamp(), "ProductionManager.speedupSlot");
    remember(*slot);
    slot->setAmount();
    if (kind == ProductionType::TYPE_CARAVAN) _dataManager->speedupCaravan(slot->getObjectId());
    else if (kind == ProductionType::TYPE_KITCHEN) _dataManager->speedupPotRecipe(slot->getObjectId(), paidByToken);
    else if (kind == ProductionType::TYPE_METALURG) _dataManager->speedupAnvilAlloy(slot->getObjectId());
    else _dataManager->speedUpCraftingEventOption(slot->getObjectId());
    _inventoryManager->addMechanicToken("speedup_" + std::string(find(kind).mechanic));
}

void ProductionManager::unloadSlot(const std::string& kind, int index, bool notifyAchievement) {
    constexpr std::pair<int, int> TOKENS_OF_FOOD[] = {{1, 70}, {3, 69}};
    ProductionSlot* slot = check(kind, index, ProductionState::STATE_DELIVERED, "unloadSlot");
    if (!slot) return;
    Ref<ProductionItemDef> item = slot->getProducedItem();
    bool isCaravan = kind == ProductionType::TYPE_CARAVAN, isKitchen = kind == ProductionType::TYPE_KITCHEN;
    if (isCaravan) _dataManager->unloadCaravan(slot->getObjectId(), slot->getItemId());
    else if (isKitchen)
        _dataManager->unloadPotRecipe(slot->getObjectId(), slot->getArrival(), slot->getDuration(), slot->getItemId(),
                                      _inventoryManager->getAfterClaimUsables(getCargoToPay(*slot)));
    else if (kind == ProductionType::TYPE_METALURG)
        _dataManager->unloadAnvilAlloy(slot->getObjectId(), slot->getItemId());
    else _dataManager->unloadCraftingEventOption(slot->getObjectId());
    if (EventAggregator* events = Core::instance ? Core::instance->getEventAggregator() : nullptr)
        events->Trigger(isCaravan ? ProductionActed{"caravan", "send"} : ProductionActed{"building", "production"});
    _inventoryManager->addMechanicToken("unload_" + std::string(find(kind).mechanic));
    if (*find(kind).task && _globalTaskManager) _globalTaskManager->doTaskAction(find(kind).task, 1);
    if (!_loadersManager->getProductionLoader()->exists(slot->getItemId())) giveBackPaid(*slot); // it brings nothing
    slot->setState(ProductionState::STATE_IDLE, "ProductionManager.unloadSlot");
    slot->finishProduction(notifyAchievement);
    if (!isKitchen || !item) return;
    for (const CargoDef& entry : item->cargo)
        for (const auto& [food, token] : TOKENS_OF_FOOD)
            if (entry.type == ItemType::USABLE && entry.object_id == food)
                _inventoryManager->addItem(ItemType::TOKEN, token, 1);
}

void ProductionManager::giveBackPaid(const ProductionSlot& slot) {
    for (const ItemDef& item : slot.getPaid()) _inventoryManager->giveBack(item.object_id, item.amount);
}

void ProductionManager::cancelSlot(const std::string& kind, int index) {
    ProductionSlot* slot = check(kind, index, ProductionState::STATE_DELIVERING, "cancelSlot");
    if (!slot) return;
    slot->setState(ProductionState::STATE_IDLE, "cancelSlot");
    giveBackPaid(*slot);
    (_dataManager->*find(kind).cancel)(slot->getObjectId());
}

/// The money may have gone elsewhere since the player was asked.
bool ProductionManager::buySlot(const std::string& kind, int index) {
    ProductionSlot* slot = check(kind, index, ProductionState::STATE_EMPTY, "buySlot");
    if (!slot || slot->isInactive()) return false;
    const std::optional<ItemDef>& price = slot->getPriceItemDef();
    if (price && !_inventoryManager->removeItem(price->type, price->object_id, price->amount)) return false;
    slot->setState(ProductionState::STATE_IDLE, "buySlot");
    sortOutSlots(kind);
    if (find(kind).buy) (_dataManager->*find(kind).buy)(slot->getSlotId());
    return true;
}

// What time and progress do

void ProductionManager::update() {
    if (isDisposed()) return;
    double now = ServerTime::getTimestamp();
    for (const std::string& kind : PROD_TYPES)
        for (const Ref<ProductionSlot>& slot : std::vector<Ref<ProductionSlot>>(getSlots(kind))) {
            if (slot->getState() != ProductionState::STATE_DELIVERING || slot->getArrival() > now) continue;
            slot->setState(ProductionState::STATE_DELIVERED, "update");
            slot->setAmount();
            onSlotArrived.dispatch(slot);
        }
}

void ProductionManager::checkLockedSlots() {
    bool isAnyUnlocked = false;
    for (const std::string& kind : PROD_TYPES) {
        for (const Ref<ProductionSlot>& slot : getSlots(kind)) {
            if (slot->getState() != ProductionState::STATE_LOCKED || !isReached(slot->getLevel(), slot->getRegionId()))
                continue;
            slot->setState(ProductionState::STATE_EMPTY, "update checkLockedSlots");
            isAnyUnlocked = true;
        }
        sortOutSlots(kind);
    }
    if (isAnyUnlocked) onSlotUnlocked.dispatch();
}

// Buildings in the camp

void ProductionManager::addAddonBuilding(const ItemDef& item) {
    if (item.type != ItemType::ADDON_BUILDING) return;
    changeAddonBuildings(AddonBuildingInstance::STATE_NONE, AddonBuildingInstance::STATE_SPAWNED,
                         AddonBuildingInstance{item.object_id}.getItemName());
}

void ProductionManager::onProductionScreenShow(const std::string& kind) {
    changeAddonBuildings(AddonBuildingInstance::STATE_SPAWNED, AddonBuildingInstance::STATE_VISITED, kind);
}

void ProductionManager::changeAddonBuildings(const std::string& from, const std::string& to, const std::string& kind) {
    for (AddonBuildingInstance& building : _addonBuildings) {
        if (building.getItemName() != kind || building.state != from) continue;
        building.state = to;
        onAddonBuildingStateChanged.dispatch(building);
    }
}

void ProductionManager::dispose_protected() {
    _prodSlots.clear();
    _items.clear();
    GameManagerInstance::dispose_protected();
}
