#include "game/seasons/tower/TowerEventManager.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/EnergyLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineScreen.h"
#include <algorithm>
#include <cmath>

static constexpr int ERROR_NOT_PARTICIPATE = 10403, ERROR_NOT_PLAYING = 10404;

TowerEventDataManager& TowerEventManager::data() const { return *_core->getDataManager()->getTowerEventDataManager(); }

TowerEventManager& TowerEventManager::current() { return *Core::instance->getGameManagers()->getTowerEventManager(); }

void TowerEventManager::init(Core* core) {
    _core = core;
    core->getInventoryManager()->onTowerCrownsChanged.add(bind(this, &TowerEventManager::towerCrownsChanged_handler));
    core->getEventAggregator()->Register<HeroActed>(bind(this, &TowerEventManager::heroActed));
    checkEvents();
    StoriesManager& stories = *core->getStoriesManager();
    stories.onDeadlineStory.add(bind(this, &TowerEventManager::eventFinished));
    stories.onStoryStart.add(bind(this, &TowerEventManager::checkEvent));
    stories.onStorySaleEnd.add(bind(this, [this](int) { checkEvents(); })); // the next one may stand already
}

// Its beginning

void TowerEventManager::checkEvents() {
    for (StoryDef* story : _core->getStoriesManager()->getStoryInstances())
        if (checkStory(story)) break;
}

void TowerEventManager::checkEvent(int storyId) {
    if (StoryDef* story = _core->getStoriesManager()->getStoryDef(storyId)) checkStory(story);
}

bool TowerEventManager::checkStory(StoryDef* story) {
    bool isNext = story->getTowerId() > 0 && !isActive(); // one after the other
    if (!isNext || !_core->getStoriesManager()->isStoryActive(story->getId(), true)) return false;
    _activeEventDef = story;
    initializeTowerEvent(*story);
    return true;
}

void TowerEventManager::initializeTowerEvent(const StoryDef& story) {
    LoadersManager& tables = *_core->getLoadersManager();
    _eventId = story.getId();
    _eventPassID = tables.getStoriesLoader()->getEventPassId(_eventId);
    _leaderBoardId = tables.getStoriesLoader()->getLeaderBoardId(_eventId);
    int kind = tables.getTowersLoader()->getEnergyId(story.getTowerId());
    EnergyLoaderCSV& energies = *tables.getEnergyLoader();
    Dynamic energy = Dynamic::object({{"energy_id", kind},
                                      {"amount", energies.getBaseAmount(kind)},
                                      {"capacity", energies.getBaseCapacity(kind)},
                                      {"regen", energies.getBaseRegen(kind)},
                                      {"last_regen_at", ServerTime::getTimestamp()},
                                      {"remainder", 0}});
    std::vector<Dynamic> known = readList(_core->getDataManager()->getMainXml()["energy"]);
    auto own =
        std::ranges::find_if(known, [kind](const Dynamic& record) { return readInt(record["energy_id"]) == kind; });
    if (own != known.end()) energy = *own;
    const auto& tower = data().getTowerInstance();
    if (tower && tower->TowerId != story.getTowerId() && tower->EndsAt <= story.getStarted()) {
        data().forgetInstance(); // the last one's crowns, climber and prize
        _rewardClaimed = UNDECIDED;
    }
    if (tower && tower->TowerId != story.getTowerId())
        return MurroError::warning("TowerEventmanager.initializeTowerEvent",
                                   "_dataManager.TowerInstance.TowerId != p_storyDef.towerId [" +
                                       formatNumber(tower->TowerId) + " != " + formatNumber(story.getTowerId()) + "]");
    if (tower) data().setEndtime(story.getFinished());
    else data().initInstance(story.getTowerId(), story.getFinished(), ServerTime::now());
    _core->getEnergyManager()->setEventEnergy(energy);
}

// Its time

