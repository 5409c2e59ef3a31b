#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include <map>
#include <optional>

class StoryDef;

/// How much of it, one region a row.
class TeamRequestAmountsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getRegion(int id) { return getValueInt(id, _index_region_id); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getDonate(int id) { return getValueInt(id, _index_donate); }       // with one gift

private:
    Column _index_region_id{this, "region_id"};
    Column _index_amount{this, "amount"};
    Column _index_donate{this, "donate"};
};

/// What members may ask their team for: always, during an event, or at certain times.
class TeamRequestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    using Stories = std::vector<StoryDef*>;                // those that are running

    TeamRequestsLoaderCSV();
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getEventId(int id) { return getValueInt(id, _index_event_id); }
    int getStart(int id) { return getValueInt(id, _index_start); }
    int getEnd(int id) { return getValueInt(id, _index_end); }
    int getCooldownSeconds(int id) { return getValueInt(id, _index_cooldown_seconds); }

    Ref<TeamRequestAmountDef> getRequestsForRegion(int regionId, const Stories& activeStories);
    /// Also one that is no longer offered, if it was when the region was last asked for; null: unknown.
    TeamRequestAmountItemDef* getRequestByRegionAndId(int regionId, int id, const Stories& activeStories);

private:
    std::optional<int> getOfferedUntil(int id, const Stories& activeStories);

    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_event_id{this, "event_id"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Column _index_cooldown_seconds{this, "cooldown_seconds"};
    Column _index_items{this, "items"};
    Ref<TeamRequestAmountsLoaderCSV> _amountsLoader;
    std::map<int, Ref<TeamRequestAmountDef>> _requestItems;            // the last answer for each region
};
