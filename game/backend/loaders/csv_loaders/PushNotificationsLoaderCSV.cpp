/*
 * Finds the reminder of a given type and fills a struct from its row, with translated texts and
 * the data column taken apart into keys and values.
 */
#include "game/backend/loaders/csv_loaders/PushNotificationsLoaderCSV.h"
#include "base/Register.h"
#include "base/Text.h"
#include "game/backend/localization/LocalizationManager.h"

static const Register<PushNotificationsLoaderCSV, DefinitionLoaderCSVBaseClass>
    registered("PushNotificationsLoaderCSV");

std::optional<PushNotificationStruct> PushNotificationsLoaderCSV::getDataStructWithType(const std::string& type) {
    for (int id : getKeys()) {
        if (getValueString(id, _index_type) != type) continue;
        // The first row of the type decides: if it isn't set to exactly 1, later rows of that type
        // aren't tried.
        if (getValueInt(id, _index_enabled) != 1) return {};
        // Texts are translated at this moment, so a struct that is kept doesn't follow a later
        // change of language.
        return PushNotificationStruct{.def_id = id,
                                      .type = type,
                                      .title = LocalizationManager::trans(getValueString(id, _index_title_loc)),
                                      .text = LocalizationManager::trans(getValueString(id, _index_text_loc)),
                                      .pack_id = getValueString(id, _index_pack_id),
                                      .data = getDataAsMap(id),
                                      .repeat_interval = getValueInt(id, _index_repeat_interval),
                                      .time_from_last_action = getValueInt(id, _index_time_from_last_action),
                                      .time_before_occurrence = getValueInt(id, _index_time_before_occurrence),
                                      .min_time_spread = getValueInt(id, _index_min_time_spread)};
    }
    return {};
}

/// Written as "ref:kitchen;from:pot".
std::map<std::string, std::string> PushNotificationsLoaderCSV::getDataAsMap(int id) {
    std::map<std::string, std::string> data;
    // The example above gives "ref" the value "kitchen" and "from" the value "pot". A piece
    // without a colon is dropped, and if a key comes twice, the last value stays.
    for (const std::string& pair : split(getValueString(id, _index_data), ";"))
        if (std::vector<std::string> parts = split(pair, ":"); parts.size() > 1 && !parts[0].empty())
            data[trim(parts[0])] = trim(parts[1]);
    return data;
}
