#include "game/seasons/passes/EventPassManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EventPassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/Greeting.h"
#include "game/screens/ScreenManager.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineScreen.h"
#include <algorithm>

// One pass

int EventPassInstance::getStartedRegion() const { return _core->getStoriesManager()->getSegmentedRegionId(_eventId); }
int EventPassInstance::getRemainingTime() const {
    return std::max(0, roundHalfUp(getEndAt() - ServerTime::getTimestamp()));
}
void EventPassInstance::confirmPassRewardOnBackend(int clientSeed) {
    _core->getDataManager()->confirmEventpassReward(getPassId(), getRecurrentLevel()->order_id, true, clientSeed);
}

// All of them

void EventPassManager::readProfile(const Dynamic& profile) {
    _hasUnclaimedRewards = readText(profile["eventpass_unclaimed_popup"]) == "1";
    std::vector<Dynamic> passes = readList(profile["event_pass"]);
    if (passes.empty() && readInt(profile["eventpass_id"]) != 0) passes = {profile};
    for (const Dynamic& pass : passes)
        _eventPassList.push_back({.eventPassId = readInt(pass["eventpass_id"]),
                                  .eventPassPremium = readInt(pass["eventpass_premium"]),
                                  .eventPassXp = readInt(pass["eventpass_xp"]),
                                  .eventPassClaimedRewards = readIntList(pass["eventpass_rewards"]),
                                  .eventPassClaimedPremiumRewards = readIntList(pass["eventpass_rewards_premium"])});
}

static void greet(Core& core) {
    if (core.getGameManagers()->getEventPassManager()->hasUnclaimedRewards())
        core.showWarning(LocalizationManager::trans("GUI3187"));
}

static const Greeting::Register rewards({.name = "rewards", .waits = false, .tell = greet});

void EventPassManager::init(Core* core) {
    _core = core;
    StoriesManager& stories = *core->getStoriesManager();
    int now = ServerTime::now();
    for (StoryDef* story : stories.getStoryInstances()) {
        bool hasShopTime = (!story->isSeasonal() || story->getTowerId() >= 1) && story->getTutorialEventId() < 1;
        if (story->getEventPassId() > 0 && stories.isStoryActive(story->getId(), hasShopTime))
            initEligibleEventPass(story->getId(), story->getEventPassId(), story->getFinished(),
                                  now >= story->getFinished());
    }
    stories.onStoryStart.add(bind(this, &EventPassManager::storyStarted));
    stories.onDeadlineStory.add(bind(this, &EventPassManager::storyEnded));
    stories.onStorySaleEnd.add(bind(this, &EventPassManager::storySaleEnded));
    core->getEventAggregator()->Register<HeroActed>(bind(this, &EventPassManager::heroActed));
    core->getInventoryManager()->onEventPassXp.add(bind(this, [this](int event, int amount) { addXp(event, amount); }));
}

int EventPassManager::passOf(int eventId) const {
    return _core && eventId > 0 ? _core->getLoadersManager()->getStoriesLoader()->getEventPassId(eventId) : 0;
}

void EventPassManager::initEligibleEventPass(int eventId, int passId, int endAt, bool finished) {
    constexpr const char* NAME = "EventPassManager.initEligibleEventPass";
    if (!_core->getLoadersManager()->getEventPassLoader()->exists(passId))
        return MurroError::warning(NAME, "eventpass not defined in eventpass.xml" + formatNumber(passId), false);
    auto* known = static_cast<EventPassInstance*>(getPassById(passId, false));
    if (!known) createInstance(eventId, passId, endAt, finished);
    else if (known->getEventId() != eventId)
        MurroError::warning(NAME, "eventPassID: " + formatNumber(passId) + " defined for events: " +
                                      formatNumber(known->getEventId()) + " AND " + formatNumber(eventId));
}

void EventPassManager::createInstance(int eventId, int passId, int endAt, bool finished) {
    LoadersManager& loaders = *_core->getLoadersManager();
    EventPassLoaderCSV& table = *loaders.getEventPassLoader();
    int tower = loaders.getStoriesLoader()->getTowerId(eventId);
    Ref<EventPassInstance> pass =
        make<EventPassInstance>(eventId, tower, table.getCollectObjectType(passId) == "eventpass_xp", _core.get(),
                                passId, endAt, onProgressChanged, onPassPremiumBought);
    (finished ? _finishedPassList : _activePassList).push_back(pass);
    auto known = std::ranges::find(_eventPassList, passId, &EventPassBackendData::eventPassId);
    const EventPassBackendData record = known != _eventPassList.end() ? *known : EventPassBackendData();
    pass->setData(table.getMilestones(passId, *loaders.getEventPassLevelsLoader(),
                                      *loaders.getEventPassLevelRewardsLoader(), record.eventPassClaimedRewards,
                                      record.eventPassClaimedPremiumRewards),
                  table.getSpeedBonus(passId));
    pass->setProgressAndPremium(record.eventPassXp, record.eventPassPremium == 1);
    if (!tower) _eventPassId = passId;
}

