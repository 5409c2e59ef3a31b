#include "game/money/payments/PaymentManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "billing/IInAppPurchaseService.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/money/payments/PaymentPinger.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cstdlib>

namespace {

constexpr const char *NAME = "PaymentManager", *TRACKING = "PaymentTracking",
                     *PACK_BUYING_TIMESTAMP = "pack_buying_timestamp";
const std::string ORDERED = "ordered_"; // and its reference id
constexpr int PING_RETRIES = 10;
constexpr double LONGEST_RESTORE_DELAY = 300;
constexpr double EMULATED_STEP = 3; // seconds; without a store a purchase takes two of them

/// Who buys, as the store gets to know it.
struct PPSUserData : IUserData {
    PPSUserData(const std::string& playerId, const std::string& countryCode)
        : _playerId(playerId), _countryCode(countryCode) {}
    std::string getPlayerId() const override { return _playerId; }
    std::string getCountryCode() const override { return _countryCode; }
    std::string getCampaignId() const override { return ""; }

private:
    std::string _playerId, _countryCode;
};

void addOnce(std::vector<std::string>& list, const std::string& text) {
    if (!text.empty()) addUnique(list, text);
}

const PaymentStruct* findProduct(const std::vector<PaymentStruct>& products, int defId) {
    auto found = std::find_if(products.begin(), products.end(),
                              [defId](const PaymentStruct& product) { return product.def_id == defId; });
    return found != products.end() ? &*found : nullptr;
}

} // namespace

// What is sold

PaymentManager::PaymentManager(IPackManager* packManager, ProductsLoaderCSV* productsLoader,
                               PacksLoaderCSV* packsLoader)
    : _packManager(packManager), _paymentPinger(make<PaymentPinger>()) {
    initGemItems(*productsLoader);
    packManager->onEvaluatePack().add(bind(this, &PaymentManager::initPackItems));
    initPackItems(packManager->getActivePacks(), packsLoader);
}

std::string PaymentManager::getStoreId(const std::string& appleInappId, const std::string& googleInappId) {
    if (Config::isPlatform(Config::PLATFORM_APPLE)) return appleInappId;
    bool hasGoogleIds = Config::isPlatform(Config::PLATFORM_GOOGLE) || Config::isPlatform(Config::PLATFORM_HUAWEI) ||
                        Config::isEmulator();
    return hasGoogleIds ? googleInappId : "";
}

void PaymentManager::initGemItems(ProductsLoaderCSV& productsLoader) {
    std::vector<int> ids = productsLoader.getKeys();
    std::stable_sort(ids.begin(), ids.end(),
                     [&](int a, int b) { return productsLoader.getGems(a) < productsLoader.getGems(b); });
    for (int id : ids) {
        std::string storeId = getStoreId(productsLoader.getAppleInappId(id), productsLoader.getGoogleInappId(id));
        if (storeId.empty()) continue;
        _gems_products.push_back({PaymentStruct::PRODUCT_TYPE_GEM, id, storeId, formatNumber(id)});
        sellAs(formatNumber(id), storeId);
    }
}

void PaymentManager::sellAs(const std::string& referenceId, const std::string& storeId) {
    if (storeId.empty()) return;
    _soldAs[referenceId] = storeId;
    addStoreId(storeId);
}

/// The store is asked for all packs, also those that may come later or are over: somebody may have paid for one.
void PaymentManager::initPackItems(const IPackManager::Packs& packs, PacksLoaderCSV* packsLoader) {
    _packs_products.clear();
    for (const PackDef& pack : packs) {
        if (pack.id < 1) {
            MurroError::warning("PaymentManager.initpPackItems", "packId is invalid: " + formatNumber(pack.id));
            continue;
        }
        _packs_products.push_back(
            {PaymentStruct::PRODUCT_TYPE_PACK, pack.id,
             getStoreId(packsLoader->getAppleInappId(pack.id), packsLoader->getGoogleInappId(pack.id)),
             PACK_PREFIX + formatNumber(pack.id)});
    }
    for (int id : packsLoader->getKeys())
        sellAs(PACK_PREFIX + formatNumber(id),
               getStoreId(packsLoader->getAppleInappId(id), packsLoader->getGoogleInappId(id)));
    _packUpdate.dispatch();
}

const PaymentStruct* PaymentManager::getPackItem(int defId) const { return findProduct(_packs_products, defId); }

void PaymentManager::addProduct(const PaymentStruct& product) {
    std::erase_if(_otherProducts, [&](const PaymentStruct& other) {
        return other.product_type == product.product_type && other.def_id == product.def_id;
    });
    _otherProducts.push_back(product);
    sellAs(product.reference_id, product.store_id);
}

