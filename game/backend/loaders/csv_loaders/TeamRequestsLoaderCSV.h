#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include <map>
#include <optional>

class StoryDef;

/// How much of it, one region a row.
class TeamRequestAmountsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRegion{this, "region_id"};
    IntColumn getAmount{this, "amount"};
    IntColumn getDonate{this, "donate"}; // with one gift
};

/// What members may ask their team for: always, during an event, or at certain times.
class TeamRequestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    using Stories = std::vector<StoryDef*>; // those that are running

    TeamRequestsLoaderCSV();
    TextColumn getName{this, "name"};
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getType{this, "type"};
    IntColumn getObjectId{this, "object_id"};
    IntColumn getEventId{this, "event_id"};
    IntColumn getStart{this, "start"};
    IntColumn getEnd{this, "end"};
    IntColumn getCooldownSeconds{this, "cooldown_seconds"};

    Ref<TeamRequestAmountDef> getRequestsForRegion(int regionId, const Stories& activeStories);
    /// Also one that is no longer offered, if it was when the region was last asked for; null: unknown.
    TeamRequestAmountItemDef* getRequestByRegionAndId(int regionId, int id, const Stories& activeStories);

private:
    std::optional<int> getOfferedUntil(int id, const Stories& activeStories);

    Column _index_items{this, "items"};
    Ref<TeamRequestAmountsLoaderCSV> _amountsLoader;
    std::map<int, Ref<TeamRequestAmountDef>> _requestItems; // the last answer for each region
};
