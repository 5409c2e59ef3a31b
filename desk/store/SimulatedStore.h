#pragma once
#include "billing/IStoreModule.h"
#include <map>

/// The store of the desk. It asks the player before it sells, takes no money, and writes every purchase into a file until
/// the game confirms it, as phones' stores do: so a purchase survives whatever happens to the game.
class SimulatedStore : public IStoreModule {
public:
    explicit SimulatedStore(const std::string& folder); // of its file
    std::string getPaymentSystem() const override { return "GP"; }
    void initialize(const std::vector<std::string>& productIds, const std::string& accountId,
                    const Listener& listener) override;
    const StoreProduct* getProduct(const std::string& id) const override;
    void fetchAdditionalProducts(const std::vector<std::string>& productIds, const Callback<>& done) override;
    void initiatePurchase(const std::string& id) override;
    void confirmPendingPurchase(const std::string& id) override;
    void restoreTransactions() override;

    void answer(const std::string& id, bool isBought); // the player's, in the dialog
    void decline() { _declinesNext = true; } // the next purchase: his card is empty
    int getOpenCount() const { return int(_open.size()); } // paid and not confirmed, whoever paid

    /// What the payment server finds on a receipt; "" for one that is no receipt of this store.
    static std::string sign(const std::string& token, const std::string& product, const std::string& account);
    static inline bool asksPlayer = true; // tests have nobody to ask

private:
    void readListing();
    void save() const;
    void deliver(const std::string& id);
    std::string _file, _accountId;
    Listener _listener;
    std::map<std::string, StoreProduct> _listing, _products; // all that there is; what the game sells
    // receipts of paid purchases, by product: the device has one account at the store
    std::map<std::string, std::string> _open;
    bool _declinesNext = false;
};
