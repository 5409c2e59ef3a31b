#include "game/screens/RatingTime.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/screens/PopupManager.h"
#include <cmath>

static constexpr int SECONDS_A_DAY = 86400, DAYS_BETWEEN_RATINGS = 7, MOST_RATINGS = 2;

RatingTime::RatingTime(Core& core) : _core(core) {}

void RatingTime::checkRateTime() {
    ConfigMobilesLoaderCSV* config = _core.getLoadersManager()->getConfigMobileLoader();
    const Dynamic& profile = _core.getDataManager()->getMainXml();
    int rated = readInt(profile["rated"]);
    double days = std::floor((ServerTime::getTimestamp() - readInt(profile["rated_date"])) / SECONDS_A_DAY);
    _isRateTime = config && days >= DAYS_BETWEEN_RATINGS && (rated < MOST_RATINGS || Session::isTester()) &&
                  config->getInappRating() == 1 &&
                  _core.getDataManager()->isQuestFinished(config->getInappRatingQuest());
    MurroError::info("RateTime Delta:" + formatNumber(days) + " isRateTime:" + (_isRateTime ? "true" : "false"));
}

void RatingTime::ask() {
    if (_isRateTime && _core.getPopupManager())
        _core.getPopupManager()->showDialog("SurveyPopup", Dynamic::object(), {.multiInstance = false});
}

void RatingTime::setRated() {
    setRatingDate();
    _core.getDataManager()->saveRating();
}

void RatingTime::setRatingDate() {
    _isRateTime = false;
    _core.getDataManager()->saveRatingDate();
}
