/*
 * Runs an event in which the player gives one material for a contract and gets another in return.
 * `init` and the story signals keep the list of active contracts in step with the stories, and the
 * HUD button, the screens and most questions use the first active contract. Progress by region
 * comes from the server and is written into the contracts, which are looked up by id when a reply
 * arrives. The static objects near the top hook the event into the bottom menu and the HUD, and
 * find the manager through Core at each call. `init` must come first, as it sets the core that the
 * rest works with.
 */
#include "game/seasons/builder/BuilderEventManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/AchievementsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/templates/HostPopup.h"
#include "game/world/mine/BeaconScripts.h"
#include "game/world/mine/MineLoader.h"
#include <algorithm>

// Null while the core has no game managers, so whoever decides whether something is shown must
// test the result.
static BuilderEventManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getBuilderEventManager() : nullptr;
}

/// He digs in a mine of the event.
static bool isInItsMine(Core* core) {
    // Being in a mine is not enough: the event that the last mine's location belongs to must be
    // the one that is on now.
    BuilderEventManager* event = managerOf(*core);
    return event && event->isEventActive() && core->getActiveScreen() == ScreenType::MINE &&
           core->getLoadersManager()->getLocationLoader()->getEventId(core->getDataManager()->getLastMine()) ==
               event->getEventId();
}

/// There he buys for what his region gives in exchange.
static bool openItsShop(Core* core) {
    // This check also proves that there is a manager and an active event, which the unchecked
    // dereference below relies on. False means that no shop was opened.
    if (!isInItsMine(core)) return false;
    GlobalContract& contract = *managerOf(*core)->getFirstActiveContract();
    core->getPopupManager()->showDialogByPopupId(
        Popups::EventShopPopup,
        Dynamic::object(
            {{"eventId", contract.event_id},
             {"eventMaterialId", contract.getPlayersRegionContractStats().definition->change_material_id}}));
    return true;
}

// The event way has a condition of its own, and its `go` counts on that having held. The shop way
// has none and answers through the result of `openItsShop`. There is nothing to keep for the menu,
// hence the empty Ref.
static const BottomMenu::Guest ways([](BottomMenu& menu, Core*) {
    menu.addWay(BottomMenu::EVENT, {.isOpen = isInItsMine, .go = [](Core* core) {
                                        managerOf(*core)->openUI();
                                        return true;
                                    }});
    menu.addWay(BottomMenu::SHOP, {.go = openItsShop});
    return Ref<Object>();
});

// `isShown` tests the manager for null; the other functions use it untested, so they must be
// called only while the button may be shown. The text and the badge still test the contract.
static const HudButton::Register
    button({.name = "globalContractButton",
            .icon = "ico_builder",
            .isShown =
                [](Core& core) {
                    return core.getActiveScreen() == ScreenType::CAMP_UPPER && managerOf(core) &&
                           managerOf(core)->isEventActive();
                },
            .open = [](Core& core) { managerOf(core)->openUI(); },
            .getText =
                [](Core& core) {
                    GlobalContract* contract = managerOf(core)->getFirstActiveContract();
                    // A contract past its end but still in the list shows zero instead of a
                    // negative time.
                    return contract
                               ? LocalizationManager::formatTime(std::max(0, contract->getStoryRemainingTime()), 24)
                               : std::string();
                },
            .getBadge =
                [](Core& core) {
                    GlobalContract* contract = managerOf(core)->getFirstActiveContract();
                    // The badge is a mark, not a count: it is 1 however many exchanges the
                    // inventory would allow.
                    return contract && contract->canExchangeResources(*core.getInventoryManager()) ? 1 : 0;
                },
            .getIcon = [](Core& core) { return managerOf(core)->getHudIcon(); }});

GlobalContractsLoaderCSV& BuilderEventManager::table() const {
    return *_core->getLoadersManager()->getGlobalContractsLoader();
}

// Contracts come and go with their stories

void BuilderEventManager::init(Core* core) {
    _core = core;
    StoriesManager& stories = *core->getStoriesManager();
    // The loop takes in the stories that run already, and the signals handle those that start or
    // end later. Here the region comes from the story itself, in `storyStarted` from the player's
    // data.
    for (StoryDef* story : stories.getStoryInstances())
        if (story->isRunning(ServerTime::now()) && !story->waiting_for_start_quest)
            initEligibleContract(story->getId(), story->getSegmentedRegionId(), story->getFinished());
    stories.onStoryStart.add(bind(this, &BuilderEventManager::storyStarted));
    stories.onDeadlineStory.add(bind(this, &BuilderEventManager::storyEnded));
}

void BuilderEventManager::storyStarted(int eventId) {
    initEligibleContract(eventId, _core->getDataManager()->getLastRegion(),
                         _core->getStoriesManager()->getStoryFinished(eventId));
}

