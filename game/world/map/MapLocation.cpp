#include "game/world/map/MapLocation.h"
#include "base/Numbers.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include <cmath>

MapLocation::MapLocation(int id, LocationsLoaderCSV* loader, const Dynamic& record)
    : def_id(id), mobile_asset(loader->getMobileAsset(id)), mobile_filter(loader->getMobileFilter(id)),
      filter(loader->getFilter(id)), reset_cd(loader->getResetCd(id)), order_id(loader->getOrderId(id)),
      group_id(loader->getGroupId(id)), _locationsLoader(loader), _name_loc(loader->getNameLoc(id)),
      _locked_loc(loader->getLockedLoc(id)), _test(loader->getTest(id)), _region_id(loader->getRegionId(id)),
      _reset_gems(loader->getResetGems(id)), _event_id(loader->getEventId(id)),
      _eventPassXP(loader->getEventPassXP(id)), _req_level(loader->getReqLevel(id)),
      _req_quest_f(loader->getReqQuestF(id)), _req_quest_a(loader->getReqQuestA(id)),
      _req_quest_step(loader->getReqQuestStep(id)), _vis_quest(loader->getVisQuest(id)),
      _vis_quest_step(loader->getVisQuestStep(id)), _req_start_time(loader->getReqStartTime(id)) {
    refreshLocalizations();
    if (isRefreshable()) _progressData = make<RefreshableLocationProgressData>(id, record, loader);
    else _progressData = make<LocationProgressData>(id, record, loader);
    if (record.isObject()) refreshTime = readNumber(record["cmpl"]) + reset_cd;
}

void MapLocation::refreshLocalizations() {
    if (!_name_loc.empty()) _name = LocalizationManager::trans(_name_loc);
    _lockedText = _locked_loc.empty() ? "" : LocalizationManager::trans(_locked_loc);
}

std::string MapLocation::getName() const {
    if (!Session::isTester()) return _name;
    return _name + " id " + formatNumber(def_id) + (_test ? " (TEST)" : "");
}

std::string MapLocation::getLockedText() const {
    return _lockedText.empty() ? LocalizationManager::trans("GUI3456") : _lockedText;
}

int MapLocation::getRewardExp(int segmentedRegionId) const {
    if (!_locationsLoader) return 0;
    return segmentedRegionId ? _locationsLoader->getSegmentedRewardExp(def_id, segmentedRegionId)
                             : _locationsLoader->getRewardExp(def_id);
}

double MapLocation::remainingRefreshTime() const { return refreshTime - ServerTime::getTimestamp(); }

void MapLocation::resetProgress() {
    refreshTime = 0;
    _progressData->reset();
    forceGenerateNextTime = true;
}
