#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"
#include <map>

struct CargoDef;

/// What a production gives.
class ProductionsCargosLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObject_id{this, "object_id"};
    TextColumn getType{this, "type"};
    IntColumn getMin{this, "min"};
    IntColumn getMax{this, "max"};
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
    MaterialAmountsLoaderCSV& prices() { return *_materials; }
    TextColumn getNameLoc{this, "name_loc"};
    IntColumn getHide{this, "hide"}; // not 0: it isn't offered
    IntColumn getRegionId{this, "region_id"};
    IntColumn getEventId{this, "event_id"}; // 0: of no event
    TextColumn getType{this, "type"};
    IntColumn getUnlocked{this, "unlocked"}; // 0: the player has to activate it
    IntColumn getSpeedupTokenId{this, "speedup_token_id"};
    IntColumn getDuration{this, "duration"}; // seconds
    IntColumn getReqLevel{this, "req_level"};
    IntColumn getGemsPrice{this, "gems_price"};
    IntColumn getOrderId{this, "order_id"};

private:
    Column _index_cargo{this, "cargo"};
    Column _index_requirements{this, "requirements"};
    Ref<ProductionsCargosLoaderCSV> _cargos;
    Ref<ProductionsRequirementsLoaderCSV> _materials;
    std::map<int, std::vector<ItemDef>> _requirements;
};
