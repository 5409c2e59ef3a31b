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
    double getStart(int id) { return getValueNumber(id, _index_start); }               // the server's seconds
    double getEnd(int id) { return getValueNumber(id, _index_end); }
    const std::vector<int>& getRegions(int id) { return getValueVectorInt(id, _index_regions); } // empty: everywhere
    int getHide(int id) { return getValueInt(id, _index_hide); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getLevel(int id) { return getValueInt(id, _index_level); }
    int getLimit(int id) { return getValueInt(id, _index_limit); } // how often a player can buy it
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getReqQuestId(int id) { return getValueInt(id, _index_req_quest); }
    int getEventId(int id) { return getValueInt(id, _index_event); }
    std::string getDesc(int id) override { return getValueString(id, _index_desc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::vector<ItemDef> getRequirements(int id) override;

private:
    Column _index_req_quest{this, "req_quest"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Column _index_regions{this, "regions"};
    Column _index_limit{this, "limit"};
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_amount{this, "amount"};
    Column _index_requirements{this, "requirements"};
    Column _index_hide{this, "hide"};
    Column _index_event{this, "event"};
    Column _index_level{this, "level"};
    Column _index_order_id{this, "order_id"};
    Column _index_desc{this, "desc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Ref<OffersRequirementsLoaderCSV> _requirementsLoader;
    std::map<int, std::vector<ItemDef>> _requirements; // built when first asked for
};
