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
    IntColumn getShopId{this, "shop_id"};
    IntColumn getHide{this, "hide"}; // 1: nobody sells it now
    IntColumn getEventId{this, "event_id"}; // 0: always
    // "1,2"; "0": everywhere
    TextColumn getEventRegionId{this, "event_region_id"};
    IntColumn getLevel{this, "level"};
    IntColumn getOrderId{this, "order_id"};
    TextColumn getType{this, "type"};
    IntColumn getObjectId{this, "object_id"};
    IntColumn getObjectLevel{this, "object_level"}; // that an upgrade reaches
    TextColumn getReqType{this, "req_type"};
    IntColumn getReqObject{this, "req_object"};
    IntColumn getReqQuestId{this, "req_quest"};
    IntColumn getVersionId{this, "version_id"}; // of the content that brought it
    IntColumn getAmount{this, "amount"};
    IntColumn getMaxBuyCount{this, "max_buy_count"};
    bool isForRegion(int id, int region);
    /// The first sale that takes this material, in a region or in any (-1); 0: none.
    int getSaleIdWithMaterialPrice(int materialId, int region);
    SaleItemStruct getSale(int id); // all of that

private:
    Column _index_desc{this, "desc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_requirements{this, "requirements"};
    Ref<SalesRequirementsLoaderCSV> _requirementsLoader;
    std::map<int, std::vector<ItemDef>> _requirements; // built when first asked for
};
