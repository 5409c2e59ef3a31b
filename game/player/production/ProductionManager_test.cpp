#include "base/Clock.h"
#include "client/testing/FakeHttpClient.h"
#include "client/testing/MemoryStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionSlotsLoaderCSV.h"
#include "game/backend/testing/QuietCore.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include <gtest/gtest.h>

namespace {

struct Production : testing::Test {
    static constexpr int NOW = 100000;
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> data;
    Ref<LoadersManager> tables = make<LoadersManager>();
    Ref<GlobalTaskManager> tasks = make<GlobalTaskManager>();
    Ref<EnergyManagers> energy = make<EnergyManagers>();
    Ref<InventoryManager> inventory;
    Ref<ProductionManager> production = make<ProductionManager>();
    std::string placePrice; // "": nothing
    static constexpr const char *TABLE = "id|cargo|requirements|unlocked|name_loc|duration|req_level|hide|type|gems_"
                                         "price|speedup_token_id|event_id|region_id|order_id\n"
                                         "1|||1|a|600|1|0|destination|1|0|0|1|1\n2|||0|b|60|1|0|recipe|1|0|0|1|1\n3|"
                                         "||1|c|60|1|1|recipe|1|0|0|1|1\n4||1|1|a|600|1|0|destination|1|0|0|1|1\n"
                                         "5||2|1|a|600|1|0|destination|1|0|0|1|1\n",
                                *PRICES = "id|material_id|amount\n1|1|100\n2|1|300\n";

    void start(const std::string& places) {
        Clock::useSteps(1766000000000);
        ServerTime::reset();
        ServerTime::setTimestamp(NOW);
        IHttpClient::init(http);
        Session::path_server = "http://server/";
        data = make<DataManager>(core.get());
        data->initGenerator();
        http->answer(http->sent.size() - 1,
                     R"({"result":"OK","level":3,"exp":"0","region":1,"camp_set":1,)" + places + "}");
        tables->init(0);
        tables->getLevelupsLoader()->read("id|xp|reward\n3|100|\n4|100|\n5|100|\n6|0|\n");
        tables->getProductionLoader()->read(TABLE);
        tables->getProductionLoader()->prices().read(PRICES);
        std::string slots = "id|object_id|type|level|region_id|requirements\n";
        for (int i = 0; i < 21; ++i) // those of the event open from level 3 on
            slots += std::to_string(i + 1) + "|" + std::to_string(i % 6 + 1) + "|" +
                     ProductionManager::PROD_TYPES[size_t(i / 6)] + "|" + std::to_string(i % 6 + i / 18 * 3) + "|1|" +
                     placePrice + "\n";
        tables->getProductionSlotLoader()->read(slots);
        tables->getProductionSlotLoader()->prices().read("id|material_id|amount\n1|1|200\n");
        inventory = make<InventoryManager>(data, tables, tasks, energy);
        inventory->load();
        energy->init(data, tables, tasks, inventory);
        production->init(tables, data, inventory, tasks);
        production->begin();
    }
    ~Production() override {
        for (AbstractGameObject* object :
             std::initializer_list<AbstractGameObject*>{production, inventory, energy, tables, data})
            object->dispose();
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        ServerTime::reset();
        Clock::useSystem();
    }
    /// "idle empty empty- .." with a minus at those that can't be bought yet.
    std::string states(const std::string& kind) {
        std::string text;
        for (const Ref<ProductionSlot>& slot : production->getSlots(kind))
            text += (text.empty() ? "" : " ") + slot->getState() + (slot->isInactive() ? "-" : "");
        return text;
    }
};

} // namespace