// The list's references go here, so a plain pointer from `getActiveContractByID` must not be kept
// across the end of a story.
void BuilderEventManager::storyEnded(int eventId) {
    std::erase_if(_activeContracts,
                  [eventId](const Ref<GlobalContract>& contract) { return contract->event_id == eventId; });
}

// A contract is added if the event has one, it is not active yet and the player's region takes
// part in it; otherwise nothing happens.
void BuilderEventManager::initEligibleContract(int eventId, int regionId, int eventFinished) {
    int id = table().getGlobalContractIdForEventID(eventId);
    // An id of 0 means that the event has no contract. A contract that is already active stays as
    // it is, with the progress it has.
    if (!id || std::any_of(_activeContracts.begin(), _activeContracts.end(),
                           [id](const auto& contract) { return contract->def_id == id; }))
        return;
    GlobalContractRegions regions = table().getRegions(id);
    // The steps below read the definition for the player's region, so a region without one must be
    // turned away here.
    if (std::none_of(regions->begin(), regions->end(),
                     [regionId](const auto& region) { return region.region_id == regionId; }))
        return;
    _activeContracts.push_back(make<GlobalContract>(id, regionId, eventId, eventFinished, regions));
    GlobalContractRegionStats& mine = _activeContracts.back()->getPlayersRegionContractStats();
    // Both lookups scan whole tables, so their results are stored with the region's stats.
    mine.personalAchievementId = getAchievementForMaterial(mine.definition->change_material_id);
    mine.ticketQuestId = getTicketQuest(mine.definition->ticket_material_id);
    // The contract must be in the list before this call, as the reply finds it there by its id.
    refreshContractProgress(id);
}

/// It counts what he got for his gifts.
int BuilderEventManager::getAchievementForMaterial(int materialId) const {
    AchievementsLoaderCSV& achievements = *_core->getLoadersManager()->getAchievementsLoader();
    std::vector<int> ids = achievements.getKeys();
    // Goes from the last key to the first: if the keys 3 and 8 both count this material, in that
    // order, the answer is 8. If none does, the 0 later means that there is no achievement to
    // reward.
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
        if (achievements.getType(*id) == ItemType::MATERIAL && achievements.getObjectId(*id) == materialId) return *id;
    MurroError::warning("GlobalContractsManager.getAchievementForMaterial",
                        "Achievement for material " + formatNumber(materialId) + " not found");
    return 0;
}

// Walks quests, their steps and the objectives of each step, and returns the first quest that asks
// for the material, or 0 if there is none.
int BuilderEventManager::getTicketQuest(int materialId) const {
    QuestsLoaderCSV& quests = *_core->getLoadersManager()->getQuestsLoader();
    for (int quest : quests.getKeys())
        for (int step : quests.getSteps(quest))
            for (int objective : quests.steps().getObjectives(step))
                if (quests.objectives().getObjectType(objective) == ItemType::MATERIAL &&
                    quests.objectives().getObjectId(objective) == materialId)
                    return quest;
    return 0;
}

// Questions

GlobalContract* BuilderEventManager::getActiveContractByID(int id) const {
    // A null result is normal for callers: a server reply or a gift can name a contract whose
    // story has just ended.
    for (const Ref<GlobalContract>& contract : _activeContracts)
        if (contract->def_id == id) return contract;
    MurroError::warning("GlobalConctractsManager.getActiveContractByID",
                        "Contract not found by id: " + formatNumber(id) +
                            " We have number of contracts: " + formatNumber(double(_activeContracts.size())));
    return nullptr;
}

std::string BuilderEventManager::getNameLoc() const {
    return isEventActive() ? table().getNameLoc(getFirstActiveContract()->def_id) : "";
}

std::string BuilderEventManager::getHudIcon() const {
    return isEventActive() ? table().getHudIcon(getFirstActiveContract()->def_id) : "";
}

void BuilderEventManager::openUI() {
    if (isEventActive()) _core->showScreen(ScreenType::BUILDER_EVENT_SCREEN, Dynamic::object());
}

bool BuilderEventManager::openOwnScreen(int eventId) {
    // Zero stands for whichever event is on; the id of another event is refused, and nothing
    // opens.
    if (eventId && eventId != getEventId()) return false;
    openUI();
    return true;
}

// The visit is taken only if the event is active and this character is the one named for the
// player's region.
bool BuilderEventManager::receive(int npcId) {
    if (!isEventActive() || getFirstActiveContract()->getPlayersRegionContractStats().definition->npc_id != npcId)
        return false;
    openUI();
    return true;
}

