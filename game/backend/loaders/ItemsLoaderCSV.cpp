#include "game/backend/loaders/ItemsLoaderCSV.h"

std::vector<ItemDef> ItemsLoaderCSV::getItems(const std::vector<int>& ids) const {
    std::vector<ItemDef> items;
    for (int id : ids) items.push_back(getItem(id));
    return items;
}

std::vector<ItemDef> ItemsLoaderCSV::getItems(const std::vector<int>& ids, int region) const {
    std::vector<ItemDef> items = getItems(ids);
    std::erase_if(items, [region](const ItemDef& item) { return item.region_id && item.region_id != region; });
    return items;
}
