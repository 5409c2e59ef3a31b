#include "game/seasons/cooking/CookingEventManager.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CookingEventLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/cooking/CookingEventDataManager.h"
#include "game/seasons/cooking/CookingEventScreen.h"
#include "game/story/events/EventEnd.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include <algorithm>
#include <utility>

CookingEventDataManager& CookingEventManager::getCookingEventDataManager() const {
    return *_core->getDataManager()->getCookingEventDataManager();
}

CookingEventManager& CookingEventManager::current() {
    return *Core::instance->getGameManagers()->getCookingEventManager();
}

void CookingEventManager::init(Core* core) {
    _core = core;
    StoriesManager& stories = *core->getStoriesManager();
    stories.onStoryStart.add(bind(this, &CookingEventManager::storyStarted));
    stories.onDeadlineStory.add(bind(this, &CookingEventManager::storyEnded));
    CookingEventDataManager& server = getCookingEventDataManager();
    server.onMineFinished.add(bind(this, &CookingEventManager::ingredientMineFinished));
    server.onStart.add(bind(this, &CookingEventManager::gameStarted));
    server.onGameEnded.add(bind(this, &CookingEventManager::gameEnded));
    server.onNoAnswer.add(bind(this, &CookingEventManager::gameFailed));
    for (StoryDef* story : stories.getStoryInstances())
        if (!_activeCookingEvent && stories.isStoryActive(story->getId(), !story->isSeasonal())) checkStory(*story);
}

void CookingEventManager::storyStarted(int eventId) {
    if (const StoryDef* story = _core->getStoriesManager()->getStoryDef(eventId)) checkStory(*story);
}

/// While one runs, a second one is for the next login: the points of the first one stay.
void CookingEventManager::checkStory(const StoryDef& story) {
    int id = story.getCookingEventId();
    bool isAnotherRunning =
        _activeCookingEvent && _activeCookingEvent->eventId != story.getId() && getStoryRemainingTime() > 0;
    if (id <= 0 || isAnotherRunning) return;
    CookingEventLoaderCSV& table = *_core->getLoadersManager()->getCookingEventLoader();
    _activeCookingEvent = table.getEvent(id, story.getId());
    _cookingEventItems = table.getItems(id);
    _levelRewards = table.getLevelRewards(id, story.getSegmentedRegionId());
    _eventEndTime = story.getFinished();
    _minesClose.set(_eventEndTime - _activeCookingEvent->eventEndLockSeconds,
                    bind(this, [this] { _core->getEventAggregator()->Trigger(CalendarChanged{}); }));
    const Dynamic& progress = _core->getDataManager()->getMainXml()["cooking_event"];
    _currentScore = scoreSeen = readInt(progress["score"]);
    _lastCookingTime = readInt(progress["last_cooking_game"]);
    _claimedTickets = readInt(progress["claimed_tickets"]);
    std::vector<int> claimed = readIntList(progress["claimed_rewards"]);
    _claimedRewards = {claimed.begin(), claimed.end()};
    if (readInt(progress["has_game_in_progress"]) < 1) return;
    _endsUnfinishedGame = true;
    getCookingEventDataManager().endCookingGame(story.getId());
}

void CookingEventManager::storyEnded(int eventId) {
    if (!_activeCookingEvent || _activeCookingEvent->eventId != eventId) return;
    bool isHere = _core->getActiveScreen() == ScreenType::COOKING_EVENT_SCREEN,
         isAnyLeft = getNumberOfUnclaimedRewards();
    _activeCookingEvent.reset();
    _minesClose.stop();
    _claimedRewards.clear();
    _currentScore = 0;
    _game = Game::NONE;
    if (isHere) _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    if (isHere || isAnyLeft) EventEnd::tell(*_core, eventId, isAnyLeft);
}

// Its time

int CookingEventManager::getStoryRemainingTime() const {
    return std::max(0, roundHalfUp(_eventEndTime - ServerTime::getTimestamp()));
}
bool CookingEventManager::isCookingEventProgressUnlocked() const {
    return _activeCookingEvent && _activeCookingEvent->eventEndLockSeconds < getStoryRemainingTime();
}
int CookingEventManager::getRemainingTimeToShow() const {
    return getStoryRemainingTime() - (isCookingEventProgressUnlocked() ? _activeCookingEvent->eventEndLockSeconds : 0);
}
bool CookingEventManager::closes(int locationId) const {
    int eventId = _activeCookingEvent ? _core->getLoadersManager()->getLocationLoader()->getEventId(locationId) : 0;
    return eventId > 0 && closesMinesOf(eventId);
}
bool CookingEventManager::closesMinesOf(int eventId) const {
    return _activeCookingEvent && !isCookingEventProgressUnlocked() &&
           _core->getStoriesManager()->isCookingEvent(eventId);
}
int CookingEventManager::getCookingCooldown() const {
    return _activeCookingEvent
               ? std::max(0, _lastCookingTime + _activeCookingEvent->cookingCooldown - ServerTime::now())
               : 0;
}

