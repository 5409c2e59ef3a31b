#include "desk/server/Ledger.h"
#include "base/Clock.h"
#include "engine/Engine.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "game/seasons/daily/DailyTasksTaskManager.h"
#include "game/seasons/passes/EventPassManager.h"
#include "game/seasons/passes/StoryPassManager.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/museum/AchievementManager.h"
#include <cmath>

static constexpr double INTERVAL = 100; // milliseconds

static int find(const std::map<std::pair<std::string, int>, int>& amounts, const std::pair<std::string, int>& item) {
    auto found = amounts.find(item);
    return found != amounts.end() ? found->second : 0;
}

Ledger::Ledger(InventoryManager* inventory, EnergyManagers* energy, DataManager* dataManager)
    : _inventory(inventory), _energy(energy), _dataManager(dataManager) {
    dataManager->onPacketLeaves.add(bind(this, &Ledger::report));
    Core::instance->getOwedRewards()->onOwed.add(bind(this, &Ledger::seeToPacket));
    auto vitals = [this] { _vitals = true; };
    inventory->onItemsChanged.add(bind(this, [this](const std::string& type, int id, int) {
        seeToPacket();
        _changed.emplace(type, id);
    }));
    inventory->onXpChanged.add(bind(this, &Ledger::seeToPacket));
    inventory->onXpChanged.add(bind(this, vitals));
    inventory->onSpeedupChanged.add(bind(this, vitals));
    inventory->onPassiveEffectsChanged.add(bind(this, [this] {
        for (const auto& [id, level] : _inventory->getPassiveEffects())
            _changed.emplace("passive_effect_extension", id);
    }));
    energy->onEnergyChanged.add(
        bind(this, [this](int kind, bool cycle) { _vitals |= kind == EnergyManagers::STAMINA && !cycle; }));
}

/// What he takes from a chest is told by nothing else, and would be lost with the game for as long as he does nothing.
void Ledger::seeToPacket() {
    if (!std::exchange(_isPacketDue, true) && _dataManager)
        _dataManager->addTask(DataStackTask("desk_goods_changed")); // not quiet: he would miss it
}

std::string Ledger::ownedSkins() const {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    std::string ids;
    if (managers && managers->getMurroSkinManager())
        for (const ShopItemStruct& skin : managers->getMurroSkinManager()->getOwnedSkinsAsShopStruct())
            ids += (ids.empty() ? "" : ",") + std::to_string(skin.id);
    for (const auto& [item, amount] : _owed)
        if (item.first == ItemType::MURRO_SKIN) ids += (ids.empty() ? "" : ",") + std::to_string(item.second);
    return ids;
}

std::string Ledger::placedBuildings() const {
    std::string list;
    for (const Ref<CampBuilding>& building : _inventory->getCampBuildings()) {
        list += std::to_string(building->instanceId) + ":" + std::to_string(building->def_id);
        for (int state : {CampBuilding::CAMP_STATE_1, CampBuilding::CAMP_STATE_2}) {
            int line = building->getLineId(state), slot = building->getSlot(state);
            if (building->hasCampState(state) && line % 2)
                slot = InventoryManager::DEBRIS_SLOTS_PER_LINE - slot - building->columns;
            list += ":" + std::to_string(_inventory->getActiveBuildlineId(line)) + ":" + std::to_string(slot);
        }
        list += ",";
    }
    return list;
}

/// Where the buildings stand, how many slots of each line are open, and how far down the rope leads.
void Ledger::reportCamp() {
    std::string buildings = placedBuildings();
    const std::vector<int>& open = _inventory->getDebrisInstance();
    int rope = _inventory->getRopeId() + getOwed(ItemType::ROPE, 1);
    bool isFirst = _openSlots.empty(), changed = buildings != _buildings || open != _openSlots || rope != _rope;
    _buildings = buildings;
    _openSlots = open;
    _rope = rope;
    if (isFirst || !changed) return;
    std::string slots;
    for (int count : open) slots += std::to_string(count) + ",";
    _dataManager->addTask(DataStackTask("desk_camp")
                              .quiet()
                              .element("buildings", buildings)
                              .element("open", slots)
                              .element("max_build", _inventory->getMaxBuild())
                              .element("rope", rope),
                          SendTime::UNSCHEDULED);
}

