#include "game/player/unlocks/StoriesManager.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GlobalContractsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/ITutorialLocations.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/world/museum/AchievementManager.h"
#include <algorithm>

namespace {

constexpr int DAY = 86400, PREMIUM_LEVEL = 34;

} // namespace

// Which stories he has

StoriesManager::StoriesManager(Core* core, StoriesLoaderCSV* loader, DataManager* dataManager)
    : _core(core), _storiesLoader(loader), _dataManager(dataManager) {
    initializeAvailableStories(initializeActiveStories(dataManager->getMainXml()));
    setEventsSegmentedRegionId();
}

StoryDef* StoriesManager::add(int id, int started, int finished, bool isWaiting) {
    StoriesLoaderCSV& table = *_storiesLoader;
    _stories.push_back(make<StoryDef>(table, id, table.getEventPassId(id), table.getCraftingEventId(id),
                                      table.getCookingEventId(id), table.getTutorialEventId(id), table.getTowerId(id),
                                      started, finished, isWaiting));
    return _stories.back();
}

/// The server tells of those that he has begun, or bought.
std::vector<int> StoriesManager::initializeActiveStories(const Dynamic& profile) {
    std::vector<int> ids;
    for (const Dynamic& record : readList(profile["events"])) {
        const Dynamic& event = record["event"];
        if (event.isNull()) continue;
        auto number = [&event](const char* name) { return readInt(event[name]); };
        ids.push_back(number("def_id"));
        _stories.push_back(make<StoryDef>(*_storiesLoader, ids.back(), number("eventpass_id"),
                                          number("crafting_event_id"), number("cooking_event_id"),
                                          number("tutorial_event_id"), number("tower_event_id"), number("started"),
                                          number("finished"), false));
    }
    return ids;
}

/// Who has something of its materials has begun it: its first quest, if he hasn't finished it, goes with its end.
bool StoriesManager::ownsMaterialOf(int storyId) const {
    LoadersManager* tables = _core ? _core->getLoadersManager() : nullptr;
    std::vector<Dynamic> owned = readList(_dataManager->getMainXml()["materials"]["item"]);
    return tables && std::ranges::any_of(owned, [&](const Dynamic& item) {
               return readInt(item["amount"]) > 0 &&
                      tables->getMaterialsLoader()->getEventId(readInt(item["def_id"])) == storyId;
           });
}

/// Others come with their date, a day ahead where they are announced. Whoever hasn't begun one by then loses it earlier.
void StoriesManager::initializeAvailableStories(const std::vector<int>& activeIds) {
    StoriesLoaderCSV& table = *_storiesLoader;
    int level = readInt(_dataManager->getMainXml()["level"]), time = ServerTime::now();
    for (int id : table.getKeys()) {
        if (contains(activeIds, id)) continue;
        int startQuest = table.getStartQuest(id), start = table.getStart(id), prepare = table.getPrepare(id);
        bool isWaiting = !_dataManager->isQuestActive(startQuest) && !_dataManager->isQuestFinished(startQuest) &&
                         !(time >= table.getEnd(id) && ownsMaterialOf(id));
        if (table.getPremium(id) == 1 && !isWaiting) add(id, start, table.getEnd(id), false);
        if (table.getPremium(id) != 0 || level < table.getLevel(id)) continue;
        int end = isWaiting ? table.getSleep(id) : table.getEnd(id);
        bool isAnnounced = prepare != 0 && time >= prepare - DAY && time < end && time < start;
        if ((time >= start || isAnnounced) && (!isWaiting || time < end))
            add(id, start, end, isWaiting)->check_start = isAnnounced;
    }
}

void StoriesManager::setEventsSegmentedRegionId() {
    for (const Dynamic& item : readList(_dataManager->getMainXml()["events_region"]["item"])) {
        int id = readInt(item["event_id"]), region = _pastRegions[id] = readInt(item["region_id"]);
        if (StoryDef* story = getStoryDef(id)) story->setSegmentedRegionId(region);
    }
    // One that began while he was away, its first quest taken before.
    for (const Ref<StoryDef>& story : _stories)
        if (!story->waiting_for_start_quest && !story->getSegmentedRegionId())
            story->setSegmentedRegionId(_dataManager->getLastRegion());
}