// A game

void CookingEventManager::startGame(const ItemDef& price) {
    if (!_activeCookingEvent || _game == Game::ASKED || _game == Game::READY) return;
    InventoryManager& inventory = *_core->getInventoryManager();
    if (price.amount && !inventory.removeItem(price.type, price.object_id, price.amount)) return;
    _game = Game::ASKED;
    _price = price;
    CookingEventDataManager& server = getCookingEventDataManager();
    int event = _activeCookingEvent->eventId;
    if (!price.amount) server.cookingStartFree(event);
    else if (price.type == CookingEventItemDef::TYPE) server.cookingStartUsingTicket(event);
    else server.cookingStartUsingGems(event);
}

void CookingEventManager::gameStarted() {
    if (!_activeCookingEvent) return;
    _game = Game::READY;
    _lastCookingTime = ServerTime::now();
    _core->getInventoryManager()->addMechanicToken("start_cooking_game");
    onGameReady.dispatch();
}

void CookingEventManager::gameFailed() {
    if (_game != Game::ASKED) return;
    _game = Game::NONE;
    if (_price.amount) _core->getInventoryManager()->addItem(_price.type, _price.object_id, _price.amount);
}

bool CookingEventManager::takeGame() {
    bool isReady = _game == Game::READY;
    if (isReady) _game = Game::PLAYED;
    return isReady;
}

void CookingEventManager::leaveGame() {
    if (_game != Game::PLAYED) return;
    _game = Game::NONE;
    bool isSessionOver = !_core || !_core->getDataManager(); // then the next login ends it
    if (_activeCookingEvent && !isSessionOver)
        getCookingEventDataManager().endCookingGame(_activeCookingEvent->eventId);
}

void CookingEventManager::gameEnded(int gameScore, int totalScore) {
    if (!_activeCookingEvent) return;
    _currentScore = std::exchange(_endsUnfinishedGame, false) ? totalScore : _currentScore + gameScore;
    if (_game == Game::PLAYED) _game = Game::NONE;
}

// Things

const std::vector<CookingEventItemDef>& CookingEventManager::getCookingEventItems() {
    for (CookingEventItemDef& item : _cookingEventItems)
        item.currentAmount = _core->getInventoryManager()->getItemAmount(CookingEventItemDef::TYPE, item.tokenId);
    return _cookingEventItems;
}

const CookingEventItemDef* CookingEventManager::getItem(CookingEventItemType kind) {
    const std::vector<CookingEventItemDef>& items = getCookingEventItems();
    auto found = std::ranges::find(items, kind, &CookingEventItemDef::kind);
    return found == items.end() ? nullptr : &*found;
}

MapLocation* CookingEventManager::getEventRefreshableMine() const {
    if (!_activeCookingEvent) return nullptr;
    for (int id : _core->getLoadersManager()->getStoriesLoader()->getLocations(_activeCookingEvent->eventId))
        if (MapLocation* mine = _core->getMapManager()->getLocation(id); mine && mine->isRefreshable()) return mine;
    return nullptr;
}

void CookingEventManager::ingredientMineFinished(int itemId, int deathTokenProgress) {
    if (_activeCookingEvent)
        _core->getPopupManager()->showDialogByPopupId(
            "CookingEventCollectIngredientPopupPrefab",
            Dynamic::object({{"wonIngredientId", itemId}, {"deathTokenProgress", deathTokenProgress}}),
            {.multiInstance = true}); // each brings its own
}

void CookingEventManager::collectIngredient(const CookingEventItemDef& item) {
    InventoryManager& inventory = *_core->getInventoryManager();
    inventory.addItem(CookingEventItemDef::TYPE, item.tokenId, 1);
    if (item.kind == CookingEventItemType::TROPHY) _currentScore += item.score;
    if (item.kind == CookingEventItemType::TICKET) ++_claimedTickets;
    if (item.kind == CookingEventItemType::GEMS)
        inventory.addItem(ItemType::MATERIAL, ItemId::ITEM_GEM, item.gemsAmount);
}

// What the points pay

int CookingEventManager::getNumberOfUnclaimedRewards() const {
    return int(std::ranges::count_if(_levelRewards,
                                     [this](const CookingEventLevelRewardDef& reward) { return canClaim(reward); }));
}

void CookingEventManager::claimReward(int levelId) {
    for (const CookingEventLevelRewardDef& level : _levelRewards)
        if (level.levelId == levelId)
            _core->getInventoryManager()->addReward("cooking event claim reward: " + std::to_string(levelId),
                                                    level.reward.type, level.reward.object_id, level.reward.amount);
    _claimedRewards.insert(levelId);
    getCookingEventDataManager().claimReward(_activeCookingEvent->eventId, levelId);
}
