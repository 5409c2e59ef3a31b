#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"
#include <map>

struct CargoDef;

/// What a production gives.
class ProductionsCargosLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObject_id(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getMin(int id) { return getValueInt(id, _index_min); }
    int getMax(int id) { return getValueInt(id, _index_max); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_min{this, "min"};
    Column _index_max{this, "max"};
};

/// What a production takes, and what a place of production costs.
class ProductionsRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};
class ProductionSlotsRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};

/// All destinations of caravans, recipes, alloys and things to craft.
class ProductionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ProductionsLoaderCSV();
    std::vector<CargoDef> getCargos(int id);
    // one list for each id; empty: it takes nothing
    const std::vector<ItemDef>& getRequirements(int id);
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    int getHide(int id) { return getValueInt(id, _index_hide); }           // not 0: it isn't offered
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    int getEventId(int id) { return getValueInt(id, _index_event_id); }    // 0: of no event
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getUnlocked(int id) { return getValueInt(id, _index_unlocked); }   // 0: the player has to activate it
    int getSpeedupTokenId(int id) { return getValueInt(id, _index_speedup_token_id); }
    int getDuration(int id) { return getValueInt(id, _index_duration); }   // seconds
    int getReqLevel(int id) { return getValueInt(id, _index_req_level); }
    int getGemsPrice(int id) { return getValueInt(id, _index_gems_price); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }

private:
    Column _index_cargo{this, "cargo"};
    Column _index_requirements{this, "requirements"};
    Column _index_unlocked{this, "unlocked"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_duration{this, "duration"};
    Column _index_req_level{this, "req_level"};
    Column _index_hide{this, "hide"};
    Column _index_type{this, "type"};
    Column _index_gems_price{this, "gems_price"};
    Column _index_speedup_token_id{this, "speedup_token_id"};
    Column _index_event_id{this, "event_id"};
    Column _index_region_id{this, "region_id"};
    Column _index_order_id{this, "order_id"};
    Ref<ProductionsCargosLoaderCSV> _cargos;
    Ref<ProductionsRequirementsLoaderCSV> _materials;
    std::map<int, std::vector<ItemDef>> _requirements;
};
