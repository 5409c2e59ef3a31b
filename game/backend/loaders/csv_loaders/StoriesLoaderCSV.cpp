/*
 * Registers the stories and their rewards, and answers from both tables. A story's row holds
 * reward ids, which the submodule turns into items, with or without a region. The two reverse
 * searches share find.
 */
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "base/Register.h"

static const Register<StoriesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("StoriesLoaderCSV");
static const Register<StoriesRewardsLoaderCSV, DefinitionLoaderCSVBaseClass> rewards("StoriesRewardsLoaderCSV");

StoriesLoaderCSV::StoriesLoaderCSV() : _rewardsLoader(make<StoriesRewardsLoaderCSV>()) {
    addSubmodule(_rewardsLoader.get(), "events_reward");
}

std::vector<ItemDef> StoriesLoaderCSV::getRewards(int id) {
    return _rewardsLoader->getItems(getValueVectorInt(id, _index_reward));
}
std::vector<ItemDef> StoriesLoaderCSV::getRewardsForSegmentedRegion(int id, int p_segmented_region_id) {
    return _rewardsLoader->getItems(getValueVectorInt(id, _index_reward), p_segmented_region_id);
}

int StoriesLoaderCSV::getEventIdByTutorialEventId(int p_tutorialEventId) {
    return find(_index_tutorial_event_id, p_tutorialEventId);
}
int StoriesLoaderCSV::getEventIdByEventpassId(int p_eventpassId) { return find(_index_eventpass_id, p_eventpassId); }

// Gives the first story whose column holds the value. Ask with a real id: 0 means nothing of that
// kind in these columns, and would match a story that has none.
int StoriesLoaderCSV::find(int column, int value) {
    for (int id : getKeys())
        if (getValueInt(id, column) == value) return id;
    return -1;
}
