#include "game/player/production/ProductionSlot.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionSlotsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include <algorithm>
#include <cmath>

ProductionSlot::ProductionSlot(ProductionManager* manager, int slotId, int index, const std::string& type,
                               const Dynamic& active)
    : _productionManager(manager), _type(type), _index_id(index), _slot_id(slotId) {
    ProductionSlotsLoaderCSV& table = *manager->getLoadersManager()->getProductionSlotLoader();
    if (slotId) {
        _object_id = table.getObjectId(slotId);
        _level = table.getLevel(slotId);
        _region_id = table.getRegionId(slotId);
        if (std::vector<ItemDef> price = table.getRequirements(slotId); !price.empty()) _price = price.front();
    }
    setState(manager->isReached(_level, _region_id) ? ProductionState::STATE_EMPTY : ProductionState::STATE_LOCKED,
             "ProductionSlot.constructor 1");
    if (active.isNull()) return;
    _item_id = readInt(active["dest_id"]);
    for (const char* time : {"finish", "arrival"})
        if (double value = active[time].toDouble()) setArrival(value, std::string("p_active.") + time);
    _cargo = readInt(active["cargo"]);
    _unloaded = readInt(active["unloaded"]);
    setState(!_cargo                                 ? ProductionState::STATE_IDLE
             : _arrival > ServerTime::getTimestamp() ? ProductionState::STATE_DELIVERING
                                                     : ProductionState::STATE_DELIVERED,
             "ProductionSlot.constructor 3");
}

void ProductionSlot::setState(const std::string& state, const std::string& message) {
    _state = state;
    if (!_productionManager) return;
    _productionManager->log(*this, "state|" + state + "|" + message);
    _productionManager->setStateChange(_type, true);
}

void ProductionSlot::setProducedItem(const Ref<ProductionItemDef>& item, double arrival) {
    _producedItem = item;
    _item_id = item->getDefId();
    _paid = item->getRequirements();
    _duration = item->getStandardTravelTime();
    setStarted(SpecialWeeks::getProductionStart(arrival, _duration), "ProductionSlot.setProducedItem");
}

bool ProductionSlot::initProduction() {
    InventoryManager& inventory = *_productionManager->getInventoryManager();
    const std::vector<ItemDef>& requirements = _producedItem->getRequirements();
    if (!std::all_of(requirements.begin(), requirements.end(), [&](const ItemDef& item) {
            return inventory.hasItem(ItemType::MATERIAL, item.object_id, item.amount);
        }))
        return false;
    double now = ServerTime::getTimestamp(), coefficient = SpecialWeeks::getCoefficient(SpecialWeeks::PROD_TIME, now);
    setArrival(now + roundHalfUp(coefficient * _producedItem->getStandardTravelTime()),
               "ProductionSlot.initProduction");
    setStarted(now, "ProductionSlot.initProduction");
    _paid = requirements;
    for (const ItemDef& item : _paid) inventory.removeItem(ItemType::MATERIAL, item.object_id, item.amount);
    return true;
}

bool ProductionSlot::canResendSlot() const {
    if ((!isIdle() && !isDelivered()) || !_producedItem || _producedItem->getRequirements().empty() ||
        !_productionManager->isOffered(*_producedItem))
        return false;
    const std::vector<ItemDef>& requirements = _producedItem->getRequirements();
    return std::all_of(requirements.begin(), requirements.end(), [&](const ItemDef& item) {
        return _productionManager->getInventoryManager()->hasItem(ItemType::MATERIAL, item.object_id, item.amount);
    });
}

void ProductionSlot::setAmount() {
    if (!_producedItem) return;
    for (size_t i = 0; i < _producedItem->cargo.size(); ++i)
        _producedItem->cargo[i].setAmount(int(i), _slot_id, _unloaded);
}

void ProductionSlot::finishProduction(bool notifyAchievement) {
    ++_unloaded;
    for (const ItemDef& item : _productionManager->getCargoToPay(*this))
        _productionManager->getInventoryManager()->addReward("ProductionSlot.finishProduction", item.type,
                                                             item.object_id, item.amount, notifyAchievement);
    setArrival(0, "ProductionSlot.finishProduction");
    setStarted(0, "ProductionSlot.finishProduction");
}

void ProductionSlot::setArrival(double value, const std::string& message) {
    if (std::isnan(value)) MurroError::warning("ProductionSlot.setArrival", "isNaN(_arrival) " + message);
    _arrival = std::isnan(value) ? 0 : value;
    if (_productionManager) _productionManager->log(*this, "arrival|" + formatNumber(_arrival) + "|" + message);
}

void ProductionSlot::setStarted(double value, const std::string& message) {
    if (std::isnan(value)) MurroError::warning("ProductionSlot.setStarted", "isNaN(_started) " + message);
    _started = std::isnan(value) ? 0 : value;
}