/// What is made where, until when: the server knows no recipes.
void Ledger::reportProduction() {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    ProductionManager* production = managers ? managers->getProductionManager() : nullptr;
    if (!production) return;
    std::string places, learned;
    for (const std::string& kind : ProductionManager::PROD_TYPES) {
        for (const Ref<ProductionSlot>& slot : production->getSlots(kind)) {
            if (ProductionState::getPriority(slot->getState()) <
                ProductionState::getPriority(ProductionState::STATE_IDLE))
                continue;
            places += kind + ":" + std::to_string(slot->getItemId()) + ":" +
                      std::to_string(int64_t(slot->isIdle() ? 0 : slot->getArrival())) + ":" +
                      std::to_string(slot->getUnloaded()) + ",";
        }
        for (const Ref<ProductionItemDef>& item : production->getItems(kind))
            if (!item->isInactive() &&
                !production->getLoadersManager()->getProductionLoader()->getUnlocked(item->getDefId()))
                learned += kind + ":" + std::to_string(item->getDefId()) + ",";
    }
    std::string before = std::exchange(_production, places + learned);
    if (!before.empty() && before != _production)
        _dataManager->addTask(
            DataStackTask("desk_production").quiet().element("places", places).element("learned", learned),
            SendTime::UNSCHEDULED);
}

/// The whole campaign: the server hands out no tasks.
void Ledger::reportTeamChest() {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    TeamChestManager* chest = managers ? managers->getTeamChestManager() : nullptr;
    if (!chest) return;
    if (!chest->getTaskManager()) return void(_teamChest = "no team"); // whoever joins one begins to be reported
    Dynamic tasks = Dynamic::array();
    for (const TaskDef& task : chest->getTaskManager()->getTasks())
        tasks.push(Dynamic::object({{"def_id", task.def_id}, {"id", task.def_id}, {"progress", int(task.progress)}}));
    std::string state = std::to_string(chest->getMapTokens()) + tasks.toJson(),
                before = std::exchange(_teamChest, state);
    if (!before.empty() && before != state)
        _dataManager->addTask(DataStackTask("desk_team_chest")
                                  .quiet()
                                  .element("map_tokens", chest->getMapTokens())
                                  .element("tasks", tasks.toJson()),
                              SendTime::UNSCHEDULED);
}

void Ledger::reportDailyTasks() {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    DailyTasksManager* daily = managers ? managers->getDailyTasksManager() : nullptr;
    if (!daily) return;
    std::string claimed;
    for (int id : daily->getClaimedRewards()) claimed += (claimed.empty() ? "" : ",") + std::to_string(id);
    Dynamic tasks = Dynamic::array();
    if (daily->isRunning())
        for (const std::vector<TaskDef>* list :
             {&daily->getTasksTaskManager()->getTasks(), &daily->getTasksTaskManager()->getCompletedTasks()})
            for (const TaskDef& task : *list)
                tasks.push(Dynamic::object({{"def_id", task.def_id},
                                            {"progress", int(task.progress)},
                                            {"created_at", task.created_at},
                                            {"completed_at", task.completed_at}}));
    std::string state = Dynamic::object({{"def_id", daily->getDailyTaskId()},
                                         {"tokens", daily->getTokenAmount()},
                                         {"claimed_rewards", claimed},
                                         {"tasks", tasks}})
                            .toJson();
    std::string before = std::exchange(_dailyTasks, state);
    // The last open task may have fallen away during the login.
    bool endedAtLogin =
        before.empty() && !daily->isRunning() && _dataManager->getMainXml()["daily_task"]["def_id"].toInt();
    if (endedAtLogin || (!before.empty() && before != state))
        _dataManager->addTask(DataStackTask("desk_daily_tasks").quiet().element("state", state), SendTime::UNSCHEDULED);
}

/// Each as "id:level:progress:confirmed:done,".
void Ledger::reportAchievements() {
    AchievementManager* manager = Core::instance ? Core::instance->getAchievementManager() : nullptr;
    if (!manager) return;
    std::string list;
    for (const auto& [id, achievement] : manager->getItems())
        if (achievement.getProgress() || achievement.getLevel() > 1 || achievement.isCompleted())
            list += std::to_string(id) + ":" + std::to_string(achievement.getLevel()) + ":" +
                    std::to_string(achievement.getProgress()) + ":" + std::to_string(achievement.isConfirmed()) + ":" +
                    std::to_string(achievement.isCompleted()) + ",";
    if (std::exchange(_achievements, list) != list)
        _dataManager->addTask(DataStackTask("desk_achievements").quiet().element("list", list), SendTime::UNSCHEDULED);
}

