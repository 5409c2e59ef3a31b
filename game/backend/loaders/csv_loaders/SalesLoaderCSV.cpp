/*
 * Reads sales and resolves their prices through a submodule of requirements. getRequirements keeps
 * each price it has built, and both the search by material and getSale rely on it. getSale gathers
 * a row into one record, so that its user needn't ask column by column.
 */
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "base/Lists.h"
#include "base/Register.h"
#include "base/Text.h"

static const Register<SalesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("SalesLoaderCSV");
static const Register<SalesRequirementsLoaderCSV, DefinitionLoaderCSVBaseClass>
    requirements("SalesRequirementsLoaderCSV");

SalesLoaderCSV::SalesLoaderCSV() : _requirementsLoader(make<SalesRequirementsLoaderCSV>()) {
    addSubmodule(_requirementsLoader.get(), "sales_requirements");
}

std::vector<ItemDef> SalesLoaderCSV::getRequirements(int id) {
    // try_emplace reports a new entry just on the first call for an id. A sale without
    // requirements is kept as an empty list too, so it isn't read again.
    auto [entry, isNew] = _requirements.try_emplace(id);
    if (isNew)
        for (int requirement : getValueVectorInt(id, _index_requirements))
            entry->second.push_back(_requirementsLoader->getItem(requirement));
    return entry->second;
}

bool SalesLoaderCSV::isForRegion(int id, int region) {
    // Whole pieces are compared, so "1,12" is for 1 and 12 but not for 2. "0" gets no special
    // treatment here; who wants it to mean everywhere must ask for 0 as well.
    std::vector<std::string> regions = split(getEventRegionId(id), ",");
    return contains(regions, std::to_string(region));
}

int SalesLoaderCSV::getSaleIdWithMaterialPrice(int materialId, int region) {
    for (int id : getKeys()) {
        // Either any region will do, or the sale is for all of them; otherwise the region itself
        // must be listed.
        bool isForAll = region == -1 || isForRegion(id, 0);
        if (!isForAll && !isForRegion(id, region)) continue;
        for (const ItemDef& cost : getRequirements(id))
            if (cost.object_id == materialId) return id;
    }
    return 0;
}

SaleItemStruct SalesLoaderCSV::getSale(int id) {
    // Designated initializers must keep the order in which SaleItemStruct declares its fields.
    return {.sale_id = id,
            .order_id = getOrderId(id),
            .sale_type = getType(id),
            .sale_object_id = getObjectId(id),
            .sale_object_level = getObjectLevel(id),
            .sale_req_type = getReqType(id),
            .sale_req_object = getReqObject(id),
            .sale_req_quest_id = getReqQuestId(id),
            .event_id = getEventId(id),
            .version_id = getVersionId(id),
            .shop_id = getShopId(id),
            .level = getLevel(id),
            .limit = getMaxBuyCount(id),
            .amount = getAmount(id),
            .event_region_id = split(getEventRegionId(id), ","),
            .loader = this,
            .saleRequirements = getRequirements(id)};
}
