#include "game/player/inventory/InventoryManager.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/tasks/TaskManager.h"
#include <cmath>

InventoryManager::InventoryManager(DataManager* dataManager, LoadersManager* loadersManager,
                                   GlobalTaskManager* globalTaskManager, EnergyManagers* energyManagers)
    : _dataManager(dataManager), _loadersManager(loadersManager), _globalTaskManager(globalTaskManager),
      _energyManager(energyManagers) {}

// The profile

void InventoryManager::load() {
    const Dynamic& profile = _dataManager->getMainXml();
    _level = readInt(profile["level"]);
    _xpCurrent = readNumber(profile["exp"]);
    if (!std::isfinite(_xpCurrent)) _xpCurrent = 0;
    _xpMax = _loadersManager->getLevelupsLoader()->getXp(_level);

    loadItems("materials", ItemType::MATERIAL);
    loadItems("tokens", ItemType::TOKEN);
    loadItems("usables", ItemType::USABLE);
    loadItems("equip", ItemType::EQUIP);
    loadItems("stored_buildings", ItemType::BUILDING);
    loadIds("tablets", ItemType::TABLET);
    loadIds("extensions", ItemType::EXTENSION);
    for (const Dynamic& building : readList(profile["camp"]["addon_buildings"]))
        loadItem(ItemType::ADDON_BUILDING, readInt(building["def_id"]), 1);
    loadIds("artifacts", ItemType::ARTIFACT);
    for (const Dynamic& offer : readList(profile["offers"]))
        _specialOffersBought[readInt(offer["def_id"])] = readInt(offer["amount"]);
    for (const Dynamic& sale : readList(profile["sale_purchase"]))
        _salesBought[readInt(sale["sale_id"])] = readInt(sale["purchase_count"]);
    for (const Dynamic& effect : readList(profile["passive_effect_extension"]["item"]))
        setPassiveEffectLevel(readInt(effect["extension_def_id"]), readInt(effect["extension_level"]));
    loadCamp();
    _speedupCtrl = readInt(profile["speedup_ctrl"]);
}

void InventoryManager::loadItems(const char* list, const std::string& type) {
    for (const Dynamic& item : readList(_dataManager->getMainXml()[list]["item"]))
        loadItem(type, readInt(item["def_id"]), readInt(item["amount"]));
}

void InventoryManager::loadIds(const char* list, const std::string& type) {
    for (int id : readIntList(_dataManager->getMainXml()[list])) loadItem(type, id, 1);
}

void InventoryManager::loadCamp() {
    const Dynamic& profile = _dataManager->getMainXml();
    Dynamic camp = profile["camp"];
    int shown = readInt(profile["camp_set"]) == CampBuilding::CAMP_STATE_2 ? CampBuilding::CAMP_STATE_2
                                                                           : CampBuilding::CAMP_STATE_1;
    for (const auto& [list, state] : {std::pair("buildings", shown), std::pair("inactive_b", 3 - shown)})
        for (const Dynamic& building : readList(camp[list]))
            initCampBuilding(readInt(building["id"]), readInt(building["def_id"]), state,
                             getBuildlineNumber(readInt(building["line_id"])), readInt(building["slot"]));
    _maxBuild = readInt(camp["max_build"]);
    _rope_id = readInt(camp["rope_id"]);
    initDebrisInstance();
}

// Experience

void InventoryManager::addXp(double value) {
    _xpCurrent += value;
    onXpChanged.dispatch();
    checkLevelup();
    task("earn_xp", value);
}

void InventoryManager::checkLevelup() {
    std::vector<int> levels;
    while (_xpMax > 0 && _xpCurrent >= _xpMax) {
        _xpCurrent -= _xpMax;
        levels.push_back(++_level);
        _xpMax = _loadersManager->getLevelupsLoader()->getXp(_level);
        onNewLevel.dispatch();
    }
    if (!levels.empty()) onNewLevelFinish.dispatch(levels);
}

void InventoryManager::task(const char* action, double amount) const {
    if (_globalTaskManager) _globalTaskManager->doTaskAction(action, amount);
}

void InventoryManager::dispose_protected() {
    _items.clear();
    _campBuildings.clear();
    _specialOffersBought.clear();
    _salesBought.clear();
    AbstractGameObject::dispose_protected();
}
