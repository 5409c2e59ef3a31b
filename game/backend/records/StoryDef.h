#pragma once
#include "base/Object.h"
#include <vector>

class StoriesLoaderCSV;

/// A story that the player has: running, announced, or in the days in which only its shop is open. Times are the
/// server's seconds.
class StoryDef : public Object {
public:
    /// Times of 0 stand for the table's.
    StoryDef(StoriesLoaderCSV& loader, int p_id, int p_eventPassId, int p_craftingEventId, int p_cookingEventId,
             int p_tutorialEventId, int p_towerId, int p_started, int p_finished, bool p_waiting_for_start_quest);

    int getId() const { return _id; }
    int getPrepare() const { return _prepare; } // when it is announced; 0: it isn't
    int getStarted() const { return _started; }
    int getFinished() const { return _finished; }
    void setFinished(int value); // its end and its shop's will be told again
    int getSaleEnd() const; // its shop closes
    bool isRunning(int p_timestamp) const { return _started <= p_timestamp && p_timestamp < _finished; }
    bool isSeasonal() const { return _premium == 0; }
    bool isPremium() const { return _premium >= 1; } // bought for gems

    // What else belongs to it; 0: nothing of that kind
    int getEventPassId() const { return _eventPassId; }
    int getCraftingEventId() const { return _craftingEventId; }
    int getCookingEventId() const { return _cookingEventId; }
    int getTutorialEventId() const { return _tutorialEventId; }
    int getTowerId() const { return _towerId; }

    // its rewards and sales are those of this region
    int getSegmentedRegionId() const { return _segmented_region_id; }
    void setSegmentedRegionId(int p_value) { _segmented_region_id = p_value; }

    bool waiting_for_start_quest, show_camp_start_popup;
    // StoriesManager has yet to tell of it
    bool check_start = false, check_deadline = false, check_sale_end = false;

private:
    int _id, _eventPassId, _craftingEventId, _cookingEventId, _tutorialEventId, _towerId;
    int _premium, _sale_end_seconds, _prepare, _started, _finished = 0;
    int _segmented_region_id = 0;
};

/// How much of a story is done.
struct StoryProgress {
    int quests_total = 0, quests_finished = 0;
    int achievements_total = 0, achievements_finished = 0;
    int collections_total = 0, collections_finished = 0; // pieces
    std::vector<int> materials; // that it brings
    int locations_total = 0, locations_refresh = 0; // mines that are dug once; those that fill up again
    int duration = 0; // seconds
};
