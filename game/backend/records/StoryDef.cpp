#include "game/backend/records/StoryDef.h"
#include "base/Numbers.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"

static constexpr int DAY = 86400;

StoryDef::StoryDef(StoriesLoaderCSV& loader, int p_id, int p_eventPassId, int p_craftingEventId, int p_cookingEventId,
                   int p_tutorialEventId, int p_towerId, int p_started, int p_finished, bool p_waiting_for_start_quest)
    : waiting_for_start_quest(p_waiting_for_start_quest), show_camp_start_popup(p_waiting_for_start_quest), _id(p_id),
      _eventPassId(p_eventPassId), _craftingEventId(p_craftingEventId), _cookingEventId(p_cookingEventId),
      _tutorialEventId(p_tutorialEventId), _towerId(p_towerId), _premium(loader.getPremium(p_id)),
      _sale_end_seconds(truncToInt(double(loader.getSaleEnd(p_id)) * DAY)), _prepare(loader.getPrepare(p_id)),
      _started(p_started ? p_started : loader.getStart(p_id)) {
    setFinished(p_finished ? p_finished : loader.getEnd(p_id));
}

/// Some stories end never, which is the highest number that there is.
int StoryDef::getSaleEnd() const { return truncToInt(double(_finished) + _sale_end_seconds); }

void StoryDef::setFinished(int value) {
    double now = ServerTime::getTimestamp();
    _finished = value;
    check_deadline = now <= _finished;
    check_sale_end = now <= getSaleEnd();
}
