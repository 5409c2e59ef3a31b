/*
 * Looks up what help pays in a region; getByRegion serves both xp and coins.
 */
#include "game/backend/loaders/csv_loaders/TeamRequestHelpsLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/MurroError.h"

static const Register<TeamRequestHelpsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TeamRequestHelpsLoaderCSV");

int TeamRequestHelpsLoaderCSV::getByRegion(int regionId, int column, const char* what) {
    for (int id : getKeys())
        if (getValueInt(id, _index_region_id) == regionId) return getValueInt(id, column);
    // The text in what serves just this warning. The result is -1 because 0 could be a real
    // amount.
    MurroError::warning("TeamRequestHelpsLoaderCSV",
                        "regionId " + formatNumber(regionId) + " has no " + what + " definition");
    return -1;
}
