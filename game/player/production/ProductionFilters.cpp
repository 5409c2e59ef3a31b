#include "game/player/production/ProductionFilters.h"
#include "base/Lists.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/JsonValues.h"
#include "game/player/production/ProductionState.h"
#include <algorithm>

/// Without a stored choice everything that the player has reached is on. Caravans had another key once.
ProductionFilters::ProductionFilters(const std::string& kind, int lastRegion) {
    bool isCaravan = kind == ProductionType::TYPE_CARAVAN;
    _key = isCaravan                              ? "filter_caravan_new"
           : kind == ProductionType::TYPE_KITCHEN ? "filter_kitchen"
                                                  : "filter_metalurg";
    if (read(_key, _values)) return;
    if (!isCaravan || !read("filter_caravan", _values))
        for (int region = 1; region <= std::max(1, lastRegion); ++region) _values.push_back(region);
    _values.push_back(isCaravan ? CARAVAN_TICKET_FILTER : EVENT_REGION);
}

bool ProductionFilters::read(const std::string& key, std::vector<int>& values) {
    std::string stored = PersistentStorageService::instance().getString(key, "");
    for (int value : readIntList(stored))
        if (value > 0) values.push_back(value);
    return !stored.empty();
}

bool ProductionFilters::has(int value) const { return contains(_values, value); }

void ProductionFilters::add(int value) {
    if (!has(value)) _values.push_back(value);
}

void ProductionFilters::toggle(int value) {
    if (has(value)) _values.erase(std::find(_values.begin(), _values.end(), value));
    else _values.push_back(value);
    std::string text;
    for (int each : _values) text += (text.empty() ? "" : ",") + std::to_string(each);
    PersistentStorageService::instance().setString(_key, text.empty() ? "0" : text); // none is a choice too
}
