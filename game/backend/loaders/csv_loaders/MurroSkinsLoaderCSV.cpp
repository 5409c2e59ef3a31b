/*
 * Registers the costumes and collects the ids of those flagged as free, in the order of the keys.
 */
#include "game/backend/loaders/csv_loaders/MurroSkinsLoaderCSV.h"
#include "base/Register.h"

static const Register<MurroSkinsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("MurroSkinsLoaderCSV");

std::vector<int> MurroSkinsLoaderCSV::getAllFreeMurroSkins() {
    std::vector<int> free;
    for (int id : getKeys())
        if (isFree(id)) free.push_back(id);
    return free;
}