/// How far the objectives are: the steps themselves the game tells.
void Ledger::reportQuests() {
    QuestManager* quests = Core::instance ? Core::instance->getQuestManager() : nullptr;
    if (!quests || !_dataManager) return;
    Dynamic list = Dynamic::array();
    for (const Ref<QuestDef>& quest : quests->getActiveQuests()) {
        Dynamic objectives = Dynamic::array();
        for (const ObjectiveInstance& objective : quest->getObjectives())
            if (objective.progress)
                objectives.push(
                    Dynamic::object({{"obj_id", objective.objective_id}, {"progress", objective.progress}}));
        list.push(Dynamic::object(
            {{"def_id", quest->getDefId()}, {"step", quest->getStepOrder()}, {"objectives", objectives}}));
    }
    std::string now = list.toJson(), finished;
    int region = 0;
    for (int id : quests->getFinishedQuests()) {
        finished += (finished.empty() ? "" : ",") + std::to_string(id);
        if (int next = quests->getTable().getReqion(id)) region = next;
    }
    std::string before = std::exchange(_quests, now + finished); // one may begin and end at once
    if (before.empty() || before == _quests) return;
    _dataManager->addTask(DataStackTask("desk_quests")
                              .quiet()
                              .element("active", now)
                              .element("finished", finished)
                              .element("region", region),
                          SendTime::UNSCHEDULED);
}

/// The numbers of the levels whose reward was taken, as often as it was.
static Dynamic claimedLevels(PassInstance& pass, bool premium, int PassMilestoneDef::*number) {
    Dynamic list = Dynamic::array();
    for (const PassMilestoneDef& level : pass.getMilestones())
        for (const PassMilestoneRewardDef& reward : level.rewards)
            for (int i = 0; reward.premium == premium && i < reward.claimed; ++i) list.push(level.*number);
    return list;
}

Dynamic Ledger::eventPasses() const {
    Dynamic passes = Dynamic::array();
    EventPassManager* manager =
        Core::instance->getGameManagers() ? Core::instance->getGameManagers()->getEventPassManager() : nullptr;
    if (!manager) return passes;
    for (PassInstance* pass : manager->getAllInstances()) {
        int event = manager->getEventId(pass->getPassId()),
            owed = manager->isActivePassAndCorrectXPEvent(event) ? getOwed(ItemType::EVENTPASS_XP, event) : 0;
        passes.push(
            Dynamic::object({{"eventpass_id", pass->getPassId()},
                             {"eventpass_xp", pass->getCurrentProgress() + owed},
                             {"eventpass_premium", int(pass->isPremium())},
                             {"eventpass_rewards", claimedLevels(*pass, false, &PassMilestoneDef::order_id)},
                             {"eventpass_rewards_premium", claimedLevels(*pass, true, &PassMilestoneDef::order_id)}}));
    }
    return passes;
}

/// Who has a record of the premium track has bought it.
Dynamic Ledger::storyPass() const {
    StoryPassManager* manager =
        Core::instance->getGameManagers() ? Core::instance->getGameManagers()->getStoryPassManager() : nullptr;
    PassInstance* pass = manager ? manager->getPassById(0) : nullptr;
    if (!pass) return Dynamic::array();
    GamePassLoaderCSV& table = *Core::instance->getLoadersManager()->getGamePassLoader();
    Dynamic rows = Dynamic::array();
    for (bool premium : {false, true}) {
        std::optional<GamePassRowDef> row = table.getRow(pass->getPassId(), premium);
        if (row && (!premium || pass->isPremium()))
            rows.push(Dynamic::object({{"game_pass_row_id", row->Id},
                                       {"claimed_rewards", claimedLevels(*pass, premium,
                                                                         premium ? &PassMilestoneDef::premium_def_id
                                                                                 : &PassMilestoneDef::free_def_id)}}));
    }
    return Dynamic::object({{"id", pass->getPassId()},
                            {"region_id", pass->getStartedRegion()},
                            {"progress", pass->getCurrentProgress()},
                            {"rows", rows}});
}

