#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "base/Register.h"

static const Register<StoriesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("StoriesLoaderCSV");
static const Register<StoriesRewardsLoaderCSV, DefinitionLoaderCSVBaseClass> rewards("StoriesRewardsLoaderCSV");

StoriesLoaderCSV::StoriesLoaderCSV() : _rewardsLoader(make<StoriesRewardsLoaderCSV>()) {
    addSubmodule(_rewardsLoader.get(), "events_reward");
}

std::vector<ItemDef> StoriesLoaderCSV::getRewards(int id) {
    std::vector<ItemDef> found;
    for (int reward : getValueVectorInt(id, _index_reward))
        found.push_back({_rewardsLoader->getObjectId(reward), _rewardsLoader->getType(reward),
                         _rewardsLoader->getAmount(reward), _rewardsLoader->getRegionId(reward)});
    return found;
}

std::vector<ItemDef> StoriesLoaderCSV::getRewardsForSegmentedRegion(int id, int p_segmented_region_id) {
    std::vector<ItemDef> found = getRewards(id);
    std::erase_if(found, [=](const ItemDef& reward) {
        return reward.region_id != 0 && reward.region_id != p_segmented_region_id;
    });
    return found;
}

int StoriesLoaderCSV::getEventIdByTutorialEventId(int p_tutorialEventId) {
    return find(_index_tutorial_event_id, p_tutorialEventId);
}
int StoriesLoaderCSV::getEventIdByEventpassId(int p_eventpassId) { return find(_index_eventpass_id, p_eventpassId); }

int StoriesLoaderCSV::find(int column, int value) {
    for (int id : getKeys())
        if (getValueInt(id, column) == value) return id;
    return -1;
}
