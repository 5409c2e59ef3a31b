#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/BuildingFilter.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include <algorithm>

// Buildings

int InventoryManager::getBuildlineNumber(int lineId) {
    auto found = std::find(std::begin(DEBRIS_BUILDLINE_IDS), std::end(DEBRIS_BUILDLINE_IDS), lineId);
    return found == std::end(DEBRIS_BUILDLINE_IDS) ? 0 : int(found - std::begin(DEBRIS_BUILDLINE_IDS)) + 1;
}

int InventoryManager::getActiveBuildlineId(int lineNumber) const {
    return lineNumber >= 1 && lineNumber <= DEBRIS_BUILDLINE_COUNT ? DEBRIS_BUILDLINE_IDS[lineNumber - 1] : 0;
}

CampBuilding* InventoryManager::initCampBuilding(int instanceId, int defId, int campState, int lineNumber, int slot) {
    Ref<CampBuilding> building = getCampBuilding(instanceId);
    if (!building) {
        building = make<CampBuilding>(_loadersManager->getBuildingsLoader(), instanceId, defId);
        _campBuildings.push_back(building);
    }
    // these lines are counted from their other end
    if (lineNumber % 2 == 1 && slot >= 0) slot = DEBRIS_SLOTS_PER_LINE - slot - building->columns;
    building->addInstance(campState, lineNumber, slot);
    return building;
}

CampBuilding* InventoryManager::getCampBuilding(int instanceId) const {
    for (const Ref<CampBuilding>& building : _campBuildings)
        if (building->instanceId == instanceId) return building;
    return nullptr;
}

CampBuilding* InventoryManager::getCampBuildingById(int defId) const {
    for (const Ref<CampBuilding>& building : _campBuildings)
        if (building->def_id == defId) return building;
    return nullptr;
}

int InventoryManager::getBuildingCount(int defId) const {
    auto isSame = [defId](const Ref<CampBuilding>& building) { return building->def_id == defId; };
    return int(std::count_if(_campBuildings.begin(), _campBuildings.end(), isSame)) +
           getItemAmount(ItemType::BUILDING, defId);
}

std::vector<ShopItemStruct> InventoryManager::getBuildings(int filter) const {
    using Filter = BuildingFilter;
    constexpr int KINDS = Filter::STORAGE | Filter::REGEN, SIZES = Filter::SIZE2 | Filter::SIZE3 | Filter::SIZE4;
    if (!(filter & KINDS)) filter |= KINDS;
    if (!(filter & SIZES)) filter |= SIZES;
    auto passes = [filter](int storage, int regeneration, int rows) {
        int size = rows == 2 ? Filter::SIZE2 : rows == 3 ? Filter::SIZE3 : rows == 4 ? Filter::SIZE4 : 0;
        return ((storage && filter & Filter::STORAGE) || (regeneration && filter & Filter::REGEN)) && filter & size;
    };
    std::vector<ShopItemStruct> list;
    BuildingsLoaderCSV* table = _loadersManager->getBuildingsLoader();
    for (const ShopItemStruct& stored : getItems(ItemType::BUILDING))
        if (table &&
            passes(table->getMaxStamina(stored.id), table->getStaminaReg(stored.id), table->getRows(stored.id)))
            list.push_back(stored);
    int shown = _dataManager->getCampState(), other = _dataManager->getCampStateInactive();
    for (const Ref<CampBuilding>& building : _campBuildings)
        if (passes(building->storage, building->regen, building->rows) && building->hasCampState(other) &&
            !building->hasCampState(shown))
            list.push_back({.id = building->def_id,
                            .item_type = ItemType::BUILDING,
                            .item_id_instance = building->instanceId,
                            .other_camp_set = true});
    return list;
}

void InventoryManager::moveFromCampToStorage(CampBuilding* building) {
    auto found = std::find(_campBuildings.begin(), _campBuildings.end(), building);
    if (found != _campBuildings.end()) {
        Ref<CampBuilding> held = *found;
        held->removeInstance(_dataManager->getCampState());
        _dataManager->removeBuilding(held->instanceId);
        if (!held->getCampState()) {
            _campBuildings.erase(found);
            store(ItemType::BUILDING, held->def_id, 1);
        }
    }
    refreshStaminaStats();
}

void InventoryManager::moveFromStorageToCamp(CampBuilding* building, bool removeStored) {
    if (removeStored) removeItem(ItemType::BUILDING, building->def_id, 1);
    int shown = _dataManager->getCampState();
    building->addInstance(shown, building->getLineId(shown), building->getSlot(shown));
    addUnique(_campBuildings, building);
    refreshStaminaStats();
}