/// Somebody may have paid for the pass of an event without having taken its first quest.
bool StoriesManager::hasPaidPass(const StoryDef& story) const {
    std::vector<Dynamic> passes = readList(_dataManager->getMainXml()["event_pass"]);
    return std::ranges::any_of(passes, [&](const Dynamic& pass) {
        return readInt(pass["eventpass_id"]) == story.getEventPassId() && readInt(pass["eventpass_premium"]) == 1;
    });
}

/// Nothing is taken from the player: what he has begun or paid for goes on.
void StoriesManager::filterOutEvents(int keepEventId) {
    auto others = std::ranges::stable_partition(_stories, [=, this](const Ref<StoryDef>& story) {
        return story->getId() == keepEventId || story->getTowerId() > 0 || !story->waiting_for_start_quest ||
               hasPaidPass(*story);
    });
    _later.assign(others.begin(), others.end());
    _stories.erase(others.begin(), others.end());
}

void StoriesManager::letOthersBegin() {
    std::vector<Ref<StoryDef>> stories = std::exchange(_later, {});
    std::erase_if(stories, [](const Ref<StoryDef>& story) { return story->getFinished() < ServerTime::now(); });
    _stories.insert(_stories.end(), stories.begin(), stories.end());
    for (const Ref<StoryDef>& story : stories)
        INpcQuests::instance->checkAutoQuest(_storiesLoader->getStartQuest(story->getId()));
}

// What time it is

void StoriesManager::update() {
    int time = ServerTime::now();
    for (const Ref<StoryDef>& story : std::vector<Ref<StoryDef>>(_stories)) {
        bool isEnding = (story->check_deadline && story->getFinished() < time) ||
                        (story->check_sale_end && story->getSaleEnd() < time);
        if (isEnding && _core)
            _core->getOwedRewards()->eventEnds(story->getId()); // what an open popup shows was earned while it ran
        if (story->check_deadline && story->getFinished() < time) {
            story->check_deadline = false;
            onDeadlineStory.dispatch(story->getId());
            if (story->getTutorialEventId() > 0) letOthersBegin();
        }
        if (story->check_sale_end && story->getSaleEnd() < time) {
            story->check_sale_end = false;
            _pastRegions[story->getId()] = story->getSegmentedRegionId();
            std::erase(_stories, story);
            onStorySaleEnd.dispatch(story->getId());
        }
        if (story->check_start && story->getStarted() < time) {
            story->check_start = false;
            if (!story->waiting_for_start_quest) startStory(story, _dataManager->getLastRegion());
            else INpcQuests::instance->checkAutoQuest(_storiesLoader->getStartQuest(story->getId()));
        }
    }
}

void StoriesManager::startStory(StoryDef* story, int region) {
    Ref<StoryDef> keep = story;
    int id = story->getId();
    story->waiting_for_start_quest = story->check_start = false;
    if (story->isSeasonal()) story->setFinished(_storiesLoader->getEnd(id));
    for (int quest : std::vector<int>(_storiesLoader->getQuests(id))) INpcQuests::instance->checkAutoQuest(quest);
    if (_freePremiumStory && _freePremiumStory->getId() == id) _freePremiumStory = nullptr;
    story->setSegmentedRegionId(region);
    onStoryStart.dispatch(id);
}

// Its quests

bool StoriesManager::canStartQuest(int questId, int storyId) const {
    StoryDef* story = getStoryDef(storyId);
    if (storyId == 0 || !story) return storyId == 0;
    return story->waiting_for_start_quest ? questId == _storiesLoader->getStartQuest(storyId) : isStoryActive(storyId);
}

