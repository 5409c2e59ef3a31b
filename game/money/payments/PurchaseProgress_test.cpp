#include "billing/IInAppPurchaseService.h"
#include "client/storage/PersistentStorage.h"
#include "client/testing/FakeHttpClient.h"
#include "client/testing/MemoryStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/money/payments/PackManagerServerApi.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PurchaseProgress.h"
#include "host/services/StaticNativeExtension.h"
#include <gtest/gtest.h>

namespace {

using P = PurchaseProgress;

/// The store's dialog stays open until the test answers it.
struct SlowStore : DummyIAPService {
    int asked = 0;
    bool isOpen = true;
    bool makePurchase(const std::string&, const std::string&) override { return ++asked, isOpen; }
    void pay(const std::string& storeId) { onPurchaseSuccessSignal.dispatch(storeId); }
    void giveUp(const std::string& storeId) {
        endedProduct = storeId;
        onPurchaseUserCanceledSignal.dispatch("");
    }
};

struct OneStore : IIAPServiceFactory {
    Ref<SlowStore> store = make<SlowStore>();
    Ref<IInAppPurchaseService> create(const std::string&) override { return store; }
};

/// Gems 1 and 2 are sold in the one shop, pack 7 in the other.
struct Purchase : testing::Test {
    Ref<OneStore> factory = make<OneStore>();
    SlowStore& store = *factory->store;
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<ProductsLoaderCSV> products = make<ProductsLoaderCSV>();
    Ref<PacksLoaderCSV> packs = make<PacksLoaderCSV>();
    Ref<PackManagerServerApi> packManager = make<PackManagerServerApi>(nullptr, nullptr, nullptr);
    Ref<PaymentManager> payments;
    int refused = 0;

