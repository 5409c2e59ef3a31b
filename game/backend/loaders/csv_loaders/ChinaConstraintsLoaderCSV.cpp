/*
 * Looks a constraint up by scanning the rows in order and comparing the key exactly, upper and
 * lower case included.
 */
#include "game/backend/loaders/csv_loaders/ChinaConstraintsLoaderCSV.h"
#include "base/Register.h"

static const Register<ChinaConstraintsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ChinaConstraintsLoaderCSV");

std::string ChinaConstraintsLoaderCSV::getValueForKey(const std::string& key) {
    for (int id : getKeys())
        if (getKey(id) == key) return getValue(id);
    return "";
}