/// Begun before its date, it starts with its date.
void StoriesManager::checkStoryStartQuestAccepted(int questId, int storyId, int region) {
    StoryDef* story = getStoryDef(storyId);
    if (!story || _storiesLoader->getStartQuest(storyId) != questId) return;
    if (story->check_start) story->waiting_for_start_quest = false;
    else startStory(story, region);
}

void StoriesManager::checkStoryEndQuestFinished(int questId, int storyId) {
    if (!getStoryDef(storyId)) return;
    const std::vector<int>& ends = _storiesLoader->getEndQuests(storyId);
    auto isDone = [&](int quest) { return quest == questId || _dataManager->isQuestFinished(quest); };
    if (contains(ends, questId) && std::all_of(ends.begin(), ends.end(), isDone)) onStoryFinished.dispatch(storyId);
}

void StoriesManager::checkStoryStartAfterTutorialFinished(int) {
    for (const Ref<StoryDef>& story : std::vector<Ref<StoryDef>>(_stories))
        if (story->waiting_for_start_quest && _storiesLoader->getStartQuest(story->getId()) < 1)
            startStory(story, _dataManager->getLastRegion());
}

// Stories that cost gems

/// It runs, or waits for the quest that starts it.
bool StoriesManager::isBought(int storyId) const {
    const StoryDef* story = getStoryDef(storyId);
    return story && ServerTime::getTimestamp() < story->getFinished();
}

int StoriesManager::getPremiumPrice(int storyId) const {
    bool isFree = _freePremiumStory && _freePremiumStory->getId() == storyId && isStoryActiveByDef(_freePremiumStory);
    return isFree || isBought(storyId) ? 0 : _storiesLoader->getGemsPrice(storyId);
}

bool StoriesManager::buyPremiumEvent(int storyId) {
    if (isBought(storyId)) return true;
    int price = getPremiumPrice(storyId);
    if (price > 0 && !_core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price))
        return false;
    _dataManager->purchaseEvent(storyId);
    buyPremiumStory(storyId);
    return true;
}

/// All that is left of the last time goes: tokens, pieces, mines and quests.
void StoriesManager::buyPremiumStory(int storyId) {
    StoriesLoaderCSV& table = *_storiesLoader;
    InventoryManager* inventory = _core->getInventoryManager();
    std::erase_if(_stories, [storyId](const Ref<StoryDef>& story) { return story->getId() == storyId; });
    add(storyId, ServerTime::now(), ServerTime::now() + table.getDuration(storyId), true);
    if (table.getWmId(storyId) > 0 && table.getWmAmount(storyId) > 0)
        inventory->addItem(ItemType::WINDMILL, table.getWmId(storyId), table.getWmAmount(storyId));
    for (int token : table.getTokens(storyId))
        inventory->removeItem(ItemType::TOKEN, token, inventory->getItemAmount(ItemType::TOKEN, token));
    onStoryBeginsAnew.dispatch(storyId);
    INpcQuests::instance->checkAutoQuest(table.getStartQuest(storyId));
}

void StoriesManager::setFreePremiumStory(int storyId, int timeStart, int timeEnd) {
    StoriesLoaderCSV& table = *_storiesLoader;
    if (storyId == 0 || isStoryActive(storyId) || isBought(storyId) || !canShowPremiumStory()) return;
    _freePremiumStory = make<StoryDef>(table, storyId, table.getEventPassId(storyId), table.getCraftingEventId(storyId),
                                       table.getCookingEventId(storyId), table.getTutorialEventId(storyId),
                                       table.getTowerId(storyId), timeStart, timeEnd, false);
}

StoryDef* StoriesManager::getFreePremiumStory() {
    if (!isStoryActiveByDef(_freePremiumStory)) _freePremiumStory = nullptr;
    return _freePremiumStory;
}

bool StoriesManager::requirementsForStoriesDone() const {
    return INpcQuests::instance->isQuestFinished(STORIES_REQUIRED_QUEST_ID);
}