/// Events that were bought run in the player's own time; in each he has the rewards of one region.
void Ledger::reportEvents() {
    StoriesManager* stories = Core::instance ? Core::instance->getStoriesManager() : nullptr;
    if (!stories || !_dataManager) return;
    Dynamic bought = Dynamic::array(), regions = Dynamic::array();
    for (StoryDef* story : stories->getStoryInstances()) {
        if (story->isPremium())
            bought.push(Dynamic::object({{"event", Dynamic::object({{"def_id", story->getId()},
                                                                    {"eventpass_id", story->getEventPassId()},
                                                                    {"crafting_event_id", story->getCraftingEventId()},
                                                                    {"cooking_event_id", story->getCookingEventId()},
                                                                    {"tutorial_event_id", story->getTutorialEventId()},
                                                                    {"tower_event_id", story->getTowerId()},
                                                                    {"started", story->getStarted()},
                                                                    {"finished", story->getFinished()}})}}));
        if (story->getSegmentedRegionId())
            regions.push(Dynamic::object({{"event_id", story->getId()}, {"region_id", story->getSegmentedRegionId()}}));
    }
    std::string state = Dynamic::object({{"events", bought},
                                         {"events_region", Dynamic::object({{"item", regions}})},
                                         {"event_pass", eventPasses()},
                                         {"game_pass", storyPass()}})
                            .toJson(),
                before = std::exchange(_events, state);
    bool isNews = before != state && (!before.empty() || bought.size() || regions.size());
    if (isNews)
        _dataManager->addTask(DataStackTask("desk_events").quiet().element("state", state), SendTime::UNSCHEDULED);
}

/// His tower, and the energy for it as it was last spent or given.
void Ledger::reportTower() {
    GameManagers* managers = Core::instance ? Core::instance->getGameManagers() : nullptr;
    const auto* tower = _dataManager && managers && managers->getTowerEventManager()
                            ? &_dataManager->getTowerEventDataManager()->getTowerInstance()
                            : nullptr;
    if (!tower || !*tower) return;
    Dynamic floors = Dynamic::array();
    for (int floor = 1; floor <= (*tower)->MaxUnlockedFloor; ++floor) {
        Dynamic record = Dynamic::object({{"floor_level", floor}});
        for (const auto& [crown, key] : {std::pair(1, "exit_point_flag_acquired_at"),
                                         {2, "hidden_flag_acquired_at"},
                                         {3, "full_clear_flag_acquired_at"}})
            if (_dataManager->getTowerEventDataManager()->hasCrownOnFloor(floor, crown)) record.set(key, 1);
        floors.push(record);
    }
    constexpr int KIND = EnergyManagers::TOWER_ENERGY;
    Dynamic energy =
        Dynamic::object({{"energy_id", KIND},
                         {"amount", std::floor(_energy->getCurrentEnergy(KIND)) + getOwed(ItemType::ENERGY, KIND)},
                         {"capacity", _energy->getMaxEnergy(KIND)},
                         {"regen", _energy->getEnergyRegen(KIND)},
                         {"remainder", 0}});
    std::string state = Dynamic::object({{"tower_id", (*tower)->TowerId},
                                         {"ends_at", (*tower)->EndsAt},
                                         {"activated_at", (*tower)->ActivatedAt},
                                         {"selected_character_id", (*tower)->CharacterId},
                                         {"unlocked_tower_floors", floors},
                                         {"energy", energy}})
                            .toJson();
    if (std::exchange(_tower, state) != state)
        _dataManager->addTask(DataStackTask("desk_tower")
                                  .quiet()
                                  .element("state", state)
                                  .element("at", std::floor(ServerTime::getTimestamp())),
                              SendTime::UNSCHEDULED);
}

/// Bought gems, and what open popups hand over: his already, though he hasn't taken it yet. Whoever goes on with another
/// device finds it there.
Ledger::Amounts Ledger::getOwed() const {
    Amounts owed;
    Core* core = Core::instance;
    if (!core) return owed;
    if (int gems = core->getPurchaseGrant()->gemsFromPayments) owed[{ItemType::MATERIAL, ItemId::ITEM_GEM}] = gems;
    GameManagers* managers = core->getGameManagers();
    MurroSkinManager* skins = managers ? managers->getMurroSkinManager() : nullptr;
    for (const ItemDef& item : core->getOwedRewards()->getCounted()) {
        std::pair thing(item.type, item.object_id);
        bool isSecond = item.type == ItemType::MURRO_SKIN &&
                        (owed.contains(thing) || (skins && skins->isSkinOwned(item.object_id)));
        if (isSecond) owed[{ItemType::MATERIAL, ItemId::ITEM_GEM}] += MurroSkinManager::GEMS_FOR_SECOND;
        else owed[thing] += item.amount;
    }
    return owed;
}

