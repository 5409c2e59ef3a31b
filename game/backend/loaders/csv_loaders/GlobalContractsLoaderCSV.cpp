/*
 * Builds the regions, info screens and medals of builder events and works out how far a region has
 * come. A contract row lists ids that the submodules turn into records. Regions are made once for
 * each contract and then shared through a cache, while infos and tiers are read anew at each call.
 * The progress calculation relies on the level order that getRegion sets up.
 */
#include "game/backend/loaders/csv_loaders/GlobalContractsLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<GlobalContractsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("GlobalContractsLoaderCSV");

double GlobalContractRegionDef::getGlobalProgress(int absolutProgress) const {
    int before = 0;
    // Level amounts are increments, so before holds the sum of the levels already passed. With
    // amounts 100 and 300, a progress of 250 passes the first level and stands at 150 of 300 in
    // the second: (1 + 0.5) / 2 = 0.75. For progress from 0 up, a level with amount 0 never meets
    // the test, so it is skipped without dividing by it.
    for (size_t i = 0; i < levels.size(); ++i) {
        int amount = levels[i].amount;
        if (absolutProgress < before + amount)
            return (double(i) + double(absolutProgress - before) / amount) / double(levels.size());
        before += amount;
    }
    // Reached when all levels are passed, which gives 1, or when there are none, which gives 0.
    return levels.empty() ? 0 : 1;
}

GlobalContractRegionDef GlobalContractsRegionsLoaderCSV::getRegion(int id,
                                                                   GlobalContractsRegionLevelsLoaderCSV& levels) {
    GlobalContractRegionDef region;
    region.region_id = getValueInt(id, _index_region_id);
    region.material_id = getValueInt(id, _index_material_id);
    region.change_material_id = getValueInt(id, _index_change_material_id);
    region.change_stack = getValueInt(id, _index_change_stack);
    region.change_rate = getValueInt(id, _index_change_rate);
    region.location_id = getValueInt(id, _index_location_id);
    region.npc_id = getValueInt(id, _index_npc_id);
    region.mobile_asset = getValueString(id, _index_mobile_asset);
    region.ticket_material_id = getValueInt(id, _index_ticket_material_id);
    for (int level : getValueVectorInt(id, _index_levels)) region.levels.push_back(levels.getLevel(level));
    // getGlobalProgress adds up the amounts in list order, so levels out of order would give a
    // wrong share.
    std::stable_sort(region.levels.begin(), region.levels.end(),
                     [](const auto& a, const auto& b) { return a.level_id < b.level_id; });
    return region;
}

GlobalContractsLoaderCSV::GlobalContractsLoaderCSV()
    : _levels(make<GlobalContractsRegionLevelsLoaderCSV>()), _regionsTable(make<GlobalContractsRegionsLoaderCSV>()),
      _infosTable(make<GlobalContractsInfosLoaderCSV>()), _checklists(make<GlobalContractsChecklistsLoaderCSV>()),
      _tiers(make<GlobalContractsPlayerTiersLoaderCSV>()) {
    addSubmodule(_levels.get(), "global_contracts_regions_levels");
    addSubmodule(_regionsTable.get(), "global_contracts_regions");
    addSubmodule(_infosTable.get(), "global_contracts_infos");
    addSubmodule(_checklists.get(), "global_contracts_checklists");
    addSubmodule(_tiers.get(), "global_contracts_player_tiers");
}

int GlobalContractsLoaderCSV::getGlobalContractIdForEventID(int eventId) {
    for (int id : getKeys())
        if (getEventID(id) == eventId) return id;
    return 0;
}

GlobalContractRegions GlobalContractsLoaderCSV::getRegions(int id) {
    // Creates an empty pointer on the first request. The reference stays valid, since a std::map
    // doesn't move its entries.
    GlobalContractRegions& known = _regions[id];
    if (known) return known;
    auto made = std::make_shared<std::vector<GlobalContractRegionDef>>();
    for (int region : getValueVectorInt(id, _index_regions))
        made->push_back(_regionsTable->getRegion(region, *_levels));
    // Stored only when the list is complete. A contract without regions is stored too, as a
    // pointer to an empty list, so it isn't built again.
    return known = made;
}

InfoScreensDef GlobalContractsLoaderCSV::getInfos(int id) {
    return _infosTable->getInfos(getValueVectorInt(id, _index_infos));
}

std::vector<GlobalContractPlayerTierDef> GlobalContractsLoaderCSV::getPlayerTiers(int contractId) {
    std::vector<GlobalContractPlayerTierDef> tiers;
    // Tiers keep the order of the contract row; nothing sorts them by range.
    for (int tier : getValueVectorInt(contractId, _index_player_tiers)) tiers.push_back(_tiers->getTier(tier));
    return tiers;
}
