#pragma once
#include "billing/BackendManager.h"
#include "billing/IStoreModule.h"
#include "billing/TransactionStorage.h"
#include "engine/GCallback.h"
#include <optional>
#include <set>

enum class ResultCode {
    PaymentVerified,
    CreationFailed, // the payment server refused it beforehand
    VerificationFailed, // paid, but the payment server doesn't say so yet
    UserCancelled,
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    PaymentDeclined,
    DuplicateTransaction,
    AlreadyClaimed, // the goods of this payment are with the player already
    Unknown
};

/// How a purchase ended.
struct PaymentResult {
    std::string ProductId;
    ResultCode Code = ResultCode::Unknown;
    std::string Error;
    bool IsSuccess() const { return Code == ResultCode::PaymentVerified; }
    bool IsCanceled() const { return Code == ResultCode::UserCancelled; }
};

/// Buys at the device's store, in four steps: the payment server is told; the store takes the money; the payment server
/// checks the receipt; and once the game has granted the goods, the purchase is confirmed at the store. Whatever is
/// interrupted between the second and the last step is delivered again by the store and goes on from there.
class Payments : public Object {
public:
    Payments(const std::string& playerId, const std::string& apiUrl);
    void initialize(const std::vector<std::string>& productIds, const Callback<>& succeeded,
                    const Callback<const std::string&>& failed);
    bool IsInitialized() const { return _initialized; }
    void BuyProduct(const std::string& productId, const std::string& productReferenceId);
    bool ConfirmPendingProduct(const std::string& productId); // the goods are with the player; false: unknown
    // null: not sold, or the store isn't ready
    const StoreProduct* GetProduct(const std::string& productId) const;
    void FetchAdditionalProducts(const std::vector<std::string>& productIds, const Callback<>& fetchSucceeded);
    void RestorePurchases(); // those that were not confirmed
    // one for each purchase, also for a restored one
    GCallback1<const PaymentResult&> OnPaymentFinished;

private:
    void created(const PurchaseTransaction& transaction, const ServerResponse& response);
    void OnPurchaseSucceeded(const StoreProduct& product);
    void OnPurchaseFailed(const StoreProduct& product, StoreFailure reason);
    void verify(const StoreProduct& product);
    void verified(const std::string& productId, const ServerResponse& response);
    void confirm(const std::string& productId);
    void finish(const std::string& productId, ResultCode code, const std::string& error = "") {
        OnPaymentFinished.dispatch({productId, code, error});
    }

    WeakRef<IStoreModule> _store;
    std::string _playerId;
    Ref<BackendManager> _backend;
    TransactionStorage _transactions;
    bool _initialized = false;
    std::set<std::string> _inProgress; // products
    std::set<std::string> _verifying; // those of them whose receipt is being checked
};