const PaymentStruct* PaymentManager::getProduct(int productType, int defId) const {
    for (const std::vector<PaymentStruct>* list : {&_gems_products, &_packs_products, &_otherProducts})
        for (const PaymentStruct& product : *list)
            if (product.product_type == productType && product.def_id == defId) return &product;
    return nullptr;
}

void PaymentManager::addStoreId(const std::string& storeId) { addOnce(_storeIds, storeId); }

std::optional<StoreItemDef> PaymentManager::getStoreItem(const std::string& storeId) {
    if (storeId.empty() || !_inAppPurchaseService) return {};
    Ref<IProductInfo> product = _inAppPurchaseService->getProductInfo(storeId);
    if (product)
        return StoreItemDef{product->getFormattedPrice(), product->getPriceAmount(), product->getPriceCurrencyCode()};
    if (!Config::isEmulator())
        MurroError::warning("PaymentManager.getStoreItem - product==null",
                            "p_storeId: " + storeId +
                                " initialized: " + (_inAppPurchaseService->isInitialized() ? "true" : "false") +
                                " needFetch: " + (_inAppPurchaseService->needFetch() ? "true" : "false"));
    return {};
}

// The store

void PaymentManager::initService(const std::string& country, const std::string& playerId, const std::string&) {
    if (_inAppPurchaseService) return;
    MurroError::info("PaymentManager.initService with id " + playerId);
    Ref<IInAppPurchaseService> store = _inAppPurchaseService =
        StaticNativeExtension::instance().getInappPurchaseService(Session::payment_endpoint);
    store->setUserData(PPSUserData(playerId, country));
    store->onInitializedSignal.add(bind(this, &PaymentManager::onInitialize_handler), true);
    store->onPurchaseSuccessSignal.add(bind(this, &PaymentManager::onPurchaseSuccess));
    store->onPurchaseClaimedSignal.add(bind(this, &PaymentManager::onPurchaseClaimed));
    store->onPurchaseFailedSignal.add(bind(this, &PaymentManager::onPurchaseFailure_handler));
    store->onPurchaseUserCanceledSignal.add(bind(this, &PaymentManager::onUserCanceled_handler));
    store->onConsumeSignal.add(bind(this, &PaymentManager::onConsumeDone_handler));
    store->onPps.add(bind(this, &PaymentManager::onPps));
    store->onFetchDoneSignal.add(bind(this, &PaymentManager::onFetchDone_handler));
    store->onFetchFailedSignal.add(bind(this, &PaymentManager::onFetchFailure_handler));
    store->init();
}

void PaymentManager::onInitialize_handler() {
    MurroError::info("PaymentManager.onInitialize_handler");
    MurroError::info("PaymentManager.fetchProducts " + join(_storeIds, ","));
    _inAppPurchaseService->fetch(_storeIds);
}

void PaymentManager::onFetchDone_handler(const std::vector<std::string>& invalidIds) {
    MurroError::info("PaymentManager.onFetchDone_handler");
    for (const std::string& id : invalidIds) MurroError::warning("PaymentManager.paymentCancelled", "productId " + id);
    _fetchDone.dispatch();
    restoreNow();
}

void PaymentManager::onFetchFailure_handler(const std::string& errorMessage) {
    resetProcessing();
    MurroError::warning(NAME, "PaymentManager.onFetchFailure_handler: " + errorMessage, false);
}

/// The store delivers again what was paid and not confirmed there, such as a purchase that a restart interrupted.
void PaymentManager::restore() {
    _restoreTweenStep = GTween::delay(_restoreDelay, bind(this, &PaymentManager::restoreNow));
    _restoreDelay = std::min(2 * _restoreDelay, LONGEST_RESTORE_DELAY);
}

void PaymentManager::restoreNow() {
    if (_inAppPurchaseService) _inAppPurchaseService->restorePurchases();
}

// A purchase

bool PaymentManager::makePurchase(const PaymentStruct& product) {
    if (!_processingPurchase.empty()) {
        MurroError::warning(NAME, "makePurchase: uz prebieha ina transakcia", false);
        return false;
    }
    if (product.product_type == PaymentStruct::PRODUCT_TYPE_PACK && _packManager &&
        _packManager->isMaxBought(product.def_id))
        return false; // an older payment has come meanwhile
    if (Config::isEmulator()) {
        markProcessing(product);
        auto confirm = bind(this, [this] { onPingPaymentCompleted(std::string(_processingPurchase)); });
        GTween::delay(EMULATED_STEP, bind(this, [confirm] { GTween::delay(EMULATED_STEP, confirm); }));
        return true;
    }
    markProcessing(product); // first: it may fail at once
    if (_inAppPurchaseService && _inAppPurchaseService->makePurchase(product.store_id, product.reference_id))
        return !_processingPurchase.empty();
    resetProcessing();
    resetPackBuyTimestamp();
    return false;
}

