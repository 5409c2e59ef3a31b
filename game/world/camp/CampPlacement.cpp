/*
 * Tells the server that a building has got its place in the lower camp and updates what the player
 * owns to match. The constructor enters the building in the camp state; then one of buy(),
 * takeOut() or move() reports it, with the line's id and the slot as the server counts it.
 */
#include "game/world/camp/CampPlacement.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/SaleItemStruct.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/EventAggregator.h"
#include "game/world/camp/CampEvents.h"
#include "game/world/camp/CampLines.h"

/// The server counts the odd lines' slots from their other end.
CampPlacement::CampPlacement(Core* core, CampBuilding* building, int line, int slot)
    : _core(core), _building(building), _line(line),
      _serverSlot(line % 2 ? CampLines::SLOTS - slot - building->columns : slot) {
    // The camp state gets the slot as it was passed in; the calls to the server use the converted
    // _serverSlot. If SLOTS were 12, a building of 2 columns at slot 3 of an odd line would be
    // sent as 12 - 3 - 2 = 7.
    building->addInstance(core->getDataManager()->getCampState(), line, slot);
}

InventoryManager& CampPlacement::owned() const { return *_core->getInventoryManager(); }
int CampPlacement::getLineId() const { return owned().getActiveBuildlineId(_line); }

// Raises the highest number so far by one and takes it: after 41 the building becomes 42.
void CampPlacement::giveNumber() {
    owned().setMaxBuild(owned().getMaxBuild() + 1);
    _building->instanceId = owned().getMaxBuild();
}

void CampPlacement::buy(const SaleItemStruct& sale, bool isOffer) {
    giveNumber();
    _core->getDataManager()->purchaseBuildingFromShop(sale.sale_id, isOffer, getLineId(), _serverSlot);
    _core->getEventAggregator()->Trigger(CampActed{CampActed::buildingBought});
    owned().addSaleBought(sale.sale_id, isOffer);
    owned().addItem(ItemType::BUILDING, sale.sale_object_id, 1);
    owned().moveFromStorageToCamp(_building, true);
    for (const auto& [gives, kind] :
         {std::pair(_building->regen, ItemType::BUILDING_REGE), {_building->storage, ItemType::BUILDING_STORAGE}})
        if (gives > 0) owned().onQuestAction.dispatch(QuestAction::create("get", 0, kind));
}

void CampPlacement::takeOut(bool isStored, bool isListed) {
    if (isStored) giveNumber();
    // A stored building is named by its def_id, since its instance number was given only a line
    // before; one from the other camp goes by the number it already has.
    _core->getDataManager()->placeBuilding(isStored ? _building->def_id : _building->instanceId, getLineId(),
                                           _serverSlot, !isStored);
    if (_building->regen > 0) owned().addMechanicToken(ItemType::MECHANIC_TOKEN_REG_BUILDING);
    if (_building->storage > 0) owned().addMechanicToken(ItemType::MECHANIC_TOKEN_STORAGE_BUILDING);
    if (isListed) owned().moveFromStorageToCamp(_building, isStored);
    else owned().refreshStaminaStats();
}

void CampPlacement::move() { _core->getDataManager()->moveBuilding(_building->instanceId, getLineId(), _serverSlot); }
