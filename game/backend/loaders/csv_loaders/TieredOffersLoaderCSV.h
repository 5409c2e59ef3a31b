#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include <map>

/// One tier of an offer.
struct TieredOfferTierStruct {
    int tierID = 0; // the offer that it belongs to
    int id = 0;
    int order_id = 0; // tiers are bought one after the other
    int gemsPrice = 0, discount = 0;
    std::vector<ItemDef> items;
    std::string name_loc;
};

class TieredOffersTiersItemsLoaderCSV : public ItemsLoaderCSV {};

class TieredOffersTiersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TieredOfferTierStruct getTier(int offerId, int id, TieredOffersTiersItemsLoaderCSV& items);

private:
    Column _index_order_id{this, "order_id"};
    Column _index_gem_price{this, "gem_price"};
    Column _index_discount{this, "discount"};
    Column _index_items{this, "items"};
    Column _index_name_loc{this, "name_loc"};
};

/// Offers in tiers: bundles for gems, each better than the one before, for some days.
class TieredOffersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TieredOffersLoaderCSV();
    NumberColumn getStart{this, "start"}; // the server's seconds
    NumberColumn getEnd{this, "end"};
    IntColumn getRegionId{this, "region_id"}; // the player's must be as far at least
    IntColumn getReqLevel{this, "req_level"};
    const std::vector<TieredOfferTierStruct>& getTiers(int id); // in the order in which they are bought

private:
    Column _index_tiers{this, "tiers"};
    Ref<TieredOffersTiersLoaderCSV> _tiersLoader;
    Ref<TieredOffersTiersItemsLoaderCSV> _itemsLoader;
    std::map<int, std::vector<TieredOfferTierStruct>> _tiers; // built when first asked for
};
