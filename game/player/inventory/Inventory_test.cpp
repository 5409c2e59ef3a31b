#include "base/Clock.h"
#include "client/testing/FakeHttpClient.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/EnergyLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokenMechanicsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/records/BuildingFilter.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/testing/QuietCore.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/TreasureManager.h"
#include "game/player/tasks/TaskManager.h"
#include <gtest/gtest.h>

namespace {

const char* const PROFILE =
    R"({"result":"OK","level":5,"exp":"90","camp_set":1,"stamina":10,"stamina_reg":30,"stamina_time":120,
    "materials":{"item":{"def_id":1,"amount":"500"}},"usables":{"item":[{"def_id":1,"amount":4},{"def_id":9,"amount":1}]},"stored_buildings":{"item":[{"def_id":3,"amount":1}]},
    "tablets":"4,5","artifacts":"11,12","sale_purchase":[{"sale_id":7,"purchase_count":2}],"unconfirmed_treasures":{"def_id":2},
    "camp":{"max_build":9,"rope_id":2,"lines_ids":"1,2,3,5,7,9,11","lines_blocked":"24,20,0,24,24,23,24","buildings":[{"id":100,"def_id":1,"line_id":3,"slot":4},{"id":101,"def_id":2,"line_id":2,"slot":4}],"inactive_b":[{"id":100,"def_id":1,"line_id":1,"slot":0},{"id":102,"def_id":2,"line_id":9,"slot":0}]}})";

struct Belongings : testing::Test {
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> data;
    Ref<LoadersManager> tables = make<LoadersManager>();
    Ref<GlobalTaskManager> tasks = make<GlobalTaskManager>();
    Ref<EnergyManagers> energy = make<EnergyManagers>();
    Ref<InventoryManager> inventory;
    std::string heard;
    int time = 100000;

    Belongings() {
        Clock::useSteps(1766000000000);
        ServerTime::reset();
        ServerTime::setTimestamp(time);
        IHttpClient::init(http);
        Session::path_server = "http://server/";
        data = make<DataManager>(core.get());
        data->initGenerator();
        http->answer(http->sent.size() - 1, PROFILE);
        tables->init(0);
        tables->getLevelupsLoader()->read("id|xp|reward\n5|100|\n6|40|\n7|50|\n8|60|\n9|0|\n");
        tables->getConfigsLoader()->read(
            "id|starting_stamina|stamina_reg|child_charges|content_ver|vr_min_level|vr_max_level|vr_delay|vr_video_"
            "limit|tile_finder_speedup_gems|tile_finder_cooldown|"
            "tile_finder_treshold|digging_queue_size|teams_min_level|teams_member_limit|teams_creation_price|teams_"
            "member_name_change_price|teams_leave_interval|"
            "dr_req_quest|vr_reward|use_global_contract_stats|teams_logo_graphics|teams_player_logo_graphics|quest_"
            "finder_excluded_quests|cascade_packs_energy_treshold\n1|20|30\n");
        tables->getConfigsLoader()->setConfigID(1, data);
        tables->getBuildingsLoader()->read("id|name_loc|mobile_asset|pack_mobile_asset|rows|columns|stamina_reg|max_"
                                           "stamina|sell_price|limit|badge_mark\n"
                                           "1|a|a|a|3|2|0|50|30|9|1\n2|b|b|b|2|3|6|0|40|9|1\n3|c|c|c|4|3|6|0|70|9|1\n");
        tables->getUsablesLoader()->read(
            "id|name_loc|mobile_asset|action|value|badge_mark\n1|a|a|add_stamina|50|0\n9|b|b|speedup_ctrl|3600|0\n");
        tables->getTokenMechanisLoader()->read(
            "id|type|token_id\n1|use_usable|70\n2|send_caravan|71\n3|use_usable|72\n");
        tables->getCollectionsLoader()->read("id|name_loc|desc|pieces|event_id|mobile_asset|hide|reward\n1|a|a|11,12,"
                                             "13|0|a|0|\n2|b|b|12|0|b|0|\n3|c|c|14|77|c|0|\n");
        tables->getEnergyLoader()->read("id|name|base_capacity|base_regen|base_amount\n1|tower|10|60|4\n");
        inventory = make<InventoryManager>(data, tables, tasks, energy);
        inventory->onQuestAction.add(bind(inventory, [this](const QuestAction& action) {
            hear(action.type + (action.misc.empty() ? "" : "*"), action.objectType, action.objectId, action.amount);
        }));
        inventory->load();
        energy->init(data, tables, tasks, inventory);
    }
    ~Belongings() override {
        for (AbstractGameObject* object : std::initializer_list<AbstractGameObject*>{inventory, energy, tables, data})
            object->dispose();
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        ServerTime::reset();
        Clock::useSystem();
    }
    void hear(const std::string& what, const std::string& type, int id, int amount) {
        heard += what + " " + type + " " + std::to_string(id) + " " + std::to_string(amount) + "; ";
    }
    std::string listen() { return std::exchange(heard, ""); }
    void pass(double seconds) {
        for (double step; seconds > 0; seconds -= step) {
            step = std::min(seconds, 1.0);
            Clock::step(step * 1000);
            ServerTime::update();
            GTween::update(step * 1000);
            energy->update();
            inventory->update();
        }
    }
};