    Purchase() {
        if (!PersistentStorage::isInitialized())
            PersistentStorage::init(
                [](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
        ServerTime::setTimestamp(1700000000);
        StaticNativeExtension::instance().setInappPurchaseServiceFactory(factory);
        IHttpClient::init(http.get());
        products->read("id|google_inapp_id|gems\n1|gems.1|50\n2|gems.2|80\n");
        packs->read("id|google_inapp_id\n7|pack.7\n");
        payments = make<PaymentManager>(packManager, products, packs);
        payments->initService("GB", "41", "");
    }
    ~Purchase() override {
        payments->dispose();
        packManager->dispose();
        GTween::disposeAll();
        IHttpClient::init(nullptr);
        StaticNativeExtension::instance().reset();
        ServerTime::reset();
    }

    Ref<PurchaseProgress> openShop(bool isForGems = true) {
        auto progress = make<PurchaseProgress>(
            payments.get(), [isForGems](const std::string& id) { return id.starts_with("P") != isForGems; },
            [] { return 0; });
        progress->onRefused.add(bind(progress.get(), [this] { ++refused; }));
        return progress;
    }
    const PaymentStruct& gems(size_t index) { return payments->getGemItems()[index]; }
    void pass(PurchaseProgress& progress, int seconds) {
        for (int i = 0; i < seconds; ++i) payments->update(1000), progress.update(1);
    }
    void confirm(const std::string& ids) { // by the game server, to whatever asked last
        for (size_t i = http->sent.size(); i-- > 0;)
            if (http->sent[i].open && http->sent[i].exchange.url.find("AJAX") != std::string::npos)
                return http->answer(i, R"({"result":"OK","confirmed":")" + ids + "\"}");
        FAIL() << "nobody asks";
    }
};

} // namespace

TEST_F(Purchase, IsFollowedFromTheTapToTheGems) {
    Ref<PurchaseProgress> shop = openShop(), other = openShop(false);
    shop->buy(gems(0), "GemsPopup");
    shop->buy(gems(0), "GemsPopup"); // a hurried thumb
    shop->buy(gems(1), "GemsPopup");
    other->update(1);
    EXPECT_EQ(store.asked, 1);
    EXPECT_EQ(shop->getState(), P::STATE_WAITING_FOR_EXTERNAL_API_PAYMENT);
    EXPECT_EQ(other->getState(), P::STATE_WAITING_FOR_OTHER_PAYMENT);
    EXPECT_FALSE(shop->canLeave());
    store.pay("gems.1");
    EXPECT_EQ(shop->getState(), P::STATE_WAITING_FOR_CONFIRMATION_FAZA_1);
    EXPECT_TRUE(shop->isFollowing("P7,1") && !shop->isFollowing("P7,2") && !other->isFollowing("1"));
    confirm("1");
    EXPECT_EQ(shop->getState(), P::STATE_PAYMENT_COMPLETED);
    EXPECT_EQ(other->getState(), P::STATE_DEFAULT);
    shop->buy(gems(0), "GemsPopup"); // he takes the first ones before
    EXPECT_EQ(store.asked, 1);
    shop->taken();
    shop->buy(gems(0), "GemsPopup");
    EXPECT_EQ(store.asked, 2);
    EXPECT_EQ(refused, 0);
}

TEST_F(Purchase, GivenUpOrRefusedOpensTheShopAgain) {
    Ref<PurchaseProgress> shop = openShop();
    shop->buy(gems(0), "GemsPopup");
    store.giveUp("gems.1");
    EXPECT_EQ(shop->getState(), P::STATE_DEFAULT);
    EXPECT_EQ(refused, 0); // the payment manager's listeners tell him
    store.isOpen = false;
    shop->buy(gems(0), "GemsPopup");
    EXPECT_EQ(shop->getState(), P::STATE_DEFAULT);
    EXPECT_EQ(refused, 1);
    EXPECT_TRUE(payments->getProcessingPurchases().empty());
}

/// The dialog hangs: he may leave after a while, and hears of that. The server is slow: the shop goes on waiting.
TEST_F(Purchase, TakesItsTime) {
    Ref<PurchaseProgress> shop = openShop();
    shop->buy(gems(0), "GemsPopup");
    int changes = 0;
    shop->onChanged.add(bind(shop.get(), [&] { ++changes; }));
    pass(*shop, 4);
    EXPECT_TRUE(!shop->canLeave() && changes == 0);
    pass(*shop, 2);
    EXPECT_TRUE(shop->canLeave() && changes == 1);
    store.pay("gems.1");
    pass(*shop, 32);
    EXPECT_EQ(shop->getState(), P::STATE_WAITING_FOR_CONFIRMATION_FAZA_2);
    pass(*shop, 60); // nobody asks the server any more: its answer still counts
    EXPECT_EQ(shop->getState(), P::STATE_WAITING_FOR_CONFIRMATION_FAZA_2);
    confirm("1");
    EXPECT_EQ(shop->getState(), P::STATE_PAYMENT_COMPLETED);
}

/// He closes the shop while the server is busy. The next one goes on with the same purchase, or finds it done.
TEST_F(Purchase, OutlivesItsShop) {
    for (bool isReopened : {true, false}) {
        Ref<PurchaseProgress> closed = openShop();
        closed->buy(gems(0), "GemsPopup");
        store.pay("gems.1");
        closed->dispose();
        std::string confirmed;
        payments->getPurchaseCompleted().add(
            bind(payments.get(), [&confirmed](const std::string& ids) { confirmed += ids; }));
        Ref<PurchaseProgress> next = isReopened ? openShop() : nullptr;
        EXPECT_TRUE(!next || next->getState() == P::STATE_WAITING_FOR_CONFIRMATION_FAZA_2);
        confirm("1");
        payments->getPurchaseCompleted().removeAll();
        EXPECT_EQ(confirmed, "1"); // so it is given to him
        EXPECT_EQ(closed->getState(), P::STATE_WAITING_FOR_CONFIRMATION_FAZA_1);
        EXPECT_EQ((next ? next : openShop())->getState(), next ? P::STATE_PAYMENT_COMPLETED : P::STATE_DEFAULT);
    }
}