TEST_F(Production, ComesFromTheProfileAndGoesOnFromThere) {
    start(
        R"("caravans":[{"dest_id":1,"cargo":1,"arrival":100300},{"dest_id":1,"cargo":1,"arrival":99000},{"cargo":0}],"camp":{"max_caravan":3,"max_pot":0,"max_anvils":0},"pot_recipes":[2])");
    EXPECT_EQ(states("caravan"), "delivering delivered idle empty locked locked");
    EXPECT_EQ(states("cooking"), "idle empty empty- empty- locked locked") << "the first pot is free";
    EXPECT_EQ(production->getItems("cooking").size(), 1u) << "hidden ones aren't offered";
    EXPECT_FALSE(production->getItems("cooking")[0]->isInactive()) << "the player has learned it";
    EXPECT_EQ(production->getSlots("caravan")[0]->getStarted(), 99700);

    int arrived = -1;
    production->onSlotArrived.add(bind(production, [&](ProductionSlot* slot) { arrived = slot->getIndexId(); }));
    ServerTime::setTimestamp(100299);
    production->update();
    EXPECT_EQ(arrived, -1);
    ServerTime::setTimestamp(100300);
    production->update();
    EXPECT_EQ(arrived, 0);

    production->unloadSlot("caravan", 0);
    EXPECT_EQ(production->getSlots("caravan")[0]->getUnloaded(), 1);
    production->unloadSlot("caravan", 0);
    EXPECT_EQ(production->getSlots("caravan")[0]->getUnloaded(), 1) << "nothing is taken out twice";
    production->buySlot("cooking", 1);
    EXPECT_EQ(states("cooking"), "idle idle empty empty- locked locked") << "now the next one can be bought";
}

TEST_F(Production, NewLevelsOpenPlaces) {
    start(R"("camp":{"max_caravan":1,"max_crafting_production_slots":3},"caravans":[{"cargo":0}])");
    EXPECT_EQ(states("crafting"), "idle locked locked");
    int unlocked = 0;
    production->onSlotUnlocked.add(bind(production, [&] { ++unlocked; }));
    inventory->addXp(250);
    EXPECT_EQ(inventory->getLevel(), 5);
    EXPECT_EQ(states("caravan"), "idle empty empty- empty- empty- empty-")
        << "bought in their order, however many open";
    EXPECT_EQ(states("crafting"), "idle empty empty") << "as after the next login";
    EXPECT_GE(unlocked, 1);
}

TEST_F(Production, APlaceIsGivenOnlyForItsPrice) {
    placePrice = "1";
    start(R"("camp":{"max_caravan":1},"caravans":[{"cargo":0}],"materials":{"item":[{"def_id":1,"amount":395}]})");
    EXPECT_FALSE(production->buySlot("caravan", 2)) << "the second comes first";
    EXPECT_TRUE(production->buySlot("caravan", 1));
    EXPECT_FALSE(production->buySlot("caravan", 2)) << "195 coins are left";
    EXPECT_EQ(states("caravan"), "idle idle empty empty- locked locked");
    EXPECT_EQ(inventory->getItemAmount("material", 1), 195);
}

TEST_F(Production, TheCampHearsOfTheMostUrgentPlace) {
    start(
        R"("caravans":[{"dest_id":1,"cargo":1,"arrival":100500},{"dest_id":1,"cargo":1,"arrival":100300},{"cargo":0}],"camp":{"max_caravan":3})");
    EXPECT_EQ(production->getSlotHighestState("caravan")->getArrival(), 100300)
        << "of those under way the one that comes first";
    production->speedupSlot("caravan", 0);
    EXPECT_EQ(states("caravan"), "delivering delivering idle empty locked locked") << "there are no gems to pay with";
    inventory->addItem("material", 2, 1);
    production->speedupSlot("caravan", 0);
    EXPECT_EQ(production->getSlotHighestState("caravan")->getIndexId(), 0);
    EXPECT_EQ(inventory->getItemAmount("material", 2), 0);
}

TEST_F(Production, SpecialWeeksHurryAndDouble) {
    start(R"("camp":{"max_caravan":1},"caravans":[{"cargo":0}])");
    struct : SpecialWeeks {
        std::vector<Week> getWeeks(const std::string& type) const override {
            return type == PROD_TIME ? std::vector<Week>{{99000, 100100, 0.5}} : std::vector<Week>{};
        }
    } weeks;
    ProductionSlot* slot = production->getSlots("caravan")[0];
    slot->setProducedItem(make<ProductionItemDef>(tables.get(), 1), NOW + 600);
    production->initProduction(slot);
    EXPECT_EQ(slot->getArrival(), NOW + 300);
    EXPECT_EQ(SpecialWeeks::getProductionStart(1000, 100), 900) << "no week then";
    EXPECT_EQ(SpecialWeeks::getProductionStart(100150, 100), 100100) << "half as long within the week";
}