double PaymentManager::getOrderTime(const std::string& referenceId) {
    constexpr double LONGEST = 3 * 86400;
    double now = ServerTime::getTimestamp(),
           ordered = PersistentStorageService::instance().getInt(ORDERED + referenceId);
    return now - ordered < LONGEST ? ordered : now;
}

void PaymentManager::markProcessing(const PaymentStruct& product) {
    PersistentStorageService::instance().setInt(ORDERED + product.reference_id, ServerTime::now());
    addOnce(_notProcessed, product.reference_id);
    if (isPack(product)) savePackBuyTimestamp();
    setProcessingPurchase(product.reference_id);
}

void PaymentManager::resetProcessing() {
    std::erase(_notProcessed, _processingPurchase);
    setProcessingPurchase("");
}

void PaymentManager::setProcessingPurchase(const std::string& referenceId) {
    if (std::exchange(_processingPurchase, referenceId) != referenceId) onProcessingChanged.dispatch();
}

bool PaymentManager::isProcessing(const std::string& storeId) const {
    return !_processingPurchase.empty() && getStoreIdFromProductDefId(_processingPurchase) == storeId;
}

/// The store may deliver an older purchase while another one is under way: that goes on.
bool PaymentManager::forget(const std::string& storeId) {
    bool isExpected = isProcessing(storeId);
    std::erase_if(_notProcessed, [&](const std::string& id) { return getStoreIdFromProductDefId(id) == storeId; });
    std::erase(_unConsumedProducts, storeId);
    if (!isExpected) return false;
    resetProcessing();
    resetPackBuyTimestamp();
    return true;
}

/// Nobody hears of trouble with what the store delivers again: the player has bought nothing now.
void PaymentManager::purchaseFailed(const std::string& storeId) {
    if (forget(storeId)) _purchaseFailure.dispatch();
}

void PaymentManager::onPurchaseClaimed(const std::string& storeId) {
    if (forget(storeId)) _purchaseCompleted.dispatch("");
}

std::string PaymentManager::getFailureText() const {
    return LocalizationManager::trans(_inAppPurchaseService && _inAppPurchaseService->mayBePaid ? "MOB196" : "PAY01");
}

void PaymentManager::onUserCanceled_handler(const std::string& data) {
    purchaseFailed(_inAppPurchaseService->endedProduct);
    MurroError::info("PaymentManager.onUserCanceled " + data);
}

/// It may have been paid all the same: then the store delivers it.
void PaymentManager::onPurchaseFailure_handler(const std::string& errorMessage) {
    purchaseFailed(_inAppPurchaseService->endedProduct);
    restore();
    MurroError::warning(NAME, "PaymentManager.onPurchaseFailure_handler: " + errorMessage, false);
}

void PaymentManager::onPps(bool success, const std::string& errorMessage) {
    if (success) return MurroError::info("PaymentManager onPpsDone_handler");
    purchaseFailed(getStoreIdFromProductDefId(_processingPurchase));
    MurroError::warning(NAME, "PaymentManager.onPpsFailed_handler: " + errorMessage, false);
}

void PaymentManager::onPurchaseSuccess(const std::string& storeId) {
    MurroError::info("PaymentManager.onPurchaseSuccess");
    addOnce(_unConsumedProducts, storeId); // the store may deliver it twice
    _restoreDelay = RESTORE_DELAY;
    pingPayment();
    if (isProcessing(storeId)) _purchaseSuccess.dispatch();
}

// The game server

void PaymentManager::setCount(const std::function<int()>& getCount) { _paymentPinger->getCount = getCount; }

void PaymentManager::pingPayment() {
    if (isDisposed()) return;
    _paymentPinger->getFailed().addOnce(bind(this, &PaymentManager::onPingPaymentFailed));
    _paymentPinger->getCompleted().remove(bind(this, &PaymentManager::onPingPaymentCompleted));
    _paymentPinger->getCompleted().addOnce(bind(this, &PaymentManager::onPingPaymentCompleted));
    _paymentPinger->sendRequest(PING_RETRIES);
}