void BuilderEventManager::openGates(MineLoader* mine) {
    if (!isEventActive() ||
        getFirstActiveContract()->getPlayersRegionContractStats().definition->location_id != mine->getMineId())
        return;
    // The beacon depends on the level reached, so the progress is fetched first and the check runs
    // when the reply has been written into the contract.
    refreshContractProgress(
        getFirstActiveContract()->def_id, bind(mine, [this, mine] {
            // The event may have ended while the request was under way. For the same reason the
            // contract is fetched again here and not carried over from the call.
            if (!isEventActive()) return;
            const GlobalContractRegionStats& own = getFirstActiveContract()->getPlayersRegionContractStats();
            mine->getScripts().checkContractBeacon(getFirstActiveContract()->def_id, own.definition->levels, own.level);
        }));
}

// Returns the first reward of the given level that is a token of this event and meant for the
// player's region. It is empty without a contract, an achievement or such a reward.
std::optional<ItemDef> BuilderEventManager::getTokenRewardForAchievementLevel(int level) {
    GlobalContract* contract = getFirstActiveContract();
    if (!contract || !contract->getPlayersRegionContractStats().personalAchievementId) return {};
    for (const AchievementLevelDef& def : *_core->getLoadersManager()->getAchievementsLoader()->getLevels(
             contract->getPlayersRegionContractStats().personalAchievementId))
        for (const ItemDef& reward : def.rewards) {
            // A reward with region 0 is for everybody; one with region 2 counts only if the
            // player's last region is 2.
            bool isHis = !reward.region_id || reward.region_id == _core->getDataManager()->getLastRegion();
            bool isKey = reward.type == ItemType::TOKEN && isHis;
            if (def.level_id == level && isKey &&
                _core->getLoadersManager()->getTokensLoader()->getEventId(reward.object_id) == contract->event_id)
                return reward;
        }
    return {};
}

// Gifts

bool BuilderEventManager::exchangeContractMaterial(int contractId, int amount) {
    auto refuse = [](const std::string& why) {
        MurroError::info("GlobalContractManager.exchangeContractMaterial()", why);
        return false;
    };
    std::string forContract = formatNumber(amount) + " for contract " + formatNumber(contractId);
    GlobalContract* contract = getActiveContractByID(contractId);
    if (!contract) return false; // it has just ended
    const GlobalContractRegionDef& mine = *contract->getPlayersRegionContractStats().definition;
    InventoryManager& inventory = *_core->getInventoryManager();
    // One call gives exactly one stack; a multiple of it is refused too.
    if (amount != mine.change_stack) return refuse("Amount is not stack size " + forContract);
    if (!inventory.hasItem(ItemType::MATERIAL, mine.material_id, amount))
        return refuse("player does not have enough material " + forContract);
    _core->getDataManager()->addContractMaterial(contractId, amount);
    inventory.addItem(ItemType::MATERIAL, mine.change_material_id, amount * mine.change_rate);
    inventory.addMechanicToken(ItemType::MECHANIC_TOKEN_ADD_CONTRACT_MATERIAL);
    // The result of the whole exchange is that of the removal, which `hasItem` above has prepared
    // for.
    return inventory.removeItem(ItemType::MATERIAL, mine.material_id, amount);
}

// The server

void BuilderEventManager::refreshContractProgress(int contractId, const Callback<>& callback) {
    _core->getBackendManagers()->getServerApi()->getGlobalContractProgress(
        contractId, bind(this, [this, callback](const Dynamic& reply) {
            // The order matters: the callback, such as the one in `openGates`, reads the levels
            // that this line has just written.
            updateGlobalContractProgress(reply);
            callback();
        }));
}

void BuilderEventManager::updateGlobalContractProgress(const Dynamic& reply) {
    // One reply may hold several regions and contracts. Records for a contract that is not active,
    // or without a region or progress, are skipped; the time of completion is not required.
    for (const Dynamic& record : readList(reply["records"]))
        if (GlobalContract* contract = getActiveContractByID(readInt(record["global_contract_id"]));
            contract && record.has("region_id") && record.has("progress"))
            contract->setRegionProgress(readInt(record["region_id"]), readInt(record["progress"]),
                                        readInt(record["completed_at"]));
}

void BuilderEventManager::refreshGlobalContractStats() {
    if (isEventActive())
        _core->getBackendManagers()->getServerApi()->getGlobalContractStats(
            getFirstActiveContract()->def_id, bind(this, &BuilderEventManager::parseGlobalContractStats));
}

void BuilderEventManager::parseGlobalContractStats(const Dynamic& reply) {
    // The event may have ended before the reply came, and then there is no contract to write to.
    if (!isEventActive()) return;
    // Stays -1 if no record has a rank, which keeps "no rank" apart from a real 0.
    int percent = -1;
    for (const Dynamic& record : readList(reply["records"]))
        if (!readText(record["rank"]).empty()) percent = 100 - std::clamp(readInt(record["rank"]), 0, 100);
    getFirstActiveContract()->setMyDonatePercentInTop(percent);
}

void BuilderEventManager::dispose_protected() {
    // The contracts are let go before the base class disposes the rest of the manager.
    _activeContracts.clear();
    GameManagerInstance::dispose_protected();
}