TEST_F(Production, AHurriedOneIsWorthWhatItWasWhenItBegan) {
    start(R"("camp":{"max_caravan":1},"caravans":[{"cargo":0}],"materials":{"item":[{"def_id":2,"amount":9}]})");
    struct : SpecialWeeks {
        std::vector<Week> getWeeks(const std::string& type) const override {
            return type == PRODUCTION ? std::vector<Week>{{99000, NOW - 50, 2}} : std::vector<Week>{};
        }
    } weeks;
    ProductionSlot* slot = production->getSlots("caravan")[0];
    Ref<ProductionItemDef> item = make<ProductionItemDef>(tables.get(), 1);
    item->cargo = {{1, "material", 0, 5, 5}, {1, "token", 0, 5, 5}};
    slot->setProducedItem(item, NOW + 600);
    production->initProduction(slot);
    production->speedupSlot("caravan", 0);
    ASSERT_TRUE(slot->isDelivered());
    EXPECT_EQ(production->getCargoToPay(*slot).at(0).amount, 5) << "the double week was over by then";
    slot->setStarted(NOW - 60, "");
    EXPECT_EQ(production->getCargoToPay(*slot).at(0).amount, 10) << "begun in that week";
    EXPECT_EQ(production->getCargoToPay(*slot).at(1).amount, 5) << "tokens are never more";
}

/// Also when the table has another price by then; and only for what is on its way, though another device began it.
TEST_F(Production, WhoCallsOffGetsBackWhatHePaid) {
    if (!PersistentStorage::isInitialized())
        PersistentStorage::init([](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
    start(R"("camp":{"max_caravan":1},"caravans":[{"dest_id":4,"cargo":1,"arrival":100600}],)"
          R"("materials":{"item":[{"def_id":1,"amount":1000}]})");
    Ref<LoadersManager> newTables = make<LoadersManager>();
    newTables->init(0);
    newTables->getProductionLoader()->read(TABLE);
    newTables->getProductionLoader()->prices().read("id|material_id|amount\n1|1|900\n2|1|900\n");
    newTables->getProductionSlotLoader()->read("id|object_id|type|level|region_id|requirements\n1|1|caravan|0|1|\n");
    ProductionSlot* slot = production->getSlots("caravan")[0];
    for (auto [begunHere, back] : {std::pair(4, 100), {5, 900}}) {
        if (!slot->isIdle()) production->cancelSlot("caravan", 0);
        slot->setProducedItem(make<ProductionItemDef>(tables.get(), begunHere), NOW + 600);
        production->initProduction(slot);
        int before = inventory->getItemAmount("material", 1);
        Ref<ProductionManager> nextSession = make<ProductionManager>();
        nextSession->init(newTables, data, inventory, tasks);
        nextSession->begin();
        nextSession->cancelSlot("caravan", 0);
        EXPECT_EQ(inventory->getItemAmount("material", 1) - before, back) << begunHere;
        nextSession->dispose();
    }
    newTables->dispose();
}

TEST(CargoDef, TheServerDrawsTheSame) {
    CargoDef fixed{1, "material", 0, 5, 5}, random{1, "material", 0, 10, 20};
    fixed.setAmount(0, 0, 0);
    random.setAmount(0, 0, 0);
    EXPECT_EQ(fixed.getAmount() + ", " + random.getAmount(), "5, 10 - 20");
    bool varies = false;
    for (int unloaded = 0; unloaded < 20; ++unloaded) {
        CargoDef again = random;
        random.setAmount(1, 7, unloaded);
        again.setAmount(1, 7, unloaded);
        EXPECT_EQ(random.amount, again.amount);
        EXPECT_TRUE(random.amount >= 10 && random.amount <= 20) << random.amount;
        varies |= random.amount != 15 && unloaded > 0;
    }
    EXPECT_TRUE(varies);
}
