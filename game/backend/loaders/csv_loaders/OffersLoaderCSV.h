#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"
#include "game/backend/records/SaleItemStruct.h"
#include <map>

/// One material of an offer's price, and how much of it.
class OffersRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};

/// Special offers of the shop: cheaper, but only for a while.
class OffersLoaderCSV : public DefinitionLoaderCSVBaseClass, public IItemSaleLoader {
public:
    OffersLoaderCSV();
    NumberColumn getStart{this, "start"}; // the server's seconds
    NumberColumn getEnd{this, "end"};
    IntsColumn getRegions{this, "regions"}; // empty: everywhere
    IntColumn getHide{this, "hide"};
    TextColumn getType{this, "type"};
    IntColumn getOrderId{this, "order_id"};
    IntColumn getObjectId{this, "object_id"};
    IntColumn getLevel{this, "level"};
    IntColumn getLimit{this, "limit"}; // how often a player can buy it
    IntColumn getAmount{this, "amount"};
    IntColumn getReqQuestId{this, "req_quest"};
    IntColumn getEventId{this, "event"};
    std::string getDesc(int id) override { return getValueString(id, _index_desc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::vector<ItemDef> getRequirements(int id) override;

private:
    Column _index_requirements{this, "requirements"};
    Column _index_desc{this, "desc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Ref<OffersRequirementsLoaderCSV> _requirementsLoader;
    std::map<int, std::vector<ItemDef>> _requirements; // built when first asked for
};
