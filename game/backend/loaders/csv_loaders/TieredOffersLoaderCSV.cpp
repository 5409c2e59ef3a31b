#include "game/backend/loaders/csv_loaders/TieredOffersLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<TieredOffersLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TieredOffersLoaderCSV");

TieredOffersLoaderCSV::TieredOffersLoaderCSV()
    : _tiersLoader(make<TieredOffersTiersLoaderCSV>()), _itemsLoader(make<TieredOffersTiersItemsLoaderCSV>()) {
    addSubmodule(_tiersLoader.get(), "tiered_offers_tiers");
    addSubmodule(_itemsLoader.get(), "tiered_offers_tiers_items");
}

TieredOfferTierStruct TieredOffersTiersLoaderCSV::getTier(int offerId, int id, TieredOffersTiersItemsLoaderCSV& items) {
    return {.tierID = offerId,
            .id = id,
            .order_id = getValueInt(id, _index_order_id),
            .gemsPrice = getValueInt(id, _index_gem_price),
            .discount = getValueInt(id, _index_discount),
            .items = items.getItems(getValueVectorInt(id, _index_items)),
            .name_loc = getValueString(id, _index_name_loc)};
}

const std::vector<TieredOfferTierStruct>& TieredOffersLoaderCSV::getTiers(int id) {
    auto [entry, isNew] = _tiers.try_emplace(id);
    if (!isNew) return entry->second;
    for (int tier : getValueVectorInt(id, _index_tiers))
        entry->second.push_back(_tiersLoader->getTier(id, tier, *_itemsLoader));
    std::stable_sort(entry->second.begin(), entry->second.end(),
                     [](const auto& a, const auto& b) { return a.order_id < b.order_id; });
    return entry->second;
}
