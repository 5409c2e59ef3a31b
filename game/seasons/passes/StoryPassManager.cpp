#include "game/seasons/passes/StoryPassManager.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TilesLoaderCSV.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/passes/StoryPassDataManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/mine/Loot.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineScreen.h"
#include <algorithm>

static constexpr int PREPARED = 86400; // seconds before its start a pass is known

int StoryPassInstance::getRemainingTime() const {
    return std::max(0, roundHalfUp(getEndAt() - ServerTime::getTimestamp()));
}

void StoryPassInstance::confirmPassRewardOnBackend(int clientSeed) {
    const PassMilestoneDef& chest = *getRecurrentLevel();
    _core->getDataManager()->getStoryPassDataManager()->claimReward(getPassId(), chest.rewards[0].rowId,
                                                                    chest.premium_def_id, clientSeed);
}

// Start: what the profile says, then what the calendar does

void StoryPassManager::init(Core* core) {
    _core = core;
    core->getInventoryManager()->onItemsChanged.add(bind(this, &StoryPassManager::itemChanged));
    core->getEventAggregator()->Register<HeroActed>(bind(this, &StoryPassManager::heroActed));
    core->getScreenManager()->onScreenChanged.add(bind(this, &StoryPassManager::screenChanged));
    GamePassEventLoaderCSV& calendar = *core->getLoadersManager()->getGamePassEventLoader();
    int known = 0;
    if (const auto& pass = core->getDataManager()->getStoryPassDataManager()->getPass()) {
        int id = calendar.getIdByPassId(pass->passId);
        if (id && ServerTime::now() < calendar.getEnd(id)) {
            known = id;
            if (isReady(calendar.getRequirementQuestId(id)))
                createInstance(pass->passId, calendar.getEnd(id), pass->regionId, pass->progress, pass->claimedRewards);
        }
    }
    for (int id : calendar.getKeys()) {
        Planned planned{id, calendar.getGamePassId(id), calendar.getStart(id), calendar.getEnd(id),
                        calendar.getRequirementQuestId(id)};
        if (id == known || ServerTime::now() >= planned.end || planned.start - PREPARED >= ServerTime::now()) continue;
        if (planned.start <= ServerTime::now() && isReady(planned.requirementQuestId)) start(planned);
        else _availableGamePassEvents.push_back(planned);
    }
    tellOthers();
}

bool StoryPassManager::isReady(int quest) const {
    return quest < 1 || _core->getQuestManager()->isQuestFinished(quest);
}

void StoryPassManager::start(const Planned& planned) {
    createInstance(planned.passId, planned.end, _core->getDataManager()->getLastRegion(), 0, {});
    _core->getDataManager()->getStoryPassDataManager()->activate(planned.passId);
}

/// Both tracks become one list: each level has the free reward and the bought one of the region in which he began.
void StoryPassManager::createInstance(int passId, int endAt, int regionId, int progress,
                                      const std::map<int, std::vector<int>>& claimed) {
    GamePassLoaderCSV& table = *_core->getLoadersManager()->getGamePassLoader();
    std::optional<GamePassRowDef> free = table.getRow(passId, false), premium = table.getRow(passId, true);
    std::vector<PassMilestoneDef> levels;
    auto countClaims = [&](PassMilestoneDef& level, const GamePassRowDef& row) {
        auto found = claimed.find(row.Id);
        int times = found == claimed.end() ? 0 : int(std::ranges::count(found->second, level.def_id));
        for (PassMilestoneRewardDef& reward : level.rewards) reward.claimed = times;
    };
    for (PassMilestoneDef bought : premium ? premium->Milestones : std::vector<PassMilestoneDef>()) {
        if (bought.region_id != regionId && bought.region_id != 0) continue;
        countClaims(bought, *premium);
        bought.premium_def_id = bought.def_id;
        for (PassMilestoneDef level : free ? free->Milestones : std::vector<PassMilestoneDef>()) {
            if (level.order_id != bought.order_id || level.region_id != bought.region_id) continue;
            countClaims(level, *free);
            bought.free_def_id = level.def_id;
            bought.rewards.insert(bought.rewards.begin(), level.rewards.begin(), level.rewards.end());
            break;
        }
        levels.push_back(bought);
    }
    Ref<StoryPassInstance> pass =
        make<StoryPassInstance>(_core.get(), passId, endAt, regionId, onProgressChanged, onPassPremiumBought);
    _activePassList.push_back(pass);
    pass->setData(levels, table.getSpeedBonus(passId));
    pass->setProgressAndPremium(progress, premium && claimed.contains(premium->Id));
}

void StoryPassManager::tellOthers() {
    auto changed = bind(this, [] { CampGuest::onChanged.dispatch(); });
    onPassStarted.add(changed);
    onPassEnded.add(changed);
    onProgressChanged.add(changed);
}