TEST_F(Belongings, ComeFromTheProfile) {
    EXPECT_EQ(listen(), "get* material 1 500; get* usable 1 4; get* usable 9 1; get* building 3 1; get* tablet 4 1; "
                        "get* tablet 5 1; get* artifact 11 1; get* artifact 12 1; ");
    EXPECT_EQ(inventory->getItemAmount("material", 1), 500);
    EXPECT_EQ(inventory->getSaleBought(7, false), 2);
    EXPECT_EQ(inventory->getSaleBought(7, true), 0);
    EXPECT_EQ(inventory->getMaxXp(), 100);
    CampBuilding* both = inventory->getCampBuilding(100);
    EXPECT_EQ(both->getCampState(), 3);
    EXPECT_EQ(both->getLineId(1), 3);
    EXPECT_EQ(both->getSlot(1), 18); // counted from the other end
    EXPECT_EQ(both->getSlot(2), 22);
    EXPECT_EQ(inventory->getCampBuilding(101)->getSlot(1), 4);
    EXPECT_EQ(energy->getMaxEnergy(0), 70);
    EXPECT_EQ(energy->getEnergyRegen(0), 36);
}

TEST_F(Belongings, ChangeWithEverythingThatTheyTell) {
    listen();
    inventory->onCollected.add(
        bind(inventory, [this](const std::string& type, int id, int by) { hear("collect", type, id, by); }));
    inventory->addItem("material", 1, -50);
    EXPECT_EQ(listen(), "get material 1 -50; collect material 1 -50; ");
    inventory->giveBack(1, 0);
    inventory->addReward("", "usable", 9, 2, false);
    EXPECT_EQ(listen(), "get material 1 0; get usable 9 2; ") << "achievements count neither";
    EXPECT_FALSE(inventory->removeItem("material", 1, 451));
    EXPECT_FALSE(inventory->removeItem("material", 8, 0));
    EXPECT_TRUE(inventory->removeItem("material", 1, 450));
    EXPECT_EQ(listen(), "get material 1 -450; ");
    EXPECT_TRUE(inventory->getMaterials().empty());
    pass(1);
    EXPECT_EQ(listen(), "spend material 1 450; ");
    inventory->addMechanicToken("use_usable");
    EXPECT_EQ(inventory->getItemAmountOfType("token"), 2);
    inventory->addReward("", "system", 5, 30);
    EXPECT_EQ(inventory->getItemAmount("system", 5), 30);
    inventory->addItem(ItemType::PASSIVE_EFFECT_EXTENSION, 1, 1);
    EXPECT_EQ(inventory->getPassiveEffectLevel(1), 0);
}

