#pragma once
#include "base/Callback.h"
#include <string>
#include <vector>

/// A product as the device's store knows it. The receipt is there from a purchase until it is confirmed.
struct StoreProduct {
    std::string id, title, description;
    double price = 0;
    std::string formattedPrice, currency; // as the store writes it; ISO 4217
    std::string receipt;
    bool hasReceipt() const { return !receipt.empty(); }
};

/// Why the store sold nothing.
enum class StoreFailure {
    PURCHASING_UNAVAILABLE,
    EXISTING_PURCHASE_PENDING,
    PRODUCT_UNAVAILABLE,
    SIGNATURE_INVALID,
    USER_CANCELLED,
    PAYMENT_DECLINED,
    DUPLICATE_TRANSACTION,
    UNKNOWN
};

/// The store of the device, as its maker provides it. It keeps every purchase until it is confirmed, and delivers it
/// again at each start and whenever it is asked to.
class IStoreModule : public Object {
public:
    struct Listener {
        Callback<> initialized;
        Callback<const std::string&> initializationFailed; // with the reason
        Callback<const StoreProduct&> purchased; // just now, or in an earlier session
        Callback<const StoreProduct&, StoreFailure> purchaseFailed;
    };
    // what the payment server calls it: "GP", "IOS", "AMZ2" or "HDS"
    virtual std::string getPaymentSystem() const = 0;
    /// `accountId` tells the store's players apart without naming them.
    virtual void initialize(const std::vector<std::string>& productIds, const std::string& accountId,
                            const Listener& listener) = 0;
    virtual const StoreProduct* getProduct(const std::string& id) const = 0; // null: not sold
    virtual void fetchAdditionalProducts(const std::vector<std::string>& productIds, const Callback<>& done) = 0;
    virtual void initiatePurchase(const std::string& id) = 0; // its dialog opens
    virtual void confirmPendingPurchase(const std::string& id) = 0;
    virtual void restoreTransactions() = 0;

    /// The device's. Null: there is none, and nothing can be bought.
    static IStoreModule* instance();
    static void install(Ref<IStoreModule> store);
};
