#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "base/Register.h"

static const Register<TilesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TilesLoaderCSV");

TilesLoaderCSV::TilesLoaderCSV()
    : _subtypesLoader(make<TilesSubtypesLoaderCSV>()), _overridesLoader(make<TilesOverridesLoaderCSV>()) {
    addSubmodule(_subtypesLoader.get(), "tiles_subtypes");
    addSubmodule(_overridesLoader.get(), "tiles_overrides");
}

int TilesLoaderCSV::getOverridenTileIdForRegion(int id, int regionId) {
    int others = 0;
    for (int override : getOverridesIds(id)) {
        int region = _overridesLoader->getRegionId(override), tile = _overridesLoader->getOverrideTileId(override);
        if (tile > 0 && !exists(tile)) continue; // it was taken out of the table
        if (region == regionId) return tile;
        if (region == 0) others = override;
    }
    int tile = others ? _overridesLoader->getOverrideTileId(others) : 0;
    return tile ? tile : id;
}
