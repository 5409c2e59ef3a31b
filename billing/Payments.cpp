/*
 * Passes a purchase along a chain of callbacks: BuyProduct asks the backend, created stores the
 * order and calls the store, whose listener leads to verify and verified. There a paid purchase
 * waits until the game calls ConfirmPendingProduct. Two sets of product ids carry the state
 * between the callbacks: _inProgress holds back a second order for a product, _verifying a second
 * check of its receipt. Results leave through finish, and initialize has to succeed before
 * anything can be bought.
 */
#include "billing/Payments.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/files/GFileSystem.h"

static constexpr const char* LOG_TAG = "Payments";

static void log(const std::string& text) { MurroError::info(LOG_TAG, text); }
static void warn(const std::string& text) { MurroError::warning(LOG_TAG, text, false); }

// The store is looked up once, here, so it has to be installed before this object is made. _store
// must stay declared before _backend, whose initializer reads it.
Payments::Payments(const std::string& playerId, const std::string& apiUrl)
    : _store(IStoreModule::instance()), _playerId(playerId),
      _backend(make<BackendManager>(playerId, apiUrl, _store ? _store->getPaymentSystem() : "")),
      _transactions(GFileSystem::storageDirectory) {}

void Payments::initialize(const std::vector<std::string>& productIds, const Callback<>& succeeded,
                          const Callback<const std::string&>& failed) {
    if (!_store) return failed("PurchasingUnavailable");
    auto fail = [failed](const std::string& reason) {
        warn("Initialization failed! reason=" + reason);
        failed(reason);
    };
    try {
        _store->initialize(productIds, sha256Hex(_playerId),
                           {.initialized = bind(this,
                                                [this, succeeded] {
                                                    _initialized = true;
                                                    log("Initialization succeeded.");
                                                    succeeded();
                                                }),
                            .initializationFailed = bind(this, fail),
                            .purchased = bind(this, &Payments::OnPurchaseSucceeded),
                            .purchaseFailed = bind(this, &Payments::OnPurchaseFailed)});
    } catch (const std::exception& error) { // he can play without a store
        fail(error.what());
    }
}

const StoreProduct* Payments::GetProduct(const std::string& productId) const {
    return _initialized && _store ? _store->getProduct(productId) : nullptr;
}

// From the tap to the store

void Payments::BuyProduct(const std::string& productId, const std::string& productReferenceId) {
    log("Buy product. productId=" + productId + " referenceId=" + productReferenceId);
    if (!_initialized) return finish(productId, ResultCode::PurchasingUnavailable);
    const StoreProduct* product = GetProduct(productId);
    if (!product) {
        warn("Product with this id not exist! productId=" + productId);
        return finish(productId, ResultCode::ProductUnavailable);
    }
    if (productReferenceId.empty()) warn("Product ReferenceId is missing! productId=" + productId);
    // With a receipt the product is checked again and no second order is made; without one the
    // first attempt is still under way, and this tap ends as ExistingPurchasePending.
    if (!_inProgress.insert(productId).second) // paid for already, but not granted yet: that one goes on
        return product->hasReceipt() ? verify(*product) : finish(productId, ResultCode::ExistingPurchasePending);
    PurchaseTransaction transaction = PurchaseTransaction::Create(productReferenceId, productId);
    log("Send create to server. transaction=" + transaction.toString());
    _backend->CreatePaymentAsync(
        transaction.orderId, productReferenceId, *product,
        bind(this, [this, transaction](const ServerResponse& response) { created(transaction, response); }));
}

void Payments::created(const PurchaseTransaction& transaction, const ServerResponse& response) {
    if (!response.Success) {
        // It leaves the set before finish, so that a listener that buys again at once is not
        // turned away as pending.
        _inProgress.erase(transaction.productId);
        warn("Product creation failed! orderId=" + transaction.orderId + " reason=" + response.Error);
        return finish(transaction.productId, ResultCode::CreationFailed, response.Error);
    }
    // Stored before the store's dialog opens: if the game dies after the payment, the next
    // delivery finds this order on the device.
    _transactions.Store(transaction);
    if (_store) _store->initiatePurchase(transaction.productId);
}

// What the store delivers is verified before anybody gets anything for it

void Payments::OnPurchaseSucceeded(const StoreProduct& product) {
    log("Purchase succeeded. productId=" + product.id);
    // A purchase from an earlier session comes here without BuyProduct, so it is entered now. A
    // tap on the same product then leads to its receipt and not to a second order.
    _inProgress.insert(product.id);
    verify(product);
}

