#include "game/seasons/crafting/CraftingEventManager.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/story/events/EventEnd.h"
#include <algorithm>

CraftingEventManager& CraftingEventManager::current() {
    return *Core::instance->getGameManagers()->getCraftingEventManager();
}

void CraftingEventManager::init(Core* core) {
    _core = core;
    StoriesManager& stories = *core->getStoriesManager();
    stories.onStoryStart.add(bind(this, &CraftingEventManager::storyStarted));
    stories.onDeadlineStory.add(bind(this, &CraftingEventManager::storyEnded));
    for (StoryDef* story : stories.getStoryInstances())
        if (!_activeCraftingEvent && stories.isStoryActive(story->getId(), !story->isSeasonal())) checkStory(*story);
}

int CraftingEventManager::countReady() const {
    const auto& places =
        _core->getGameManagers()->getProductionManager()->getSlots(ProductionType::TYPE_CRAFTING_EVENT);
    return int(std::ranges::count_if(places, &ProductionSlot::isDelivered));
}

void CraftingEventManager::storyStarted(int eventId) {
    if (const StoryDef* story = _core->getStoriesManager()->getStoryDef(eventId)) checkStory(*story);
}

/// While one runs, a second one is for the next login: the points of the first one stay.
void CraftingEventManager::checkStory(const StoryDef& story) {
    int id = story.getCraftingEventId();
    bool isAnotherRunning =
        _activeCraftingEvent && _activeCraftingEvent->event_id != story.getId() && getStoryRemainingTime() > 0;
    if (id <= 0 || isAnotherRunning) return;
    _activeCraftingEvent = {id, story.getId(), _core->getLoadersManager()->getCraftingEventLoader()->getReward(id)};
    const Dynamic& profile = _core->getDataManager()->getMainXml();
    bool isKnown = readInt(profile["crafting_event_id"]) == id; // else that was an earlier one
    _progress = isKnown ? readInt(profile["crafting_event_progress"]) : 0;
    _claimed = isKnown ? readInt(profile["crafting_event_claimed_rewards"]) : 0;
    _minesClose.set(story.getFinished() - PROGRESS_LOCK_DURATION,
                    bind(this, [this] { _core->getEventAggregator()->Trigger(CalendarChanged{}); }));
}

void CraftingEventManager::storyEnded(int eventId) {
    if (!_activeCraftingEvent || _activeCraftingEvent->event_id != eventId) return;
    bool isHere = _core->getActiveScreen() == ScreenType::CRAFTING_EVENT_SCREEN, isAnyLeft = canClaimReward();
    for (const Ref<ProductionSlot>& place :
         _core->getGameManagers()->getProductionManager()->getSlots(ProductionType::TYPE_CRAFTING_EVENT))
        isAnyLeft |= place->getItemId() > 0 && !place->isIdle();
    _activeCraftingEvent.reset();
    _minesClose.stop();
    if (isHere) _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    if (isHere || isAnyLeft) EventEnd::tell(*_core, eventId, isAnyLeft);
}

std::vector<int> CraftingEventManager::getCraftingEventMaterialIds() const {
    MaterialsLoaderCSV& table = *_core->getLoadersManager()->getMaterialsLoader();
    std::vector<int> ids = table.getKeys();
    std::erase_if(
        ids, [&](int id) { return !_activeCraftingEvent || table.getEventId(id) != _activeCraftingEvent->event_id; });
    return ids;
}

int CraftingEventManager::getStoryRemainingTime() const {
    return _activeCraftingEvent
               ? std::max(0, roundHalfUp(_core->getStoriesManager()->getStoryFinished(_activeCraftingEvent->event_id) -
                                         ServerTime::getTimestamp()))
               : 0;
}

int CraftingEventManager::getRemainingTimeToShow() const {
    return getStoryRemainingTime() - (isCraftingEventProgressUnlocked() ? PROGRESS_LOCK_DURATION : 0);
}

bool CraftingEventManager::closes(int locationId) const {
    int eventId = _activeCraftingEvent ? _core->getLoadersManager()->getLocationLoader()->getEventId(locationId) : 0;
    return eventId > 0 && closesMinesOf(eventId);
}
bool CraftingEventManager::closesMinesOf(int eventId) const {
    return _activeCraftingEvent && !isCraftingEventProgressUnlocked() &&
           _core->getStoriesManager()->isCraftingEvent(eventId);
}

void CraftingEventManager::mineFinished(int eventId) {
    if (_activeCraftingEvent && _activeCraftingEvent->event_id == eventId) ++_progress;
}

void CraftingEventManager::claimReward() {
    if (!canClaimReward()) return;
    const ItemDef& reward = _activeCraftingEvent->reward;
    _core->getInventoryManager()->addItem(reward.type, reward.object_id, reward.amount);
    _core->getDataManager()->claimCraftingProgressReward(++_claimed);
}