bool StoriesManager::canShowPremiumStory() const {
    ITutorialLocations* tutorial = ITutorialLocations::instance;
    bool isTaughtOne = tutorial && tutorial->getTutorialEventStory();
    return requirementsForStoriesDone() && !isTaughtOne && _core->getInventoryManager()->getLevel() > PREMIUM_LEVEL;
}

// Questions

StoryDef* StoriesManager::getStoryDef(int storyId) const {
    auto story = std::find_if(_stories.begin(), _stories.end(),
                              [storyId](const Ref<StoryDef>& each) { return each->getId() == storyId; });
    return story == _stories.end() ? nullptr : story->get();
}

std::vector<StoryDef*> StoriesManager::getStoryInstances() const { return {_stories.begin(), _stories.end()}; }

bool StoriesManager::isStoryActive(int storyId, bool fromShop) const {
    return storyId == 0 || isStoryActiveByDef(getStoryDef(storyId), fromShop);
}

bool StoriesManager::isStoryActiveByDef(const StoryDef* story, bool fromShop) const {
    double time = ServerTime::getTimestamp();
    return story && !story->waiting_for_start_quest && story->getStarted() <= time &&
           time <= (fromShop ? std::max(story->getFinished(), story->getSaleEnd()) : story->getFinished());
}

std::vector<StoryDef*> StoriesManager::getActiveEvents(const Events& which) const {
    std::vector<StoryDef*> found = getStoryInstances();
    std::erase_if(found, [&](const StoryDef* story) {
        return _storiesLoader->getLocations(story->getId()).empty() ||
               (!which.withTowerEvent && story->getTowerId() > 0) ||
               (!which.withBuilderEvent && getGlobalContractId(story->getId()) != 0) ||
               !isStoryActiveByDef(story, which.withShopTime);
    });
    return found;
}

std::vector<StoryDef*> StoriesManager::getSeasonalStoryForStartPopup() const {
    std::vector<StoryDef*> found = getStoryInstances();
    std::erase_if(found, [](const StoryDef* story) {
        return !story->isSeasonal() || !story->show_camp_start_popup || story->waiting_for_start_quest;
    });
    return found;
}

int StoriesManager::getStoryRemainingTime(int storyId) const {
    StoryDef* story = getStoryDef(storyId);
    return story ? int(story->getFinished() - ServerTime::getTimestamp()) : 0;
}

int StoriesManager::getStorySaleRemainingTime(int storyId) const {
    StoryDef* story = getStoryDef(storyId);
    return story ? int(story->getSaleEnd() - ServerTime::getTimestamp()) : 0;
}

int StoriesManager::getStoryFinished(int storyId) const {
    StoryDef* story = getStoryDef(storyId);
    return story ? story->getFinished() : 0;
}

int StoriesManager::getMinesFinished(int storyId) const {
    int seconds = MineGuest::ask(&MineGuest::getTimeToDig, storyId);
    return seconds > 0 ? ServerTime::now() + seconds : getStoryFinished(storyId);
}

int StoriesManager::getSegmentedRegionId(int storyId) const {
    if (const StoryDef* story = getStoryDef(storyId)) return story->getSegmentedRegionId();
    auto past = _pastRegions.find(storyId);
    return past == _pastRegions.end() ? 0 : past->second;
}

int StoriesManager::getStoryIdByEventpassId(int eventPassId) const {
    for (const Ref<StoryDef>& story : _stories)
        if (story->getEventPassId() == eventPassId && isStoryActiveByDef(story)) return story->getId();
    return 0;
}

bool StoriesManager::isCraftingEvent(int storyId) const { return _storiesLoader->getCraftingEventId(storyId) > 0; }
bool StoriesManager::isCookingEvent(int storyId) const { return _storiesLoader->getCookingEventId(storyId) > 0; }
bool StoriesManager::isTowerEvent(int storyId) const { return _storiesLoader->getTowerId(storyId) > 0; }