void PaymentManager::onPingPaymentCompleted(const std::string& confirmedIds) {
    if (!confirmedIds.empty()) MurroError::warning(TRACKING, "onPingPaymentCompleted with ids: " + confirmedIds);
    for (const std::string& id : split(confirmedIds, ",")) {
        std::erase(_notProcessed, id);
        std::string storeId = getStoreIdFromProductDefId(id);
        if (storeId.empty()) continue;
        if (_inAppPurchaseService) _inAppPurchaseService->confirmPendingProduct(storeId);
        auto open = std::find(_unConsumedProducts.begin(), _unConsumedProducts.end(), storeId);
        if (open != _unConsumedProducts.end()) _unConsumedProducts.erase(open);
        else
            MurroError::warning(TRACKING,
                                "onPingPaymentCompleted product " + storeId + " consumed but not in present in array!");
    }
    _paymentPinger->getFailed().remove(bind(this, &PaymentManager::onPingPaymentFailed));
    if (contains(split(confirmedIds, ","), _processingPurchase)) resetProcessing();
    if (_processingPurchase.empty()) resetPackBuyTimestamp();
    _purchaseCompleted.dispatch(confirmedIds);
    if (!confirmedIds.empty() && !_unConsumedProducts.empty()) pingPayment(); // another was paid meanwhile
}

/// It stays with the store, which delivers it again in a while, or at the next start.
void PaymentManager::onPingPaymentFailed() {
    // Its answer may still come, and then counts. While the store's dialog is open it was about an older one.
    bool isExpected = contains(_unConsumedProducts, getStoreIdFromProductDefId(_processingPurchase));
    if (isExpected) setProcessingPurchase("");
    restore();
    if (isExpected) _purchasePingPaymentFailed.dispatch();
}

void PaymentManager::onConsumeDone_handler(bool success, const std::string& storeId, const std::string& errorMessage) {
    _paymentPinger->stopRequest();
    if (success) return MurroError::warning(NAME, "onConsumeDone_handler success " + storeId, false);
    purchaseFailed(storeId);
    MurroError::warning(NAME, "PaymentManager.onConsumeFailure_handler: " + errorMessage, false);
}

void PaymentManager::consumeAllProducts() {
    if (_inAppPurchaseService)
        for (const std::string& storeId : _storeIds) _inAppPurchaseService->confirmPendingProduct(storeId);
    _unConsumedProducts.clear();
}

std::string PaymentManager::getStoreIdFromProductDefId(const std::string& id) const {
    if (id.empty()) return "";
    auto known = _soldAs.find(id.starts_with(GIFT_PREFIX) ? PACK_PREFIX + id.substr(1) : id);
    if (known != _soldAs.end()) return known->second;
    MurroError::warning("PaymentManager.getStoreIdFromProductDefId", "Unknown store_id for product " + id);
    return "";
}

// Packs: one at a time, also over a restart

void PaymentManager::savePackBuyTimestamp() {
    _packStartBuyTimestamp = ServerTime::now();
    PersistentStorageService::instance().setInt(PACK_BUYING_TIMESTAMP, _packStartBuyTimestamp);
}

void PaymentManager::resetPackBuyTimestamp() {
    _packStartBuyTimestamp = 0;
    PersistentStorageService::instance().setInt(PACK_BUYING_TIMESTAMP, 0);
}

int PaymentManager::getRemainingTimeForPackBuyable() {
    if (_packStartBuyTimestamp == UNREAD)
        _packStartBuyTimestamp = std::max(0, PersistentStorageService::instance().getInt(PACK_BUYING_TIMESTAMP, 0));
    return truncToInt(_packStartBuyTimestamp + PACK_BUY_TIMEOUT - ServerTime::getTimestamp());
}

void PaymentManager::update(double deltaMs) {
    if (!isDisposed()) _paymentPinger->update(deltaMs);
}

void PaymentManager::dispose_protected() {
    MurroError::info("PaymentManager.dispose_protected");
    // first: the service gives up what runs, and the popups that listen have no manager any more
    for (ListenerList* list :
         std::initializer_list<ListenerList*>{&_purchaseCompleted, &_fetchDone, &_packUpdate, &_purchaseSuccess,
                                              &_purchaseFailure, &_purchasePingPaymentFailed, &onProcessingChanged})
        list->removeAll();
    if (_inAppPurchaseService) {
        MurroError::info("PaymentManager.dispose_protected - _inAppPurchaseService is disposed");
        _inAppPurchaseService->dispose();
    }
    _paymentPinger->dispose();
    AbstractGameObject::dispose_protected();
}