CampGuest::StoryPass StoryPassManager::getStoryPass() {
    PassInstance* pass = getPassById(0);
    if (!pass) return {};
    auto [done, needed] = pass->getWayToReward();
    return {!isPassFinished(),
            isPassFinished(),
            getActiveRemainingTime(),
            pass->getNumberOfUnclaimedRewards(),
            pass->getRewardProgress(),
            done,
            needed};
}

// Beginnings and ends

void StoryPassManager::update() {
    for (size_t i = 0; i < _activePassList.size();) {
        Ref<PassInstance> pass = _activePassList[i];
        if (ServerTime::now() < pass->getEndAt()) {
            ++i;
            continue;
        }
        _activePassList.erase(_activePassList.begin() + long(i));
        _finishedPassList.push_back(pass);
        onPassEnded.dispatch(pass->getPassId());
        passEnded();
    }
    for (size_t i = 0; i < _availableGamePassEvents.size();) {
        Planned planned = _availableGamePassEvents[i];
        if (ServerTime::now() < planned.start || ServerTime::now() >= planned.end ||
            !isReady(planned.requirementQuestId)) {
            ++i;
            continue;
        }
        _availableGamePassEvents.erase(_availableGamePassEvents.begin() + long(i));
        start(planned);
        onPassStarted.dispatch(planned.passId);
    }
}

void StoryPassManager::passEnded() {
    _showEndedPopup = true;
    std::string screen = _core->getActiveScreen();
    auto* mine = screen == ScreenType::MINE
                     ? dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent())
                     : nullptr;
    if (screen == ScreenType::CAMP_UPPER || (mine && mine->getMineLoader()->isStoryPass()))
        _core->getPopupManager()->showDialogByPopupId(Popups::StoryPassEndedPopup, Dynamic::object(),
                                                      {.multiInstance = false});
    else if (screen == ScreenType::STORYPASS_SCREEN) _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
}

/// Who was elsewhere reads it when he comes home, also from a screen that lay over the camp.
void StoryPassManager::screenChanged() {
    if (_showEndedPopup && _core->getActiveScreen() == ScreenType::CAMP_UPPER)
        _core->getPopupManager()->showDialogByPopupId(Popups::StoryPassEndedPopup, Dynamic::object(),
                                                      {.multiInstance = false});
}

// Questions

int StoryPassManager::getFirstPassId() const { return getStoryPassId(); }

int StoryPassManager::getStoryPassId(bool includeFinished, bool includePrepared) const {
    if (!_activePassList.empty()) return _activePassList[0]->getPassId();
    if (includeFinished && !_finishedPassList.empty()) return _finishedPassList[0]->getPassId();
    return includePrepared && !_availableGamePassEvents.empty() ? _availableGamePassEvents[0].passId : 0;
}

std::optional<ItemDef> StoryPassManager::getCollectItem(bool includePrepared) const {
    int region =
            _activePassList.empty() ? _core->getDataManager()->getLastRegion() : _activePassList[0]->getStartedRegion(),
        pass = getStoryPassId(false, includePrepared);
    return pass ? _core->getLoadersManager()->getGamePassLoader()->getCollectItem(pass, region) : std::nullopt;
}

std::optional<ItemDef> StoryPassManager::getThingToDigFor() const {
    return _core ? getCollectItem(true) : std::nullopt;
}

int StoryPassManager::getActiveRemainingTime() const {
    return _activePassList.empty() ? 0 : _activePassList[0]->getRemainingTime();
}

// What it counts

/// Each tile of the story's mines holds as many pieces as its first kind takes energy in that mine's region.
void StoryPassManager::heroActed(const HeroActed& event) {
    if (event.kind != HeroActed::dug || !event.tile || !isAnyPassActive()) return;
    auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    std::optional<ItemDef> item = mine && mine->getMineLoader()->isStoryPass() ? getCollectItem() : std::nullopt;
    if (!item) return;
    LoadersManager& tables = *_core->getLoadersManager();
    int region = tables.getLocationLoader()->getRegionId(mine->getMineLoader()->getMineId()),
        kind = event.tile->getOriginalTileId(),
        amount = kind > 0 ? tables.getTilesLoader()->getStamina(
                                tables.getTilesLoader()->getOverridenTileIdForRegion(kind, region))
                          : 0;
    if (amount < 1) return;
    Ref<Loot> loot = make<Loot>(_core.get(), mine->getMineLoader(), item->object_id, item->type, amount);
    loot->dontDouble = true;
    event.tile->loot.push_back(loot);
}

void StoryPassManager::itemChanged(const std::string& itemType, int itemId, int change) {
    std::optional<ItemDef> item = isAnyPassActive() ? getCollectItem() : std::nullopt;
    if (item && item->type == itemType && item->object_id == itemId) addProgress(change, getStoryPassId(false));
}