StoryProgress StoriesManager::getStoryProgress(int storyId) const {
    StoriesLoaderCSV& table = *_storiesLoader;
    LoadersManager* loaders = _core->getLoadersManager();
    StoryProgress progress;
    for (int quest : table.getQuests(storyId)) {
        if (INpcQuests::instance->isTechQuest(quest)) continue;
        ++progress.quests_total;
        progress.quests_finished += INpcQuests::instance->isQuestFinished(quest);
    }
    if (table.getQuestCount(storyId) > 0) progress.quests_total = table.getQuestCount(storyId);
    for (int id : table.getAchievements(storyId)) {
        AchievementDef* achievement = _core->getAchievementManager()->getAchievement(id);
        ++progress.achievements_total;
        progress.achievements_finished += achievement && achievement->isCompleted();
    }
    for (int id : table.getCollections(storyId)) {
        const TreasureDef* treasure = _core->getTreasureManager()->getTreasure(id);
        progress.collections_total += int(loaders->getCollectionsLoader()->getPieces(id).size());
        progress.collections_finished += treasure ? treasure->getPieces() : 0;
    }
    for (int material : loaders->getMaterialsLoader()->getKeys())
        if (loaders->getMaterialsLoader()->getEventId(material) == storyId) progress.materials.push_back(material);
    for (int id : table.getLocations(storyId)) {
        ++(loaders->getLocationLoader()->getResetCd(id) > 0 ? progress.locations_refresh : progress.locations_total);
    }
    progress.duration = !table.getPremium(storyId) ? int(table.getEnd(storyId) - ServerTime::getTimestamp())
                        : isBought(storyId)        ? getStoryRemainingTime(storyId)
                                                   : table.getDuration(storyId);
    return progress;
}

// The map's shelves

StoriesListData StoriesManager::getStoriesIds() {
    StoriesListData lists;
    for (const Ref<StoryDef>& story : _stories) {
        int id = story->getId();
        if (_storiesLoader->getLocations(id).empty()) continue;
        if (storyHasVisibleShelf(story)) lists._active.push_back(id);
        else if (!story->isSeasonal() && _storiesLoader->getGemsPrice(id) > 0)
            lists._premium_inactive_bought.push_back(id);
    }
    if (canShowPremiumStory())
        lists._premium_inactive_not_bought = getNotBoughtPremiumEvents(lists._active, lists._premium_inactive_bought);
    if (StoryDef* free = getFreePremiumStory()) {
        std::erase(lists._premium_inactive_bought, free->getId());
        std::erase(lists._premium_inactive_not_bought, free->getId());
    }
    return lists;
}

int StoriesManager::getGlobalContractId(int storyId) const {
    GlobalContractsLoaderCSV* contracts = _core ? _core->getLoadersManager()->getGlobalContractsLoader() : nullptr;
    return contracts ? contracts->getGlobalContractIdForEventID(storyId) : 0;
}

bool StoriesManager::storyHasVisibleShelf(const StoryDef* story) const {
    if (!isStoryActiveByDef(story) || (story->isPremium() && !canShowPremiumStory())) return false;
    bool hasFeature = isCraftingEvent(story->getId()) || isCookingEvent(story->getId());
    return hasFeature ? !MineGuest::ask(&MineGuest::closesMinesOf, story->getId()) : !isTowerEvent(story->getId());
}

std::vector<int> StoriesManager::getNotBoughtPremiumEvents(const std::vector<int>& activeIds,
                                                           const std::vector<int>& boughtIds) const {
    StoriesLoaderCSV& table = *_storiesLoader;
    std::vector<int> found = table.getKeys();
    std::erase_if(found, [&](int id) {
        return table.getLevel(id) > _core->getInventoryManager()->getLevel() || table.getPremium(id) != 1 ||
               table.getGemsPrice(id) < 1 || contains(activeIds, id) || contains(boughtIds, id);
    });
    return found;
}

void StoriesManager::dispose_protected() {
    _stories.clear();
    _later.clear();
    _freePremiumStory = nullptr;
    AbstractGameObject::dispose_protected();
}
