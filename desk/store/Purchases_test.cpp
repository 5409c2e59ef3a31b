#include "base/Text.h"
#include "billing/HostInAppPurchase.h"
#include "billing/TransactionStorage.h"
#include "client/http/IHttpClient.h"
#include "client/storage/PersistentStorage.h"
#include "client/testing/MemoryStorage.h"
#include "desk/server/Cashier.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/store/SimulatedStore.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PaymentManager.h"
#include "host/services/StaticNativeExtension.h"
#include <deque>
#include <filesystem>
#include <gtest/gtest.h>
#include <stdexcept>
#include <unistd.h>

namespace {

constexpr int GEMS_AT_FIRST = 20, BOUGHT = 50;

/// The way to both servers. At the request `cutAt` it is cut: before the server hears of it, or before its answer is back.
struct Line : IHttpClient {
    Player& player;
    int cutAt, count = 0;
    bool isHeard;
    std::deque<std::pair<HttpExchange, Callback<const HttpReply&>>> waiting;
    Line(Player& player, int cutAt, bool isHeard) : player(player), cutAt(cutAt), isHeard(isHeard) {}
    int send(const HttpExchange& exchange, const Callback<const HttpReply&>& onComplete) override {
        bool isPayment = exchange.url.find("payments/") != std::string::npos ||
                         exchange.url.find("AJAXhandler") != std::string::npos;
        if (isPayment) waiting.emplace_back(exchange, onComplete);
        return 1;
    }
    void cancel(int) override {}
    int getPendingCount() const override { return int(waiting.size()); }

    /// How many purchases the game says that it has.
    static int readCount(const HttpExchange& question) {
        for (const auto& [name, value] : question.parameters)
            if (name == "payment_count") return Dynamic(value).toInt();
        return 0;
    }

    /// False: the line was cut here.
    bool answerNext() {
        auto [exchange, onComplete] = waiting.front();
        waiting.pop_front();
        bool isCut = ++count == cutAt;
        if (isCut && !isHeard) return false;
        bool isPing = exchange.url.find("AJAXhandler") != std::string::npos;
        HttpReply reply;
        reply.loaded = true;
        reply.status = 200;
        reply.body =
            isPing ? Dynamic::object({{"result", "OK"}, {"confirmed", Cashier::confirm(player, readCount(exchange))}})
                         .toJson()
                   : Cashier::answer(player, Dynamic::fromJson(exchange.body)).toJson();
        if (!isCut) onComplete(reply);
        return !isCut;
    }
};

/// The game between two starts, as far as it counts gems.
struct Game {
    int gems, count;
    Ref<ProductsLoaderCSV> products = make<ProductsLoaderCSV>();
    Ref<PacksLoaderCSV> packs = make<PacksLoaderCSV>();
    Ref<PackManagerServerApi> packManager = make<PackManagerServerApi>(nullptr, nullptr, nullptr);
    Ref<PaymentManager> payments;
    std::string completed;

    explicit Game(Player& player) {
        Cashier::deliver(player); // the profile that he gets
        gems = player.part("goods")["material"]["2"].toInt();
        count = Cashier::getCount(player);
        products->read(
            "id|apple_inapp_id|google_inapp_id|samsung_inapp_id|amazon_inapp_id|picture|bonus_usable|gems|selected|"
            "mobile_bonus\n1||murro.gems.1|||1|0|50|0|0\n2||murro.gems.2|||1|0|20|0|0\n3||||||0|5|0|0\n");
        packs->read("id|google_inapp_id\n7|murro.pack.1\n");
        payments = make<PaymentManager>(packManager, products, packs);
        payments->getPurchaseCompleted().add(bind(payments.get(), [this](const std::string& ids) {
            completed += ids + ";";
            for (const std::string& id : split(ids, ",")) gems += id == "1" ? BOUGHT : 0, count += !id.empty();
        }));
        payments->setCount([this] { return count; });
        payments->initService("GB", player.id, "");
    }
    ~Game() {
        payments->dispose();
        packManager->dispose();
    }
};

struct Purchases : testing::Test {
    std::string folder = std::filesystem::temp_directory_path() / ("murro-purchases-" + std::to_string(getpid()));
    Player player{.id = "41"};

