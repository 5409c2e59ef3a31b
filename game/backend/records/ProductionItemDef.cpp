/*
 * Describes one production from its table row: what it needs, how long it takes and what cargo it
 * brings. Cargo amounts are either fixed or drawn from a range; setAmount settles them for a slot,
 * and getAmount shows the range while no slot is known. Lists for display start from
 * getCargoVisible, which leaves out hidden tokens.
 */
#include "game/backend/records/ProductionItemDef.h"
#include "client/utils/CustomRandom.h"
#include "game/backend/Figures.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include <algorithm>
#include <cmath>

void CargoDef::setAmount(int index, int slotId, int unloadedCount) {
    // The draw includes both ends: with min 3 and max 7, a floored value of 12 leaves 12 mod 5 = 2
    // and gives 5. Changing a factor would make the amounts differ from the server's.
    constexpr double INDEX = 7919, SLOT = 104729, UNLOADED = 1299709; // the server mixes with the same
    if (!isRandom()) amount = min;
    else if (!slotId) amount = -1;
    else
        amount =
            min +
            int(std::fmod(std::floor(std::abs(CustomRandom::RND(index * INDEX + slotId * SLOT +
                                                                unloadedCount * UNLOADED + Session::getUniqueRnd()))),
                          max - min + 1));
}

std::string CargoDef::getAmount() const {
    return amount == -1 ? std::to_string(min) + " - " + std::to_string(max) : formatThousands(amount);
}

ProductionItemDef::ProductionItemDef(LoadersManager* loaders, int id) : _loaders(loaders), _def_id(id) {
    ProductionsLoaderCSV& table = *loaders->getProductionLoader();
    cargo = table.getCargos(id);
    // Points into the loader's own table, which therefore has to outlive this record.
    _requirements = &table.getRequirements(id);
    _region_id = table.getRegionId(id);
    _inactive = table.getUnlocked(id) == 0;
    _name_loc = table.getNameLoc(id);
    _standard_travel_time = table.getDuration(id);
    _req_level = table.getReqLevel(id);
    _orderId = table.getOrderId(id);
}

std::string ProductionItemDef::getItemName() const { return LocalizationManager::trans(_name_loc); }
std::string ProductionItemDef::getStandardTravel() const {
    return LocalizationManager::formatTime(_standard_travel_time);
}
bool ProductionItemDef::isRandom() const {
    // Looks at the whole cargo, hidden tokens included.
    return std::any_of(cargo.begin(), cargo.end(), [](const CargoDef& entry) { return entry.isRandom(); });
}

std::vector<CargoDef> ProductionItemDef::getCargoVisible() const {
    std::vector<CargoDef> visible;
    // Visibility is looked up for tokens alone, as another kind's object_id could belong to an
    // unrelated token.
    for (const CargoDef& entry : cargo)
        if (entry.type != ItemType::TOKEN || _loaders->getTokensLoader()->getVisibility(entry.object_id) == 1)
            visible.push_back(entry);
    return visible;
}

std::vector<CargoDef> ProductionItemDef::getOpenCargo() const {
    std::vector<CargoDef> open = getCargoVisible();
    // Works on copies, so the record's own cargo keeps its amounts. Slot 0 leaves random entries
    // open.
    for (CargoDef& entry : open) entry.setAmount(0, 0, 0);
    return open;
}

bool ProductionItemDef::hasItemInRequirements(const std::string& itemType, int itemId) const {
    return std::any_of(_requirements->begin(), _requirements->end(), [&](const ItemDef& item) {
        // An entry with an amount of 0 or less doesn't count as a requirement.
        return item.amount > 0 && item.type == itemType && item.object_id == itemId;
    });
}

bool ProductionItemDef::hasTokenInCargo() const {
    // A token that is hidden from the player gives false here.
    return std::ranges::any_of(getCargoVisible(), [](const CargoDef& entry) { return entry.type == ItemType::TOKEN; });
}