/// What comes back from a caravan that was called off wasn't earned, and isn't spent any more.
TEST_F(Belongings, TellTheTasksOnlyOfWhatIsNew) {
    auto task = [](const char* type) {
        TaskDef one;
        one.type = type;
        one.maxProgress = 1000;
        return one;
    };
    Ref<TaskManager> list = make<TaskManager>(
        std::vector<TaskDef>{task("earn_coins"), task("spend_coins"), task("gather_material")}, tasks);
    auto count = [&] {
        std::string all;
        for (const TaskDef& one : list->getTasks()) all += std::to_string(int(one.progress)) + " ";
        return all;
    };
    inventory->addItem("material", 1, 60);
    inventory->addItem("material", 9, 4);
    inventory->addItem("material", 1, -50);
    EXPECT_EQ(count(), "60 50 4 ");
    inventory->giveBack(1, 50);
    inventory->giveBack(9, 4);
    EXPECT_EQ(count(), "60 0 4 ");
    inventory->giveBack(1, 50); // he had paid with it before the task came
    inventory->addReward("", "material", 9, 2, false); // from a workshop that achievements don't count
    EXPECT_EQ(count(), "60 0 6 ");
}

TEST_F(Belongings, PayWhatCanBePaid) {
    inventory->addItem("material", 2, 5);
    std::vector<ItemDef> price = {{1, "material", 900}, {2, "material", 5}};
    EXPECT_FALSE(inventory->canBuy(3, "material", 1, price, false));
    EXPECT_TRUE(inventory->hasGems(price));
    EXPECT_FALSE(inventory->pay("material", 1, price));
    EXPECT_FALSE(inventory->pay("material", 1, {{2, "material", 3}, {2, "material", 3}}));
    EXPECT_FALSE(inventory->pay("material", 1, {{2, "material", 3}, {1, "material", -1}}));
    EXPECT_EQ(inventory->getItemAmount("material", 2), 5) << "what is short elsewhere isn't taken here";
    EXPECT_TRUE(inventory->pay("material", 1, {{2, "material", 5}, {7, "material", 0}}));
    EXPECT_EQ(inventory->getItemAmount("material", 1), 500);
    inventory->addItem("material", 1, 2'000'000'000);
    EXPECT_EQ(inventory->getItemAmount("material", 1), 2'000'000'000);
    EXPECT_TRUE(inventory->canBuy(3, "material", 1, {}));
    EXPECT_FALSE(inventory->canBuy(3, "murro_skin", 1, {}));
}

TEST_F(Belongings, ExperienceBecomesLevels) {
    std::vector<int> levels;
    int each = 0;
    inventory->onNewLevel.add(bind(inventory, [&] { ++each; }));
    inventory->onNewLevelFinish.add(bind(inventory, [&](const std::vector<int>& gained) { levels = gained; }));
    inventory->addXp(30);
    EXPECT_EQ(levels, std::vector<int>{6});
    EXPECT_EQ(inventory->getCurrentXp(), 20);
    inventory->addXp(500);
    EXPECT_EQ(levels, (std::vector<int>{7, 8, 9}));
    EXPECT_EQ(each, 4);
    EXPECT_EQ(inventory->getMaxXp(), 0);
    EXPECT_EQ(inventory->getCurrentXp(), 370);
}

TEST_F(Belongings, BuildingsMoveBetweenCampsAndStorage) {
    auto list = [&](int filter) {
        std::string ids;
        for (const ShopItemStruct& building : inventory->getBuildings(filter))
            ids += std::to_string(building.id) + (building.other_camp_set ? "'" : "") + " ";
        return ids;
    };
    EXPECT_EQ(list(0), "3 2' ");
    EXPECT_EQ(list(BuildingFilter::REGEN | BuildingFilter::SIZE4), "3 ");
    inventory->moveFromCampToStorage(inventory->getCampBuilding(100)); // stays in the other camp
    EXPECT_EQ(inventory->getItemAmount("building", 1), 0);
    EXPECT_EQ(energy->getMaxEnergy(0), 20);
    inventory->moveFromCampToStorage(inventory->getCampBuilding(101));
    EXPECT_EQ(inventory->getItemAmount("building", 2), 1);
    EXPECT_EQ(inventory->getBuildingCount(2), 2);
    EXPECT_EQ(energy->getEnergyRegen(0), 30);
    data->setCampState(2);
    inventory->refreshStaminaStats();
    EXPECT_EQ(energy->getMaxEnergy(0), 70);
    inventory->sellBuilding(2);
    EXPECT_EQ(inventory->getItemAmount("material", 1), 540);
}

TEST_F(Belongings, UsablesGiveEnergyOrSpeed) {
    EXPECT_EQ(inventory->getStoredEnergy(), 200);
    inventory->eatUsableAll(1);
    EXPECT_EQ(energy->getCurrentEnergy(0), 210);
    EXPECT_EQ(inventory->getItemAmount("token", 70), 1);
    int changes = 0;
    inventory->onSpeedupChanged.add(bind(inventory, [&] { ++changes; }));
    inventory->addSpeedup(5);
    inventory->eatUsable(9);
    EXPECT_EQ(inventory->getSpeedupCtrlRemainingTime(), 3605);
    pass(3610);
    EXPECT_EQ(changes, 3); // and once at its end
    EXPECT_EQ(inventory->getSpeedupCtrlRemainingTime(), 0);
}

TEST_F(Belongings, EnergyComesBackUnitByUnit) {
    std::string changes;
    energy->onEnergyChanged.add(
        bind(inventory, [&](int id, bool cycle) { changes += std::to_string(id) + (cycle ? "+" : "!"); }));
    pass(120);
    EXPECT_EQ(energy->getCurrentEnergy(0), 10);
    pass(1);
    EXPECT_EQ(energy->getCurrentEnergy(0), 11);
    EXPECT_EQ(changes, "0!0+");
    pass(99);
    EXPECT_EQ(energy->getCurrentEnergy(0), 11); // 36 an hour: every 100 seconds
    pass(1);
    EXPECT_EQ(energy->getCurrentEnergy(0), 12);
    EXPECT_NEAR(energy->getEnergyFinishTime(0) - ServerTime::getTimestamp(), 5800, 2);
    energy->pause(0);
    pass(300);
    energy->unpause(0);
    EXPECT_EQ(energy->getCurrentEnergy(0), 15) << "who reads of his new level gets it all the same";
    energy->addEnergy(0, 100, "test");
    pass(500);
    EXPECT_EQ(energy->getCurrentEnergy(0), 115);
    EXPECT_TRUE(energy->hasFullEnergy(0));
    energy->removeEnergy(0, 115, "test");
    pass(90000);
    EXPECT_EQ(energy->getCurrentEnergy(0), 70);
}

TEST_F(Belongings, TheTowerHasItsOwnEnergy) {
    EXPECT_EQ(energy->getCurrentEnergy(1), 0);
    EXPECT_EQ(energy->getItemDef(1, 5), (ItemDef{1, "special_energy_increase", 5}));
    Dynamic record = Dynamic::fromJson(R"({"energy_id":1,"regen":60,"capacity":10,"amount":3,"remainder":500000})");
    record.set("last_regen_at", ServerTime::getTimestamp() - 20);
    energy->setEventEnergy(record);
    EXPECT_EQ(energy->getCurrentEnergy(1), 3);
    pass(30);
    EXPECT_EQ(energy->getCurrentEnergy(1), 4);
    energy->removeEnergy(1, 9, "test");
    EXPECT_EQ(energy->getCurrentEnergy(1), 0);
    EXPECT_NEAR(energy->getEnergyFinishTime(1) - ServerTime::getTimestamp(), 600, 25);
    pass(700);
    EXPECT_EQ(energy->getCurrentEnergy(1), 10);
    energy->removeEnergy(1, 2, "test");
    int full = energy->getEnergyFinishTime(1);
    pass(30); // half of the next one has come
    energy->removeEnergy(1, 1, "test");
    EXPECT_NEAR(energy->getEnergyFinishTime(1) - full, 60, 2) << "each block costs a minute, whenever it is dug";
    pass(200);
    energy->addEnergy(1, 2, "test");
    pass(100);
    EXPECT_EQ(energy->getCurrentEnergy(1), 12);
    energy->setEventEnergy(Dynamic::fromJson(R"({"energy_id":1})"));
    EXPECT_EQ(energy->getCurrentEnergy(1), 4); // as its table says
    energy->setEventEnergy({});
    EXPECT_EQ(energy->getMaxEnergy(1), 0);
}

/// Both kinds, full or not, and he may have eaten some of it up.
TEST_F(Belongings, EnergyThatAFastClockBringsGoesAgain) {
    Dynamic tower = Dynamic::fromJson(R"({"energy_id":1,"regen":60,"capacity":10,"amount":3,"remainder":0})");
    for (double fast : {500, 90000}) {
        energy->removeEnergy(0, int(energy->getCurrentEnergy(0)) - 10, "test");
        pass(5);
        energy->setEventEnergy(tower.set("last_regen_at", ServerTime::getTimestamp()));
        double time = ServerTime::getTimestamp(), before = energy->getCurrentEnergy(0);
        pass(fast);
        EXPECT_GT(energy->getCurrentEnergy(0), before + 3);
        EXPECT_EQ(energy->getCurrentEnergy(1), 10);
        ServerTime::setTimestamp(time + 130);
        energy->update();
        energy->addEnergy(1, 0, "test");
        EXPECT_NEAR(energy->getCurrentEnergy(0), before + 1, 1) << fast;
        EXPECT_EQ(energy->getCurrentEnergy(1), 5) << fast;
        energy->removeEnergy(0, 5, "test");
        pass(100);
        EXPECT_NEAR(energy->getCurrentEnergy(0), before - 3, 1) << "it goes on as before";
    }
}

TEST_F(Belongings, WhoEatsWhatAFastClockHasBroughtWaitsForIt) {
    energy->removeEnergy(0, int(energy->getCurrentEnergy(0)), "test");
    energy->setEventEnergy(Dynamic::fromJson(R"({"energy_id":1,"regen":60,"capacity":10,"amount":0,"remainder":0})")
                               .set("last_regen_at", ServerTime::getTimestamp()));
    double time = ServerTime::getTimestamp();
    pass(590);
    int eaten = int(energy->getCurrentEnergy(0));
    EXPECT_GE(eaten, 4);
    EXPECT_EQ(energy->getCurrentEnergy(1), 9);
    energy->removeEnergy(0, eaten, "test");
    energy->removeEnergy(1, 9, "test");
    ServerTime::setTimestamp(time);
    pass(530);
    EXPECT_EQ(energy->getCurrentEnergy(1), 0);
    pass(50);
    EXPECT_EQ(energy->getCurrentEnergy(0), 0);
    pass(130);
    EXPECT_EQ(energy->getCurrentEnergy(0), 1);
    EXPECT_GE(energy->getCurrentEnergy(1), 1);
}

TEST_F(Belongings, TreasuresWaitUntilTheyAreConfirmed) {
    Ref<TreasureManager> treasures = make<TreasureManager>(data, tables, nullptr);
    treasures->setInventoryManager(inventory);
    EXPECT_EQ(treasures->getTreasure(1)->getPieces(), 2);
    EXPECT_TRUE(treasures->getTreasure(1)->isConfirmed());
    EXPECT_FALSE(treasures->getTreasure(2)->isConfirmed());
    EXPECT_EQ(treasures->getTreasure(3), nullptr);
    treasures->confirm(2);
    EXPECT_FALSE(treasures->isWaitingConfirmation());
    int complete = 0;
    treasures->onTreasureCollected.add(bind(treasures.get(), [&] { ++complete; }));
    inventory->addItem("artifact", 13, 1);
    EXPECT_EQ(complete, 1);
    EXPECT_TRUE(treasures->isWaitingConfirmation());
    treasures->confirm(1);
    inventory->addItem("artifact", 13, 1);
    EXPECT_TRUE(treasures->getTreasure(1)->isConfirmed()) << "a second piece of a kind pays nothing";
    EXPECT_FALSE(treasures->isWaitingConfirmation());
    treasures->eventTreasureStart(77);
    EXPECT_EQ(treasures->getTreasure(3)->getMaxPieces(), 1);
    EXPECT_TRUE(treasures->getTreasure(3)->isConfirmed());
    treasures->dispose();
}

TEST_F(Belongings, DebrisIsClearedFromTheLeft) {
    EXPECT_EQ(inventory->getDebrisInstance(), (std::vector<int>{0, 4, 24, 0, 0, 1}));
    inventory->removeDebris(2, "standard", {{6, 8}});
    inventory->removeDebris(3, "standard", {}); // nothing lies there any more
    inventory->removeDebris(9, "gems", {});
    EXPECT_EQ(inventory->getDebrisInstance(), (std::vector<int>{0, 5, 24, 0, 0, 1}));
    EXPECT_TRUE(inventory->hasDebris());
}

} // namespace