    void SetUp() override {
        std::filesystem::remove_all(folder);
        GFileSystem::applicationDirectory = "desk/shipped";
        GFileSystem::storageDirectory = folder;
        Tables::setFolders({"desk/cdn"});
        if (!PersistentStorage::isInitialized())
            PersistentStorage::init(
                [](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
        StaticNativeExtension::instance().setInappPurchaseServiceFactory(make<HostIAPServiceFactory>());
        SimulatedStore::asksPlayer = false;
        Session::payment_endpoint = "http://desk/payments/";
        player.part("goods").set("material", Dynamic::object({{"2", GEMS_AT_FIRST}}));
        player.state.set("price_level", 100); // the sale is for others
        IStoreModule::install(make<SimulatedStore>(folder));
    }
    void TearDown() override {
        GTween::disposeAll();
        IStoreModule::install(nullptr);
        IHttpClient::init(nullptr);
        StaticNativeExtension::instance().reset();
        SimulatedStore::asksPlayer = true;
    }
    SimulatedStore& store() { return *static_cast<SimulatedStore*>(IStoreModule::instance()); }

    /// False when the line is cut meanwhile.
    static bool pass(Game& game, Line& line, double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            GTween::update(100);
            game.payments->update(100);
            while (!line.waiting.empty())
                if (!line.answerNext()) return false;
        }
        return true;
    }
};

} // namespace

/// Wherever the game ends between the tap and the last answer: after the next start the gems are there, once.
TEST_F(Purchases, SurviveACrashAtEveryStep) {
    for (bool isHeard : {false, true})
        for (int step = 1; step <= 4; ++step) {
            TearDown();
            player = {.id = "41"};
            SetUp();
            Ref<Line> line = make<Line>(player, step, isHeard);
            IHttpClient::init(line.get());
            bool isCrash = false;
            {
                Game game(player);
                pass(game, *line, 2);
                ASSERT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[1]));
                isCrash = !pass(game, *line, 20);
                EXPECT_TRUE(isCrash || game.gems == GEMS_AT_FIRST + BOUGHT);
            }
            EXPECT_EQ(isCrash, step < 4);
            GTween::disposeAll();
            IStoreModule::install(make<SimulatedStore>(folder)); // it only knows what it has written down
            Game game(player);
            pass(game, *line, 60);
            // a purchase that was never announced costs nothing
            bool isPaid = step > 1;
            EXPECT_EQ(game.gems, GEMS_AT_FIRST + (isPaid ? BOUGHT : 0))
                << "step " << step << (isHeard ? ", heard" : "");
            Cashier::deliver(player);
            EXPECT_EQ(player.part("goods")["material"]["2"].toInt(), game.gems);
            EXPECT_EQ(store().getOpenCount(), 0);
        }
}

TEST_F(Purchases, OneAtATime) {
    Ref<Line> line = make<Line>(player, 0, true);
    IHttpClient::init(line.get());
    Game game(player);
    // the store isn't ready
    EXPECT_FALSE(game.payments->makePurchase(game.payments->getGemItems()[0]));
    pass(game, *line, 2);
    // the fewest gems first, and only what is sold here
    ASSERT_EQ(game.payments->getGemItems().size(), 2u);
    EXPECT_EQ(game.payments->getGemItems()[0].def_id, 2);
    EXPECT_EQ(game.payments->getStoreItem("murro.gems.1")->getPriceString(), "€1.99");
    EXPECT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[1]));
    EXPECT_FALSE(game.payments->makePurchase(game.payments->getGemItems()[0]));
    pass(game, *line, 5);
    EXPECT_EQ(game.completed, "1;");
    EXPECT_TRUE(game.payments->getProcessingPurchases().empty());
    store().decline();
    int failures = 0;
    game.payments->getPurchaseFailure().add(bind(game.payments.get(), [&] { ++failures; }));
    EXPECT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[1]));
    pass(game, *line, 20);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(game.gems, GEMS_AT_FIRST + BOUGHT);
}

