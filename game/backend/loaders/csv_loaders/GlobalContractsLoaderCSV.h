#pragma once
#include "game/backend/loaders/InfosLoaderCSV.h"
#include <map>
#include <memory>

/// A milestone of a region: what it takes after the one before, and which beacons it opens on which floors of its mine.
struct GlobalContractLevelDef {
    int level_id = 0, amount = 0;
    std::vector<int> floor_ids, beacon_ids;
};

/// A region that takes part: what its players give, what they get for it, and where it works.
struct GlobalContractRegionDef {
    int region_id = 0, material_id = 0, change_material_id = 0;
    int change_stack = 0, change_rate = 0; // what one gives at a time; what one gets for each of it
    int location_id = 0, npc_id = 0;
    std::string mobile_asset;
    int ticket_material_id = 0;
    std::vector<GlobalContractLevelDef> levels; // in their order
    double getGlobalProgress(int absolutProgress) const; // from 0 to 1; every milestone counts the same
};
using GlobalContractRegions = std::shared_ptr<const std::vector<GlobalContractRegionDef>>;

/// A medal for those who gave so much that they are among the best so many of a hundred.
struct GlobalContractPlayerTierDef {
    std::string name_loc;
    int min_range = 0, max_range = 0;
    std::string asset;
};

class GlobalContractsRegionLevelsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GlobalContractLevelDef getLevel(int id) {
        return {getValueInt(id, _index_level_id), getValueInt(id, _index_amount),
                getValueVectorInt(id, _index_floor_order_id), getValueVectorInt(id, _index_beacon_id)};
    }

private:
    Column _index_level_id{this, "level_id"};
    Column _index_amount{this, "amount"};
    Column _index_floor_order_id{this, "floor_order_id"};
    Column _index_beacon_id{this, "beacon_id"};
};

class GlobalContractsRegionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GlobalContractRegionDef getRegion(int id, GlobalContractsRegionLevelsLoaderCSV& levels);

private:
    Column _index_region_id{this, "region_id"};
    Column _index_material_id{this, "material_id"};
    Column _index_change_material_id{this, "change_material_id"};
    Column _index_change_rate{this, "change_rate"};
    Column _index_change_stack{this, "change_stack"};
    Column _index_location_id{this, "location_id"};
    Column _index_npc_id{this, "npc_id"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_ticket_material_id{this, "ticket_material_id"};
    Column _index_levels{this, "levels"};
};

class GlobalContractsInfosLoaderCSV : public InfosLoaderCSV {};

/// Loaded with the others; nobody reads it yet.
class GlobalContractsChecklistsLoaderCSV : public DefinitionLoaderCSVBaseClass {
    Column _index_order_id{this, "order_id"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_req_quest{this, "req_quest"};
};

class GlobalContractsPlayerTiersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GlobalContractPlayerTierDef getTier(int id) {
        return {getValueString(id, _index_name_loc), getValueInt(id, _index_min_range),
                getValueInt(id, _index_max_range), getValueString(id, _index_asset)};
    }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_min_range{this, "min_range"};
    Column _index_max_range{this, "max_range"};
    Column _index_asset{this, "asset"};
};

/// Builder events: contracts for which the regions of the world compete.
class GlobalContractsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GlobalContractsLoaderCSV();
    IntColumn getEventID{this, "event_id"};
    int getGlobalContractIdForEventID(int eventId); // 0: it is no builder event
    TextColumn getHudIcon{this, "hud_icon"};
    TextColumn getNameLoc{this, "name_loc"};
    GlobalContractRegions getRegions(int id); // shared by all who ask
    InfoScreensDef getInfos(int id); // how it is played
    std::vector<GlobalContractPlayerTierDef> getPlayerTiers(int contractId);

private:
    Column _index_regions{this, "regions"};
    Column _index_infos{this, "infos"};
    Column _index_checklists{this, "checklists"};
    Column _index_player_tiers{this, "player_tiers"};
    Ref<GlobalContractsRegionLevelsLoaderCSV> _levels;
    Ref<GlobalContractsRegionsLoaderCSV> _regionsTable;
    Ref<GlobalContractsInfosLoaderCSV> _infosTable;
    Ref<GlobalContractsChecklistsLoaderCSV> _checklists;
    Ref<GlobalContractsPlayerTiersLoaderCSV> _tiers;
    std::map<int, GlobalContractRegions> _regions;
};
