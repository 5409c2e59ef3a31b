#pragma once
#include "game/backend/records/ItemDef.h"
#include <vector>

class GUIElement;

/// A table that sells things: the sales, or the special offers.
class IItemSaleLoader {
public:
    virtual ~IItemSaleLoader() = default;
    virtual std::string getDesc(int id) = 0;
    virtual std::string getMobileAsset(int id) = 0;
    virtual std::vector<ItemDef> getRequirements(int id) = 0; // its price; empty: free
};

/// One thing on sale, as every shop shows it. Its table fills it in.
struct SaleItemStruct {
    int sale_id = 0, order_id = 0;
    std::string sale_type; // of what is sold
    int sale_object_id = 0, sale_object_level = 0;
    std::string sale_req_type; // what else it takes to buy it
    int sale_req_object = 0, sale_req_quest_id = 0;
    int event_id = 0, version_id = 0, shop_id = 0;
    int level = 0; // of the player
    int limit = 0; // how often; below 1: as often as one likes
    bool offer = false; // a special offer
    int amount = 0; // given for each purchase
    std::vector<std::string> event_region_id; // only there
    IItemSaleLoader* loader = nullptr;
    std::vector<ItemDef> saleRequirements; // the price by its table; `SaleRules::getCosts` knows the one of today
    GUIElement* card = nullptr; // that shows it
};
