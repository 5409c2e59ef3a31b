#include "client/testing/FakeHttpClient.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/testing/QuietCore.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PaymentPinger.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {

constexpr int NOW = 1700000000;

struct Packs : testing::Test {
    Ref<QuietCore> core = make<QuietCore>();
    Ref<DataManager> dataManager = make<DataManager>(core.get());
    Ref<LoadersManager> tables = make<LoadersManager>();
    Ref<PackManagerServerApi> packs;
    int evaluated = 0, changed = 0;

    Packs() {
        ServerTime::setTimestamp(NOW);
        tables->init(1);
        tables->getPacksLoader()->read("id|duration|max_buy_count|g_icon\n3|600|1|basket\n5|600|2|basket\n9|60|1|\n");
        packs = make<PackManagerServerApi>(tables, dataManager, nullptr);
        packs->onEvaluatePack().add(
            bind(packs.get(), [this](const IPackManager::Packs&, PacksLoaderCSV*) { ++evaluated; }));
        packs->getPacksMapChangedSignal().add(bind(packs.get(), [this] { ++changed; }));
    }
    ~Packs() override {
        packs->dispose();
        tables->dispose();
        dataManager->dispose();
        GTween::disposeAll();
        ServerTime::reset();
    }
    void answer(const std::string& records) {
        packs->serverApiActivePack_completed(Dynamic::fromJson("{\"records\":" + records + "}"));
    }
    std::string active() {
        std::string ids;
        for (const PackDef& pack : packs->getActivePacks())
            ids += std::to_string(pack.id) + ":" + std::to_string(pack.getRemainingTime()) + " ";
        return ids;
    }
};

} // namespace

TEST_F(Packs, RunFromWhenTheyAreFirstSeen) {
    packs->init(Dynamic::fromJson(R"({"packs_b":"5","packs_v":{"def_id":9}})"));
    answer("[{\"def_id\":3,\"viewed\":0},{\"def_id\":5,\"viewed\":" + std::to_string(NOW - 100) +
           "},{\"def_id\":9,\"viewed\":" + std::to_string(NOW - 60) + "},{\"def_id\":0},null]");
    EXPECT_EQ(active(), "3:600 5:500 ");
    EXPECT_EQ(packs->getViewedPackCount(), 2);
    EXPECT_EQ(packs->getPacksWithDefId(3).size(), 2u); // they share a button
    EXPECT_EQ(packs->getPackWithHighestDefId()->id, 5);
    packs->buyPack(5); // for the second time
    EXPECT_EQ(active(), "3:600 ");
    EXPECT_TRUE(packs->isMaxBought(5) && packs->canShowPack());
    EXPECT_EQ(changed, 1);
    ServerTime::setTimestamp(NOW + 600);
    packs->buyPack(9);
    EXPECT_FALSE(packs->haveActivePacks()) << "the other one's time is over";
    answer("[]");
    EXPECT_EQ(evaluated, 1);
}

/// It asks until the server names purchases, less and less often, and gives up at last.
TEST(PaymentPinger, AsksUntilItIsAnswered) {
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    IHttpClient::init(http.get());
    Ref<PaymentPinger> pinger = make<PaymentPinger>();
    std::string confirmed;
    int failures = 0;
    pinger->getCompleted().add(bind(pinger.get(), [&](const std::string& ids) { confirmed += ids + ";"; }));
    pinger->getFailed().add(bind(pinger.get(), [&] { ++failures; }));
    auto pass = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) pinger->update(100);
    };
    pinger->sendRequest(10);
    pinger->sendRequest(10);
    auto sent = [&] {
        return std::count_if(http->sent.begin(), http->sent.end(),
                             [](const auto& s) { return s.exchange.url.find("AJAX") != std::string::npos; });
    };
    auto reply = [&](const std::string& body) {
        for (size_t i = 0; i < http->sent.size(); ++i)
            if (http->sent[i].exchange.url.find("AJAX") != std::string::npos) http->answer(i, body);
    };
    EXPECT_EQ(sent(), 1);
    reply(R"({"result":"OK","confirmed":""})");
    pass(2);
    EXPECT_EQ(sent(), 2);
    reply("<html>out of order</html>");
    pass(3);
    EXPECT_EQ(sent(), 3);
    reply(R"({"confirmed":12})");
    EXPECT_EQ(confirmed, "12;");
    pass(100);
    EXPECT_EQ(sent(), 3);
    pinger->sendRequest(1);
    for (int i = 0; i < 5; ++i) reply("{}"), pass(5);
    EXPECT_EQ(sent(), 5);
    EXPECT_EQ(failures, 1);
    pinger->sendRequest(1); // nobody answers at all
    pass(41);
    EXPECT_EQ(failures, 2);
    pinger->dispose();
    IHttpClient::init(nullptr);
}
