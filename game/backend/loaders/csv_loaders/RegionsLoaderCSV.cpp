/*
 * Registers five loaders of the world's tables and holds their searches. Rows are found by walking
 * the keys until the first match, and 0 stands for no row. The two music getters go through getId,
 * since callers know the region's id and not its row.
 */
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "base/Register.h"

static const Register<RegionsLoaderCSV, DefinitionLoaderCSVBaseClass> regions("RegionsLoaderCSV");
static const Register<CitiesLoaderCSV, DefinitionLoaderCSVBaseClass> cities("CitiesLoaderCSV");
static const Register<MapFiltersLoaderCSV, DefinitionLoaderCSVBaseClass> filters("MapFiltersLoaderCSV");
static const Register<AtlasLoaderCSV, DefinitionLoaderCSVBaseClass> atlas("AtlasLoaderCSV");
static const Register<LocationReplacesLoaderCSV, DefinitionLoaderCSVBaseClass> replaces("LocationReplacesLoaderCSV");

int RegionsLoaderCSV::getId(int regionId) {
    for (int row : getKeys())
        if (getRegionId(row) == regionId) return row;
    return 0;
}

std::vector<std::string> RegionsLoaderCSV::getMusic(int regionId) {
    int row = getId(regionId);
    // A region without a row gives an empty list, and the table isn't asked for row 0.
    return row ? getValueVectorString(row, _index_music) : std::vector<std::string>();
}

std::vector<std::string> RegionsLoaderCSV::getCampMusic(int regionId) {
    int row = getId(regionId);
    return row ? getValueVectorString(row, _index_camp_music) : std::vector<std::string>();
}

int AtlasLoaderCSV::getByRegionFilter(int regionId, const std::string& filter) {
    // Pages with these two filters are shared by all regions, so the region asked for is ignored:
    // "father" with region 3 finds the first such page even if its row says region 1.
    bool everywhere = filter == "father" || filter == "refresh";
    for (int page : getKeys())
        if (getFilter(page) == filter && (everywhere || getRegionId(page) == regionId)) return page;
    return 0;
}