// With its event

void EventPassManager::storyStarted(int eventId) {
    const StoryDef* story = _core->getStoriesManager()->getStoryDef(eventId);
    if (story && story->getEventPassId() > 0)
        initEligibleEventPass(eventId, story->getEventPassId(), story->getFinished(), false);
}

void EventPassManager::storyEnded(int eventId) {
    int id = passOf(eventId);
    if (!id) return;
    Ref<PassInstance> pass = getPassById(id, false);
    if (!pass)
        return MurroError::info("EventPassManager.storyEnded - eventpass " + formatNumber(id) + " of event " +
                                formatNumber(eventId) + " was not active");
    if (static_cast<EventPassInstance*>(pass.get())->isUsingXPprogress()) _XPeventPassEndedDuringSession.push_back(id);
    std::erase(_activePassList, pass);
    if (_core->getLoadersManager()->getStoriesLoader()->getSaleEnd(eventId) > 0) _finishedPassList.push_back(pass);
    if (id == _eventPassId) _eventPassId = -1;
}

void EventPassManager::storySaleEnded(int eventId) {
    if (int id = passOf(eventId))
        std::erase_if(_finishedPassList, [id](const Ref<PassInstance>& pass) { return pass->getPassId() == id; });
}

// Questions

static bool isTower(const Ref<PassInstance>& pass) { return static_cast<EventPassInstance*>(pass.get())->getTowerId(); }

int EventPassManager::getFirstPassId() const {
    for (const auto* list : {&_activePassList, &_finishedPassList})
        for (const Ref<PassInstance>& pass : *list)
            if (!isTower(pass)) return pass->getPassId();
    return 0;
}

EventPassInstance* EventPassManager::getEventPassByEventId(int eventId) const {
    for (const Ref<PassInstance>& pass : _activePassList)
        if (auto* found = static_cast<EventPassInstance*>(pass.get()); found->getEventId() == eventId) return found;
    return nullptr;
}

int EventPassManager::getEventId(int passId) const {
    auto* pass = passId ? static_cast<EventPassInstance*>(getPassById(passId)) : nullptr;
    return pass ? pass->getEventId() : 0;
}

bool EventPassManager::isXPEventPassActive() const {
    return std::ranges::any_of(_activePassList, [](const Ref<PassInstance>& pass) {
        return static_cast<EventPassInstance*>(pass.get())->isUsingXPprogress();
    });
}

bool EventPassManager::isActivePassAndCorrectXPEvent(int eventId) const {
    EventPassInstance* pass = eventId > 0 ? getEventPassByEventId(eventId) : nullptr;
    return pass && pass->isUsingXPprogress();
}

bool EventPassManager::allowEventpassXPRewardsByEventId(int eventId) const {
    int pass = passOf(eventId);
    return pass > 0 && (getPassById(pass, false) || std::ranges::count(_XPeventPassEndedDuringSession, pass));
}

bool EventPassManager::canShowEventIcon(int passId) const {
    auto* pass = passId > 0 ? static_cast<EventPassInstance*>(getPassById(passId, false)) : nullptr;
    if (!pass) return false;
    if (_core->getActiveScreen() == ScreenType::CAMP_UPPER) return true;
    auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    return mine && mine->getMineLoader()->getEventId() == pass->getEventId();
}

// What it counts

bool EventPassManager::addXp(int eventId, int amount) {
    EventPassInstance* pass = getEventPassByEventId(eventId);
    if (!pass || !pass->isUsingXPprogress()) return false;
    pass->addProgress(amount);
    return true;
}

/// Each tile counts what the loader found for it.
void EventPassManager::heroActed(const HeroActed& event) {
    if (event.kind != HeroActed::dug || !event.tile) return;
    auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    if (mine) addXp(mine->getMineLoader()->getEventId(), event.tile->eventPassXP);
}
