#pragma once
#include <string>
#include <vector>

/// A purchase that has begun.
struct PurchaseTransaction {
    std::string orderId; // chosen by us, for this attempt
    std::string referenceId; // what is bought, as the game server calls it
    std::string productId, storeId;
    static PurchaseTransaction Create(const std::string& referenceId, const std::string& productId);
    std::string toString() const;
};

/// Remembers on the device which purchases are open, one for each product, so that one that a crash interrupted is
/// verified with the same order when the store delivers it again.
class TransactionStorage {
public:
    explicit TransactionStorage(const std::string& persistentDataPath);
    void Store(const PurchaseTransaction& transaction); // in place of the product's last one
    const PurchaseTransaction* Get(const std::string& productId) const;
    void Remove(const std::string& productId);

private:
    void load();
    void setAside(const std::string& why);
    void save();
    std::string _file;
    std::vector<PurchaseTransaction> _transactions;
};