void InventoryManager::sellBuilding(int defId, bool fromStorage) {
    if (!hasItem(ItemType::BUILDING, defId, 1)) return;
    int price = _loadersManager->getBuildingsLoader()->getSellPrice(defId);
    _dataManager->sellItem(defId, fromStorage ? "building_s" : "building");
    addItem(ItemType::MATERIAL, ItemId::ITEM_COIN, price);
    removeItem(ItemType::BUILDING, defId, 1);
}

void InventoryManager::refreshStaminaStats(bool start) {
    constexpr int KIND = EnergyManagers::STAMINA;
    int capacity = _loadersManager->getConfigsLoader()->getStartingStamina(),
        regeneration = _energyManager->getEnergyBaseRegen(KIND);
    for (const Ref<CampBuilding>& building : _campBuildings) {
        if (!building->hasCampState(_dataManager->getCampState())) continue;
        capacity += building->storage;
        regeneration += building->regen;
    }
    _energyManager->setEnergyMax(KIND, capacity);
    _energyManager->setEnergyRegen(KIND, regeneration);
    if (start) return;
    if (_globalTaskManager) _globalTaskManager->setTaskProgress("have_storage", capacity);
    onStorageChanged.dispatch();
    if (_globalTaskManager) _globalTaskManager->setTaskProgress("have_regen", regeneration);
    onRegenChanged.dispatch();
    _energyManager->dispatchStaminaChanged();
}

// Debris

void InventoryManager::initDebrisInstance() {
    const Dynamic& camp = _dataManager->getMainXml()["camp"];
    std::vector<std::string> lines = split(readText(camp["lines_ids"]), ","),
                             blocked = split(readText(camp["lines_blocked"]), ",");
    for (size_t i = 0; i < std::min(lines.size(), blocked.size()); ++i)
        if (int line = getBuildlineNumber(parseInt(lines[i]).value_or(0)))
            _debrisInstance[size_t(line - 1)] = std::clamp(
                DEBRIS_SLOTS_PER_LINE - parseInt(blocked[i]).value_or(DEBRIS_SLOTS_PER_LINE), 0, DEBRIS_SLOTS_PER_LINE);
}

bool InventoryManager::hasDebris() const {
    return std::any_of(_debrisInstance.begin(), _debrisInstance.end(),
                       [](int open) { return open != DEBRIS_SLOTS_PER_LINE; });
}

void InventoryManager::removeDebris(int lineNumber, const std::string& payment,
                                    const std::map<int, int>& afterClaimUsables) {
    if (!getActiveBuildlineId(lineNumber) || _debrisInstance[size_t(lineNumber - 1)] >= DEBRIS_SLOTS_PER_LINE) return;
    ++_debrisInstance[size_t(lineNumber - 1)];
    _dataManager->unlockBuildline(getActiveBuildlineId(lineNumber), payment, afterClaimUsables);
    addMechanicToken(ItemType::MECHANIC_TOKEN_UNLOCK_LINE);
}

// What is eaten

void InventoryManager::eatUsable(int id, int amount) {
    if (amount < 1 || !hasItem(ItemType::USABLE, id, amount)) return;
    UsablesLoaderCSV* table = _loadersManager->getUsablesLoader();
    std::string action = table->getAction(id);
    int value = truncToInt(double(table->getValue(id)) * amount);
    if (action == ADD_STAMINA) _energyManager->addEnergy(EnergyManagers::STAMINA, value, "eatUsable");
    if (action == SPEEDUP_CTRL) addSpeedup(value);
    _dataManager->useUsable(id, amount, getStoredEnergy(), getItemAmount(ItemType::USABLE, id));
    removeItem(ItemType::USABLE, id, amount);
    addMechanicToken(ItemType::MECHANIC_TOKEN_USE_USABLE);
    task("use_consumable", amount);
}

int InventoryManager::getStoredEnergy() const {
    UsablesLoaderCSV* table = _loadersManager->getUsablesLoader();
    double energy = 0;
    for (const ShopItemStruct& usable : getUsables())
        if (table->getAction(usable.id) == ADD_STAMINA)
            energy += double(table->getValue(usable.id)) * getItemAmount(ItemType::USABLE, usable.id);
    return truncToInt(energy);
}

int InventoryManager::getSpeedupCtrlRemainingTime() const {
    return std::max(0, truncToInt(_speedupCtrl - ServerTime::getTimestamp()));
}

void InventoryManager::addSpeedup(double seconds) {
    if (getSpeedupCtrlRemainingTime() < 1) _speedupCtrl = ServerTime::now();
    _speedupCtrl += seconds;
    onSpeedupChanged.dispatch();
}

void InventoryManager::debugSpeedupCtrl(double seconds) { _speedupCtrl = ServerTime::getTimestamp() + seconds; }

void InventoryManager::update() {
    int remaining = getSpeedupCtrlRemainingTime(), before = std::exchange(_speedupPrevRemaining, remaining);
    if (remaining < 1 && before > 0) onSpeedupChanged.dispatch();
}