bool TowerEventManager::isActive() const {
    return _activeEventDef && ServerTime::getTimestamp() < _activeEventDef->getSaleEnd();
}
bool TowerEventManager::isFinished() const {
    return _activeEventDef && ServerTime::getTimestamp() >= _activeEventDef->getFinished();
}
bool TowerEventManager::isSale() const {
    return isActive() && ServerTime::getTimestamp() > _activeEventDef->getFinished();
}
const StoryDef* TowerEventManager::getPrepared() const {
    int now = ServerTime::now();
    if (!isActive())
        for (const StoryDef* story : _core->getStoriesManager()->getStoryInstances())
            if (story->getTowerId() > 0 && story->getPrepare() <= now && now < story->getStarted()) return story;
    return nullptr;
}
int TowerEventManager::getTimeToStart() const {
    const StoryDef* next = getPrepared();
    return next ? next->getStarted() - ServerTime::now() : 0;
}

int TowerEventManager::getRemainingTime() const {
    const auto& tower = data().getTowerInstance();
    return tower ? std::max(0, tower->EndsAt - ServerTime::now()) : 0;
}

void TowerEventManager::eventFinished(int storyId) {
    if (_core->getLoadersManager()->getStoriesLoader()->getTowerId(storyId) < 1) return;
    // Who has looked at the best before sees now who they are in the end.
    if (storyId == _eventId && _loadRequests.contains(_leaderBoardId)) loadLeaderBoard(_leaderBoardId, true);
    auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    if (mine && mine->getMineLoader()->isTowerFloor() && isActive()) // else `EventEnd` sends him home
        _core->getPopupManager()->showDialogByPopupId(Popups::TowerEndedPopup);
}

// The player's tower

int TowerEventManager::getTowerId() const { return data().getTowerInstance() ? data().getTowerInstance()->TowerId : 0; }
int TowerEventManager::getCharacterId() const {
    return data().getTowerInstance() ? data().getTowerInstance()->CharacterId : 0;
}
int TowerEventManager::getTowerCharacter() const { return _core ? getCharacterId() : 0; }
int TowerEventManager::getMaxUnlockedFloor() const {
    return data().getTowerInstance() ? data().getTowerInstance()->MaxUnlockedFloor : 0;
}
void TowerEventManager::selectCharacter(int characterId) { data().selectCharacter(getTowerId(), characterId); }
bool TowerEventManager::hasCrownOnFloor(int floor, int crown) const { return data().hasCrownOnFloor(floor, crown); }
bool TowerEventManager::isFloorCompleted(int floor) const { return data().getNumberOfCrowns(floor) == 3; }

bool TowerEventManager::closes(int locationId) const {
    if (!_core) return false;
    LocationsLoaderCSV& mines = *_core->getLoadersManager()->getLocationLoader();
    int tower = mines.getTowerId(locationId), floor = mines.getTowerFloor(locationId);
    if (tower < 1) return false;
    bool isOpen = tower == getTowerId() && isActive() && !isFinished();
    return !isOpen || floor > getMaxUnlockedFloor() || isFloorCompleted(floor);
}

void TowerEventManager::setCrownToFloor(int floor, int crown, int locationId) {
    data().setCrownToFloor(floor, crown);
    if (crown == TowerEventDataManager::CROWN_EXIT) {
        data().acquireExitCrown(locationId);
        if (_core->getLoadersManager()->getTowersLoader()->getHighestFloorLevel(getTowerId()) > floor &&
            getMaxUnlockedFloor() <= floor) {
            data().unlockNextFloor();
            _scrollToUnlocked = true;
            _core->getTopMenu()->showTowerFloorUnlocked(floor + 1);
        }
    }
    _droppedCrowns.push_back(crown);
}

int TowerEventManager::getDroppedCrown() {
    if (_droppedCrowns.empty()) return 0;
    int crown = _droppedCrowns.back();
    _droppedCrowns.pop_back();
    return crown;
}

/// One crown lies hidden with a thing of its own; another is for who leaves nothing undug.
void TowerEventManager::heroActed(const HeroActed& event) {
    auto* mine = event.kind == HeroActed::dug && event.tile
                     ? dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent())
                     : nullptr;
    if (!mine || !mine->getMineLoader()->isTowerFloor()) return;
    MineLoader& loader = *mine->getMineLoader();
    auto holds = [&](const std::string& type, int id) {
        return std::ranges::any_of(event.tile->loot,
                                   [&](const Ref<Loot>& loot) { return loot->type == type && loot->id == id; });
    };
    if (holds(ItemType::TOKEN, ItemId::TOWER_CROWN2_TOKEN_ID) &&
        holds(ItemType::MATERIAL, ItemId::TOWER_MATERIAL_CROWN))
        setCrownToFloor(loader.getTowerFloor(), TowerEventDataManager::CROWN_VISIBLE);
    if (!loader.isMissingLastTileAtLastFloor()) return;
    event.tile->loot.push_back(make<Loot>(_core.get(), &loader, ItemId::TOWER_MATERIAL_CROWN, ItemType::MATERIAL, 1));
    setCrownToFloor(loader.getTowerFloor(), TowerEventDataManager::CROWN_CLEAR);
}

