/*
 * Reads the packs and, through a submodule, the items in them. It answers which items of a pack
 * this client gives and which packs hang on a quest.
 */
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "base/Register.h"

static const Register<PacksLoaderCSV, DefinitionLoaderCSVBaseClass> packs("PacksLoaderCSV");
static const Register<GPacksLoaderCSV, DefinitionLoaderCSVBaseClass> looks("GPacksLoaderCSV");

PacksLoaderCSV::PacksLoaderCSV() : _packsItemsLoaderCSV(make<PacksItemsLoaderCSV>()) {
    addSubmodule(_packsItemsLoaderCSV.get(), "packs_items");
}

std::vector<ItemDef> PacksLoaderCSV::getPackItems(int id) {
    std::vector<ItemDef> items;
    PacksItemsLoaderCSV& rows = *_packsItemsLoaderCSV;
    for (int row : getValueVectorInt(id, _index_items)) {
        std::string platform = rows.getPlatform(row);
        // A row with platform "all" still drops out when its portal isn't 0.
        if (rows.getPortal(row) == 0 && (platform == "all" || platform == "mobile")) items.push_back(rows.getItem(row));
    }
    return items;
}

std::vector<int> PacksLoaderCSV::getPacksWithQuestId(int questId) {
    std::vector<int> found;
    // Each call goes over the whole table, and the packs keep the order of the keys.
    for (int id : getKeys())
        if (getObsolete(id) < 1 && getHide(id) < 1 && getQuestId(id) == questId) found.push_back(id);
    return found;
}
