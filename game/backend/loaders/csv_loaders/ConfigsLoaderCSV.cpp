/*
 * Reads balance values from one row, but asks a source of custom values first and uses the row
 * only when that source has nothing for the column.
 */
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "base/Register.h"
#include "client/ReflectUtil.h"

static const Register<ConfigsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ConfigsLoaderCSV");

void ConfigsLoaderCSV::setConfigID(int p_configID, IConfigCustomValues* p_dataManager) {
    _config_id = p_configID;
    _custom_config_values = p_dataManager;
}

std::optional<std::string> ConfigsLoaderCSV::getCustomValue(const std::string& p_name) const {
    // An empty name or a source that is not set counts as no replacement.
    return p_name.empty() || !_custom_config_values ? std::nullopt
                                                    : _custom_config_values->getConfigCustomValue("config", p_name);
}

int ConfigsLoaderCSV::checkCustomValueInt(int p_config_id, int p_index) {
    // The column's name is the key. If the source answers "7" for child_charges, the result is 7,
    // whatever the row holds.
    auto custom = getCustomValue(getColumnName(p_index));
    return custom ? ReflectUtil::stringToInt(*custom) : getValueInt(p_config_id, p_index);
}

std::string ConfigsLoaderCSV::checkCustomValueString(int p_config_id, int p_index) {
    auto custom = getCustomValue(getColumnName(p_index));
    // An empty string from the source still counts as a replacement; only a missing value leads to
    // the row.
    return custom ? *custom : getValueString(p_config_id, p_index);
}