void TowerEventManager::towerCrownsChanged_handler(int change) {
    _core->getGameManagers()->getEventPassManager()->addProgress(change, _eventPassID);
}

// The best

void TowerEventManager::loadLeaderBoard(int id, bool force) {
    Request& state = _loadRequests[id];
    bool isTooSoon = state == NONE && Clock::sinceStart() < _failures[id].until;
    if (state == REQUESTING || isTooSoon || (state != NONE && !force)) return;
    state = REQUESTING;
    _core->getBackendManagers()->getServerApi()->getLeaderBoard(
        id, bind(this, [this, id](const Dynamic& reply) { parseLeaderBoard(id, reply); }),
        bind(this, [this, id](const std::string&, int code) { onLoadFailed(id, code); }));
}

void TowerEventManager::onLoadFailed(int id, int code) {
    constexpr double FIRST_PAUSE = 15, LONGEST_PAUSE = 900; // seconds; each is twice as long as the last
    _loadRequests[id] = code == ERROR_NOT_PARTICIPATE || code == ERROR_NOT_PLAYING ? NOT_PARTICIPATE : NONE;
    Failures& failures = _failures[id];
    failures.until = Clock::sinceStart() + std::min(LONGEST_PAUSE, FIRST_PAUSE * std::pow(2, failures.count++));
    LeaderbordLoaded.dispatch(id);
}

void TowerEventManager::parseLeaderBoard(int id, const Dynamic& reply) {
    if (readInt(reply["leaderboard_id"]) != id) return onLoadFailed(id, 0);
    _loadRequests[id] = DONE;
    _failures.erase(id);
    std::map<int, Ref<TowerLeaderBoardData>> places;
    for (const Dynamic& entry : readList(reply["progresses"])) {
        if (!entry.has("player_id")) continue;
        int position = readInt(entry["position"]);
        Ref<TowerLeaderBoardData>& place = places[position];
        if (!place) {
            place = make<TowerLeaderBoardData>();
            place->Order = position;
            place->Rewards = _core->getLoadersManager()->getLeaderBoardsLoader()->getRewards(
                id, position, _core->getDataManager()->getLastRegion());
        }
        TowerLeaderBoardPlayerData player{readText(entry["team_name"]),
                                          readText(entry["player_name"]),
                                          position,
                                          readInt(entry["progress"]),
                                          entry["is_reward_claimed"].toBool(),
                                          readText(entry["player_id"]) == Session::getUid()};
        place->Players.push_back(player);
        if (!player.IsMe) continue;
        if (player.RewardClaimed) setFinalRewardClaimed();
        else if (_rewardClaimed == UNDECIDED) _rewardClaimed = READY;
    }
    _leaderboards[id] = std::move(places);
    LeaderbordLoaded.dispatch(id);
}

const std::map<int, Ref<TowerLeaderBoardData>>* TowerEventManager::getLeaderBoardData(int id) const {
    auto found = _leaderboards.find(id);
    return found == _leaderboards.end() ? nullptr : &found->second;
}

bool TowerEventManager::isLeaderBoardMissing(int id) const {
    auto request = _loadRequests.find(id);
    return request == _loadRequests.end() || request->second == NONE || request->second == REQUESTING;
}

bool TowerEventManager::isFinalRewardReady() {
    if (!isSale()) return false;
    if (_rewardClaimed == UNDECIDED) loadLeaderBoard(_leaderBoardId);
    return _rewardClaimed == READY;
}

void TowerEventManager::setFinalRewardClaimed() {
    _rewardClaimed = CLAIMED;
    LeaderbordRewardClaimed.dispatch();
}