void Payments::verify(const StoreProduct& product) {
    if (!_verifying.insert(product.id).second) return; // delivered twice at once
    const PurchaseTransaction* open = _transactions.Get(product.id);
    // Copied at once, since open points into the storage's list. Without a stored order both stay
    // empty, and the receipt is sent to the backend all the same.
    std::string orderId = open ? open->orderId : "", referenceId = open ? open->referenceId : "";
    log("Send verify to server. productId=" + product.id + ", orderId=" + orderId + ", referenceId=" + referenceId);
    _backend->VerifyPaymentAsync(
        orderId, referenceId, product,
        bind(this, [this, id = product.id](const ServerResponse& response) { verified(id, response); }));
}

void Payments::verified(const std::string& productId, const ServerResponse& response) {
    if (!_verifying.erase(productId)) return; // it was confirmed meanwhile
    if (response.Success) {
        log("Payment successfully verified. productId=" + productId);
        // The product stays in _inProgress until the game confirms it, so a tap in between makes
        // no new order.
        return finish(productId, ResultCode::PaymentVerified);
    }
    if (response.IsPaymentAlreadyClaimed) {
        warn("Product already claimed! Consuming silently in background. productId=" + productId);
        confirm(productId);
        return finish(productId, ResultCode::AlreadyClaimed);
    }
    // The stored order stays, so that the receipt is checked under the same orderId when the store
    // delivers it again.
    _inProgress.erase(productId);
    warn("Product verification failed! productId=" + productId + ", reason=" + response.Error);
    finish(productId, ResultCode::VerificationFailed, response.Error);
}

void Payments::OnPurchaseFailed(const StoreProduct& product, StoreFailure reason) {
    log("Purchase failed. productId=" + product.id + " reason=" + std::to_string(int(reason)));
    // A duplicate with a receipt and a stored order is an unfinished purchase, so it is verified;
    // lacking either, it is reported as a failure below.
    if (reason == StoreFailure::DUPLICATE_TRANSACTION && product.hasReceipt() && _transactions.Get(product.id))
        return verify(product);
    _inProgress.erase(product.id);
    if (!product.hasReceipt()) _transactions.Remove(product.id); // one that is paid still needs its order
    // There is no default: a new StoreFailure value needs a case here, or the purchase would end
    // without a result for the listeners.
    switch (reason) {
    case StoreFailure::PURCHASING_UNAVAILABLE: return finish(product.id, ResultCode::PurchasingUnavailable);
    case StoreFailure::EXISTING_PURCHASE_PENDING: return finish(product.id, ResultCode::ExistingPurchasePending);
    case StoreFailure::PRODUCT_UNAVAILABLE: return finish(product.id, ResultCode::ProductUnavailable);
    case StoreFailure::SIGNATURE_INVALID: return finish(product.id, ResultCode::SignatureInvalid);
    case StoreFailure::USER_CANCELLED: return finish(product.id, ResultCode::UserCancelled);
    case StoreFailure::PAYMENT_DECLINED: return finish(product.id, ResultCode::PaymentDeclined);
    case StoreFailure::DUPLICATE_TRANSACTION: return finish(product.id, ResultCode::DuplicateTransaction);
    case StoreFailure::UNKNOWN: return finish(product.id, ResultCode::Unknown);
    }
}

// The end

bool Payments::ConfirmPendingProduct(const std::string& productId) {
    if (!GetProduct(productId)) {
        warn("Product with this id not exist! productId=" + productId);
        return false;
    }
    confirm(productId);
    return true;
}

void Payments::confirm(const std::string& productId) {
    log("Confirm pending product. productId=" + productId);
    // Clearing _verifying makes verified ignore an answer that is still on its way. The order is
    // removed last, so it is still stored if the game dies before the store has been told.
    _inProgress.erase(productId);
    _verifying.erase(productId);
    if (_store) _store->confirmPendingPurchase(productId);
    _transactions.Remove(productId);
}

void Payments::FetchAdditionalProducts(const std::vector<std::string>& productIds, const Callback<>& fetchSucceeded) {
    // Nothing is asked of the store then, and fetchSucceeded is not called.
    if (!_initialized || !_store || productIds.empty()) return warn("Trying to do empty fetch!");
    log("Fetching additional products! storeIds=" + join(productIds, ","));
    _store->fetchAdditionalProducts(productIds, fetchSucceeded);
}

void Payments::RestorePurchases() {
    if (!_initialized || !_store) return warn("Restore purchases failed because Store Listener not initialized!");
    log("Try to restore purchases!");
    // What the store delivers comes through the purchased listener and is verified like a fresh
    // purchase.
    _store->restoreTransactions();
}
