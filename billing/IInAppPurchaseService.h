#pragma once
#include "client/signals/EventSignal.h"
#include <string>
#include <vector>

/// What the store tells of one product.
class IProductInfo : public Object {
public:
    virtual std::string getStoreId() const = 0;
    virtual std::string getTitle() const = 0;
    virtual std::string getDesc() const = 0;
    virtual double getPriceAmount() const = 0;
    virtual double getPriceAmountMicros() const = 0;
    virtual std::string getFormattedPrice() const = 0;
    virtual std::string getPriceCurrencyCode() const = 0;
};

/// Who buys.
class IUserData {
public:
    virtual ~IUserData() = default;
    virtual std::string getPlayerId() const = 0;
    virtual std::string getCountryCode() const = 0;
    virtual std::string getCampaignId() const = 0;
};

/// The store that the payment manager buys from.
class IInAppPurchaseService : public Object {
public:
    virtual void init() = 0; // ends in onInitializedSignal
    virtual bool isInitialized() const = 0;
    virtual void setUserData(const IUserData& data) = 0;
    virtual bool needFetch() const = 0;
    virtual bool makePurchase(const std::string& productId, const std::string& referenceId) = 0; // false: not now
    virtual void fetch(const std::vector<std::string>& storeIds) = 0;
    virtual Ref<IProductInfo> getProductInfo(const std::string& productId) = 0;
    virtual void restorePurchases() = 0;
    virtual void restoreAllPurchases() = 0;
    virtual void confirmPendingProduct(const std::string& storeId) = 0;
    virtual bool haveToConfirmManually() const = 0;

    std::string endedProduct; // store id of the last purchase that was given up or has failed
    bool mayBePaid = false; // that one, all the same
    event::Signal0 onInitializedSignal;
    event::Signal1<const std::string&> onPurchaseSuccessSignal; // store id
    event::Signal1<const std::string&> onPurchaseClaimedSignal; // store id; its goods had arrived before
    event::Signal1<const std::string&> onPurchaseFailedSignal; // what went wrong
    event::Signal1<const std::string&> onPurchaseUserCanceledSignal;
    event::Signal1<const std::vector<std::string>&> onFetchDoneSignal; // store ids that the store doesn't know
    event::Signal1<const std::string&> onFetchFailedSignal;
    event::Signal3<bool, const std::string&, const std::string&> onConsumeSignal; // success, store id, error
    event::Signal2<bool, const std::string&> onPps; // what the payment server said
};

class IIAPServiceFactory : public Object {
public:
    virtual Ref<IInAppPurchaseService> create(const std::string& ppsUrl) = 0;
};

/// A store that sells nothing.
class DummyIAPService : public IInAppPurchaseService {
public:
    void init() override { onInitializedSignal.dispatch(); }
    bool isInitialized() const override { return false; }
    void setUserData(const IUserData&) override {}
    bool needFetch() const override { return false; }
    bool makePurchase(const std::string&, const std::string&) override { return true; }
    void fetch(const std::vector<std::string>&) override {}
    Ref<IProductInfo> getProductInfo(const std::string&) override { return nullptr; }
    void restorePurchases() override {}
    void restoreAllPurchases() override {}
    void confirmPendingProduct(const std::string&) override {}
    bool haveToConfirmManually() const override { return false; }
};