/// The store delivers what was granted before, and meanwhile the same is tapped again: nobody is told that it failed, and
/// the shop goes on selling.
TEST_F(Purchases, WhatHadArrivedLeavesTheShopOpen) {
    constexpr int PING = 3;
    Ref<Line> line = make<Line>(player, PING, true);
    IHttpClient::init(line.get());
    {
        Game game(player);
        pass(game, *line, 2);
        ASSERT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[1]));
        ASSERT_FALSE(pass(game, *line, 20));
    }
    GTween::disposeAll();
    IStoreModule::install(make<SimulatedStore>(folder));
    Game game(player);
    int failures = 0;
    game.payments->getPurchaseFailure().add(bind(game.payments.get(), [&] { ++failures; }));
    pass(game, *line, 0.5); // the prices are there, the purchase of before isn't yet
    for (int bought : {1, 2}) {
        ASSERT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[1]));
        pass(game, *line, 20);
        EXPECT_EQ(game.payments->getProcessingPurchase(), "");
        EXPECT_TRUE(game.payments->getProcessingPurchases().empty());
        EXPECT_EQ(game.gems, GEMS_AT_FIRST + bought * BOUGHT);
    }
    EXPECT_EQ(failures, 0);
    EXPECT_EQ(store().getOpenCount(), 0);
}

/// An older purchase that is refused, or confirmed, ends none that is under way.
TEST_F(Purchases, AnOlderOneEndsNoOther) {
    struct OneStore : IIAPServiceFactory {
        Ref<DummyIAPService> store = make<DummyIAPService>();
        Ref<IInAppPurchaseService> create(const std::string&) override { return store; }
    };
    Ref<OneStore> factory = make<OneStore>();
    StaticNativeExtension::instance().setInappPurchaseServiceFactory(factory);
    Ref<Line> line = make<Line>(player, 0, true);
    IHttpClient::init(line.get());
    Game game(player);
    int failures = 0;
    game.payments->getPurchaseFailure().add(bind(game.payments.get(), [&] { ++failures; }));
    ASSERT_TRUE(game.payments->makePurchase(game.payments->getGemItems()[0]));
    for (const char* product : {"murro.gems.1", "murro.gems.2"}) {
        EXPECT_EQ(game.payments->getProcessingPurchase(), "2");
        EXPECT_EQ(failures, 0);
        factory->store->endedProduct = product;
        factory->store->onPurchaseFailedSignal.dispatch("refused");
    }
    EXPECT_EQ(game.payments->getProcessingPurchase(), "");
    EXPECT_EQ(failures, 1);
}

/// Somebody may have paid for what it told.
TEST_F(Purchases, AnUnreadableListOfOrdersIsKeptAside) {
    std::string file = folder + "/payments/transaction_storage.json";
    TransactionStorage(folder).Store(PurchaseTransaction::Create("1", "murro.gems.1"));
    EXPECT_EQ(TransactionStorage(folder).Get("murro.gems.1")->referenceId, "1");
    std::filesystem::resize_file(file, 40);
    TransactionStorage orders(folder);
    EXPECT_FALSE(orders.Get("murro.gems.1"));
    orders.Store(PurchaseTransaction::Create("2", "murro.gems.2"));
    EXPECT_EQ(std::filesystem::file_size(file + ".broken"), 40u);
    EXPECT_TRUE(TransactionStorage(folder).Get("murro.gems.2"));
}

/// It is asked as the game begins.
TEST_F(Purchases, AStoreThatThrowsKeepsNobodyOut) {
    struct Broken : SimulatedStore {
        using SimulatedStore::SimulatedStore;
        void initialize(const std::vector<std::string>&, const std::string&, const Listener&) override {
            throw std::runtime_error("no such class");
        }
    };
    IStoreModule::install(make<Broken>(folder));
    Ref<HostInAppPurchase> shop = make<HostInAppPurchase>("");
    std::string why;
    shop->onFetchFailedSignal.add(bind(shop, [&](const std::string& reason) { why = reason; }));
    shop->fetch({"murro.gems.1"});
    EXPECT_EQ(why, "no such class");
}

