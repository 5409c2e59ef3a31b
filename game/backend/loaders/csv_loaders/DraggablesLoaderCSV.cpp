/*
 * Registers the loader of movable things, attaches its overrides table and finds the replacement
 * for a region.
 */
#include "game/backend/loaders/csv_loaders/DraggablesLoaderCSV.h"
#include "base/Register.h"

static const Register<DraggablesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("DraggablesLoaderCSV");

DraggablesLoaderCSV::DraggablesLoaderCSV() : _overridesLoader(make<DraggablesOverridesLoaderCSV>()) {
    addSubmodule(_overridesLoader.get(), "draggables_overrides");
}

int DraggablesLoaderCSV::getSegmentedId(int id, int regionId) {
    // Region 0 or an id below 1 skips the lookup; otherwise the first override for the region
    // wins.
    if (regionId && id > 0)
        for (int override : getOverridesIds(id))
            if (_overridesLoader->getRegionId(override) == regionId)
                return _overridesLoader->getOverrideDragId(override);
    return 0;
}
