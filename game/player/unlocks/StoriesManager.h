#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/records/StoryDef.h"
#include <map>
#include <vector>

class Core;
class DataManager;
class StoriesLoaderCSV;

/// The stories on the map's shelves, by id.
struct StoriesListData {
    std::vector<int> _active, _premium_inactive_bought, _premium_inactive_not_bought;
};

/// Which stories this player has, and what time it is in each. A story is an event of some weeks with its own mines and
/// quests; a pass, crafting, cooking or a tower may belong to it. Most come with their date, some are bought for gems.
///
///     StoriesManager* stories = core->getStoriesManager();
///     stories->onStoryStart.add(bind(this, &Feature::storyStarted));     // with the story's id
///     if (stories->isStoryActive(id)) ...                                // true for id 0: what belongs to no story
///     for (StoryDef* story : stories->getActiveEvents()) ...
class StoriesManager : public AbstractGameObject {
public:
    static constexpr int STORIES_REQUIRED_QUEST_ID = 34; // it ends the introduction

    StoriesManager(Core* core, StoriesLoaderCSV* loader, DataManager* dataManager);
    void update(); // twice a second

    // What it tells, with the story's id
    GCallback1<int> onStoryStart;
    GCallback1<int> onDeadlineStory; // its time is over; its shop may stay open
    GCallback1<int> onStorySaleEnd; // its shop has closed; the player has it no more
    GCallback1<int> onStoryBeginsAnew; // its mines and quests forget the last time
    GCallback1<int> onStoryFinished; // the player has done its last quest

    // Questions
    bool isStoryActive(int storyId, bool fromShop = false) const; // `fromShop`: also while only its shop is open
    bool isStoryActiveByDef(const StoryDef* story, bool fromShop = false) const;
    StoryDef* getStoryDef(int storyId) const; // null: the player doesn't have it
    std::vector<StoryDef*> getStoryInstances() const;
    /// Those with mines. Builder events are those with a contract between regions.
    struct Events {
        bool withShopTime = false, withTowerEvent = true, withBuilderEvent = true;
    };
    std::vector<StoryDef*> getActiveEvents(const Events& which) const;
    std::vector<StoryDef*> getActiveEvents() const { return getActiveEvents({}); }
    std::vector<StoryDef*> getSeasonalStoryForStartPopup() const;
    StoryDef* getFreePremiumStory(); // offered for nothing; null: none
    int getStoryRemainingTime(int storyId) const; // seconds; 0 for one that he doesn't have
    int getStorySaleRemainingTime(int storyId) const;
    int getStoryFinished(int storyId) const;
    int getMinesFinished(int storyId) const; // some close their mines before the end
    int getSegmentedRegionId(int storyId) const;
    int getStoryIdByEventpassId(int eventPassId) const; // 0: none that is active
    StoryProgress getStoryProgress(int storyId) const;
    bool requirementsForStoriesDone() const; // the introduction is over
    bool canShowPremiumStory() const; // and he has come far enough for those that cost gems
    bool isCraftingEvent(int storyId) const;
    bool isCookingEvent(int storyId) const;
    bool isTowerEvent(int storyId) const;

    // The map's shelves
    StoriesListData getStoriesIds();
    bool storyHasVisibleShelf(const StoryDef* story) const;
    std::vector<int> getNotBoughtPremiumEvents(const std::vector<int>& activeIds,
                                               const std::vector<int>& boughtIds) const;

    // What happens
    bool isBought(int storyId) const;
    int getPremiumPrice(int storyId) const; // in gems; 0 also while he has it, or while it is offered for nothing
    bool buyPremiumEvent(int storyId); // for gems; false: he has too few
    void buyPremiumStory(int storyId); // paid already: it begins anew
    void setFreePremiumStory(int storyId, int timeStart, int timeEnd);
    void startStory(StoryDef* story, int region);
    bool canStartQuest(int questId, int storyId) const;
    void checkStoryStartQuestAccepted(int questId, int storyId, int region);
    void checkStoryEndQuestFinished(int questId, int storyId);
    void checkStoryStartAfterTutorialFinished(int questId);
    void filterOutEvents(int keepEventId); // until that one, which is taught, is over no other begins, but for towers

    int getGlobalContractId(int storyId) const; // of a builder event; 0: it is none

protected:
    void dispose_protected() override;

private:
    std::vector<int> initializeActiveStories(const Dynamic& profile);
    bool ownsMaterialOf(int storyId) const;
    void initializeAvailableStories(const std::vector<int>& activeIds);
    void setEventsSegmentedRegionId();
    bool hasPaidPass(const StoryDef& story) const;
    void letOthersBegin();
    StoryDef* add(int id, int started, int finished, bool isWaiting);

    WeakRef<Core> _core;
    WeakRef<StoriesLoaderCSV> _storiesLoader;
    WeakRef<DataManager> _dataManager;
    std::vector<Ref<StoryDef>> _stories; // in the order of adding
    /// By event: what he has reached there waits in the museum, also when its shop has closed.
    std::map<int, int> _pastRegions;
    std::vector<Ref<StoryDef>> _later; // may begin once the event that is taught is over
    Ref<StoryDef> _freePremiumStory;
};