/// A receipt is worth something only for what was paid, and once.
TEST_F(Purchases, ReceiptsAreChecked) {
    auto verify = [&](const std::string& product, const std::string& token, const std::string& account,
                      const std::string& signature) {
        std::string receipt =
            Dynamic::object({{"token", token}, {"product", product}, {"account", account}, {"signature", signature}})
                .toJson();
        return Cashier::answer(player, Dynamic::object({{"message_type", "verify"},
                                                        {"store_id", "murro.gems.5"},
                                                        {"receipt", base64Encode(receipt)}}))["error"]["code"]
            .toInt();
    };
    std::string own = Cashier::account("41"), other = Cashier::account("42");
    EXPECT_EQ(verify("murro.gems.5", "a", own, "made up"), 10001);
    EXPECT_EQ(verify("murro.gems.1", "a", own, SimulatedStore::sign("a", "murro.gems.1", own)), 10001);
    EXPECT_EQ(verify("murro.gems.5", "a", other, SimulatedStore::sign("a", "murro.gems.5", own)), 10001);
    EXPECT_EQ(verify("murro.gems.5", "a", own, SimulatedStore::sign("a", "murro.gems.5", own)), 0);
    EXPECT_TRUE(Cashier::release(player, "a")); // he plays on with another account: it goes with him
    EXPECT_EQ(Cashier::confirm(player, 0), "");
    EXPECT_EQ(verify("murro.gems.5", "a", own, SimulatedStore::sign("a", "murro.gems.5", own)), 0);
    EXPECT_EQ(Cashier::confirm(player, 0), "5");
    EXPECT_EQ(Cashier::confirm(player, 1), "");
    EXPECT_FALSE(Cashier::release(player, "a"));
    Cashier::hear(player, 1); // with what it has brought
    EXPECT_EQ(verify("murro.gems.5", "a", own, SimulatedStore::sign("a", "murro.gems.5", own)), 10020);
}

/// The game misses answers, reports what it has, and goes: nothing that was paid is missing, and nothing comes twice.
TEST_F(Purchases, WhatNobodyHeardOfComesAgain) {
    int bought = 0;
    auto buy = [&](const std::string& product) {
        std::string token = std::to_string(++bought), account = Cashier::account("41"),
                    receipt = Dynamic::object({{"token", token},
                                               {"product", product},
                                               {"account", account},
                                               {"signature", SimulatedStore::sign(token, product, account)}})
                                  .toJson();
        Dynamic message =
            Dynamic::object({{"message_type", "verify"}, {"store_id", product}, {"receipt", base64Encode(receipt)}});
        ASSERT_TRUE(Cashier::answer(player, message)["status"].toBool());
    };
    auto report = [&](int gems, int payments) {
        Dynamic result = Dynamic::object();
        ServerFeature::apply(player,
                             {"desk_goods",
                              {{"goods", "material:2:" + std::to_string(gems) + ","},
                               {"payments", std::to_string(payments)},
                               {"skins", "1"},
                               {"stamina", "40"}}},
                             result);
    };
    auto getGems = [&] { return player.part("goods")["material"]["2"].toInt(); };
    auto getGemsOf = [](int product) { return Tables::getInt("products", product, "gems"); };

    buy("murro.gems.5");
    EXPECT_EQ(Cashier::confirm(player, 0), "5");
    report(GEMS_AT_FIRST, 0); // the answer is lost, and he plays on
    buy("murro.gems.4");
    EXPECT_EQ(Cashier::confirm(player, 0), "5,4");
    int both = GEMS_AT_FIRST + getGemsOf(5) + getGemsOf(4);
    report(both, 2);
    Cashier::deliver(player);
    EXPECT_EQ(getGems(), both);

    // What is no item comes, too, and a report of before takes nothing of it away.
    std::string pack = Tables::getText("packs", 1, "google_inapp_id");
    buy(pack);
    EXPECT_EQ(Cashier::confirm(player, 2), "P1");
    report(both, 2);
    player.part("purchases")["3"].set("goods", Dynamic::fromJson(R"([{"type":"system","id":2,"amount":200},
        {"type":"murro_skin","id":7,"amount":1},{"type":"material","id":2,"amount":5}])"));
    for (int login : {1, 2}) {
        Cashier::deliver(player);
        EXPECT_EQ(player.part("energy")["stored"].toInt(), 240) << login;
        EXPECT_EQ(player.profile["murro_skins"].toText(), "1,7");
        EXPECT_EQ(getGems(), both + 5);
        EXPECT_EQ(Cashier::confirm(player, 3), "");
    }
}