int Ledger::getOwed(const std::string& type, int id) const { return find(_owed, {type, id}); }

/// By piece, as `InventoryManager::addReward` does.
static bool isCounted(const std::string& type) {
    static const std::set<std::string> OTHERS = {ItemType::ROPE,        ItemType::SYSTEM,
                                                 ItemType::ENERGY,      ItemType::ENERGY_REGEN_INCREASE,
                                                 ItemType::MURRO_SKIN,  ItemType::ENERGY_CAPACITY_INCREASE,
                                                 ItemType::EVENTPASS_XP};
    return !OTHERS.contains(type);
}

void Ledger::report() {
    _isPacketDue = false;
    Amounts former = std::exchange(_owed, getOwed());
    reportQuests();
    reportTower();
    reportEvents();
    if (_inventory && _dataManager) {
        reportAchievements();
        reportCamp();
        reportProduction();
        reportDailyTasks();
        reportTeamChest();
    }
    std::string skins = ownedSkins();
    std::string before = std::exchange(_skins, skins);
    _vitals |= !before.empty() && before != skins;
    int read = Core::instance ? Core::instance->getPurchaseGrant()->getReadCount() : 0;
    _vitals |= std::exchange(_purchasesRead, read) != read && _knowsStart;
    for (const Amounts* amounts : {&_owed, &former})
        for (const auto& [item, amount] : *amounts) {
            if (find(_owed, item) == find(former, item)) continue;
            if (isCounted(item.first)) _changed.insert(item);
            else _vitals = true;
        }
    if ((_changed.empty() && !_vitals) || !_inventory || !_dataManager) return;
    std::string goods;
    for (const auto& [type, id] : std::exchange(_changed, {})) {
        goods += type + ":" + std::to_string(id) + ":" +
                 std::to_string(_inventory->getItemAmount(type, id) + getOwed(type, id)) + ",";
    }
    _vitals = false;
    constexpr int KIND = EnergyManagers::STAMINA;
    int experience = getOwed(ItemType::SYSTEM, ItemId::SYSTEM_XP),
        energy = getOwed(ItemType::SYSTEM, ItemId::SYSTEM_STAMINA) + getOwed(ItemType::ENERGY, KIND);
    _dataManager->addTask(
        DataStackTask("desk_goods")
            .quiet()
            .element("goods", goods)
            .element("payments", _dataManager->getPaymentCount())
            .element("purchases_read", _purchasesRead)
            .element("level", _inventory->getLevel())
            .element("exp", std::floor(_inventory->getCurrentXp()) + experience)
            .element("stamina", std::floor(_energy->getCurrentEnergy(KIND, true)) + energy)
            .element("stamina_max", _energy->getMaxEnergy(KIND) + getOwed(ItemType::ENERGY_CAPACITY_INCREASE, KIND))
            .element("stamina_regen", _energy->getEnergyRegen(KIND) + getOwed(ItemType::ENERGY_REGEN_INCREASE, KIND))
            // it may be sent much later, when the player comes back
            .element("at", std::floor(ServerTime::getTimestamp()))
            .element("skins", skins)
            .element("time_zone", Clock::timeZoneOffset() * 60)
            .element("speedup_until",
                     std::floor(ServerTime::getTimestamp()) + _inventory->getSpeedupCtrlRemainingTime()),
        SendTime::UNSCHEDULED);
}

void Ledger::follow() {
    static Ref<Ledger> ledger;
    static double waited = 0;
    Engine::instance().onUpdate.add(bind([](double delta) {
        Core* core = Core::instance;
        InventoryManager* inventory = core ? core->getInventoryManager() : nullptr;
        if (ledger && ledger->_inventory.get() != inventory) {
            ledger->dispose();
            ledger = nullptr;
        }
        if (!ledger && inventory && core->getEnergyManager())
            ledger = make<Ledger>(inventory, core->getEnergyManager(), core->getDataManager());
        // What he has when he comes is no news: it must be known before he does anything.
        if (!ledger || ledger->_knowsStart || (waited += delta) < INTERVAL) return;
        waited = 0;
        ledger->report();
        ledger->_knowsStart = !core->getActiveScreen().empty();
    }));
}
