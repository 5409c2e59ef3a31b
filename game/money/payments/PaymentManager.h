#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/money/payments/IPackManager.h"
#include "game/money/payments/PaymentStruct.h"
#include <climits>
#include <functional>
#include <optional>
#include <string>
#include <vector>

class IInAppPurchaseService;
class PaymentPinger;
class ProductsLoaderCSV;

/// Carries every purchase for real money, one at a time, from the tap to the moment when the game server has recorded
/// it: store, payment server, game server, and last the store again, which keeps a purchase until it is confirmed there.
/// So whatever is interrupted is delivered again at the next start. What was bought is granted by the core, which
/// listens to `getPurchaseCompleted`.
///
///     if (!_core->getPaymentManager()->makePurchase(product)) PaymentPopupFactory::openPaymentErrorPopup(_core, payments.getFailureText());
class PaymentManager : public AbstractGameObject {
public:
    // of reference ids
    static constexpr const char *GIFT_PREFIX = "G", *PACK_PREFIX = "P", *EVENTPASS_PREFIX = "E",
                                *STORYPASS_PREFIX = "H";
    static constexpr int PACK_BUY_TIMEOUT = 120; // seconds without another pack

    PaymentManager(IPackManager* packManager, ProductsLoaderCSV* productsLoader, PacksLoaderCSV* packsLoader);
    void initService(const std::string& country, const std::string& playerId, const std::string& campaignId);
    void setCount(const std::function<int()>& getCount); // of all purchases that the game has got so far
    void update(double deltaMs); // each frame

    // Buying
    bool makePurchase(const PaymentStruct& product); // false: not now
    // its reference id; "": none
    const std::string& getProcessingPurchase() const { return _processingPurchase; }
    // also those that nobody confirmed in time
    const std::vector<std::string>& getProcessingPurchases() const { return _notProcessed; }
    int getRemainingTimeForPackBuyable(); // above 0: the last pack isn't through yet
    /// When its price was tapped, also over a restart: what is paid is worth what the button said.
    static double getOrderTime(const std::string& referenceId);
    void consumeAllProducts(); // for testers: the store forgets what was paid, granted or not

    // What is sold
    // the fewest gems first
    const std::vector<PaymentStruct>& getGemItems() const { return _gems_products; }
    // of the active packs
    const std::vector<PaymentStruct>& getPackItems() const { return _packs_products; }
    const PaymentStruct* getPackItem(int defId) const; // null: not active
    bool isPack(const PaymentStruct& product) const {
        return product.product_type == PaymentStruct::PRODUCT_TYPE_PACK && getPackItem(product.def_id);
    }
    std::optional<StoreItemDef> getStoreItem(const std::string& storeId);
    /// Products of other features, such as passes. The one that is there already is replaced.
    void addProduct(const PaymentStruct& product);
    const PaymentStruct* getProduct(int productType, int defId) const;
    void addStoreId(const std::string& storeId); // the store is asked for its price

    /// Of a product's ids the one that this device's store knows; "": it isn't sold there.
    static std::string getStoreId(const std::string& appleInappId, const std::string& googleInappId);

    // What happens
    // with the confirmed ids, "P7,12"; "": what was bought now had arrived before
    GCallback1<const std::string&>& getPurchaseCompleted() { return _purchaseCompleted; }
    GCallback0& getFetchDone() { return _fetchDone; } // the store has told its prices
    GCallback0& getPackUpdate() { return _packUpdate; } // there are other packs
    GCallback0 onProcessingChanged; // one has begun or ended, whatever it was: no other can run beside it
    GCallback0& getPurchaseSuccess() { return _purchaseSuccess; } // paid; the game server comes next
    std::string getFailureText() const; // for the player: has he paid or not?
    GCallback0& getPurchaseFailure() { return _purchaseFailure; } // or given up by the player
    GCallback0& getPingPaymentFailed() { return _purchasePingPaymentFailed; } // paid, but not confirmed in time

protected:
    void dispose_protected() override;

private:
    void initGemItems(ProductsLoaderCSV& productsLoader);
    void initPackItems(const IPackManager::Packs& packs, PacksLoaderCSV* packsLoader);

    void sellAs(const std::string& referenceId, const std::string& storeId);

    void onInitialize_handler();
    void onFetchDone_handler(const std::vector<std::string>& invalidIds);
    void onFetchFailure_handler(const std::string& errorMessage);
    void restore(); // in a while; each time it takes longer
    void restoreNow();

    void markProcessing(const PaymentStruct& product);
    void setProcessingPurchase(const std::string& referenceId);
    bool isProcessing(const std::string& storeId) const;
    void resetProcessing();
    bool forget(const std::string& storeId); // true: it was the one that is being bought
    void purchaseFailed(const std::string& storeId);
    void onPurchaseClaimed(const std::string& storeId);
    void onPurchaseSuccess(const std::string& storeId);
    void onPurchaseFailure_handler(const std::string& errorMessage);
    void onUserCanceled_handler(const std::string& data);
    void onPps(bool success, const std::string& errorMessage);
    void pingPayment();
    void onPingPaymentCompleted(const std::string& confirmedIds);
    void onPingPaymentFailed();
    void onConsumeDone_handler(bool success, const std::string& storeId, const std::string& errorMessage);
    std::string getStoreIdFromProductDefId(const std::string& id) const;

    void savePackBuyTimestamp();
    void resetPackBuyTimestamp();

    WeakRef<IPackManager> _packManager;
    Ref<IInAppPurchaseService> _inAppPurchaseService;
    GCallback1<const std::string&> _purchaseCompleted;
    GCallback0 _fetchDone, _packUpdate, _purchaseSuccess, _purchaseFailure, _purchasePingPaymentFailed;
    static constexpr int UNREAD = INT_MIN;
    int _packStartBuyTimestamp = UNREAD; // server seconds; 0: none
    std::string _processingPurchase;
    std::vector<std::string> _notProcessed;
    std::vector<PaymentStruct> _gems_products, _packs_products, _otherProducts;
    Ref<PaymentPinger> _paymentPinger;
    static constexpr double RESTORE_DELAY = 5; // seconds
    double _restoreDelay = RESTORE_DELAY;
    RunningTween _restoreTweenStep;
    std::vector<std::string> _storeIds; // each once
    // store id by reference id, of everything that was ever for sale
    std::map<std::string, std::string> _soldAs;
    std::vector<std::string> _unConsumedProducts; // store ids: paid, not yet confirmed by the game server
};
