#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"
#include "game/backend/records/SaleItemStruct.h"
#include <map>

/// One material of a sale's price, and how much of it.
class SalesRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};

/// All that the shops sell, and what the material seller buys: one sale a row.
class SalesLoaderCSV : public DefinitionLoaderCSVBaseClass, public IItemSaleLoader {
public:
    SalesLoaderCSV();
    std::string getDesc(int id) override { return getValueString(id, _index_desc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::vector<ItemDef> getRequirements(int id) override;
    // 0: the shop, 1: the material seller, 2: the crafting event's, 3: the tower's
    int getShopId(int id) { return getValueInt(id, _index_shop_id); }
    int getHide(int id) { return getValueInt(id, _index_hide); }               // 1: nobody sells it now
    int getEventId(int id) { return getValueInt(id, _index_event_id); }        // 0: always
    // "1,2"; "0": everywhere
    std::string getEventRegionId(int id) { return getValueString(id, _index_event_region_id); }
    int getLevel(int id) { return getValueInt(id, _index_level); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getObjectLevel(int id) { return getValueInt(id, _index_object_level); }   // that an upgrade reaches
    std::string getReqType(int id) { return getValueString(id, _index_req_type); }
    int getReqObject(int id) { return getValueInt(id, _index_req_object); }
    int getReqQuestId(int id) { return getValueInt(id, _index_req_quest); }
    int getVersionId(int id) { return getValueInt(id, _index_version_id); }    // of the content that brought it
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getMaxBuyCount(int id) { return getValueInt(id, _index_max_buy_count); }
    bool isForRegion(int id, int region);
    /// The first sale that takes this material, in a region or in any (-1); 0: none.
    int getSaleIdWithMaterialPrice(int materialId, int region);
    SaleItemStruct getSale(int id);                        // all of that

private:
    Column _index_desc{this, "desc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_shop_id{this, "shop_id"};
    Column _index_hide{this, "hide"};
    Column _index_event_id{this, "event_id"};
    Column _index_level{this, "level"};
    Column _index_order_id{this, "order_id"};
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_object_level{this, "object_level"};
    Column _index_req_type{this, "req_type"};
    Column _index_req_object{this, "req_object"};
    Column _index_version_id{this, "version_id"};
    Column _index_amount{this, "amount"};
    Column _index_req_quest{this, "req_quest"};
    Column _index_requirements{this, "requirements"};
    Column _index_event_region_id{this, "event_region_id"};
    Column _index_max_buy_count{this, "max_buy_count"};
    Ref<SalesRequirementsLoaderCSV> _requirementsLoader;
    std::map<int, std::vector<ItemDef>> _requirements;     // built when first asked for
};
