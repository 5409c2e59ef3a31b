#pragma once
#include "billing/IInAppPurchaseService.h"

class Payments;
struct PaymentResult;

/// The store of the device, as the payment manager wants it.
class HostInAppPurchase : public IInAppPurchaseService {
public:
    explicit HostInAppPurchase(const std::string& ppsApiUrl) : _ppsApiUrl(ppsApiUrl) {}
    void init() override { onInitializedSignal.dispatch(); }
    bool isInitialized() const override;
    void setUserData(const IUserData& data) override { _playerId = data.getPlayerId(); }
    bool needFetch() const override { return true; }
    bool makePurchase(const std::string& productId, const std::string& referenceId) override;
    void fetch(const std::vector<std::string>& storeIds) override; // the first time starts the store
    Ref<IProductInfo> getProductInfo(const std::string& productId) override; // null: unknown
    void restorePurchases() override;
    void restoreAllPurchases() override {}
    void confirmPendingProduct(const std::string& storeId) override;
    bool haveToConfirmManually() const override { return true; }

protected:
    void onDispose() override;

private:
    void OnInitializationSucceeded() { onFetchDoneSignal.dispatch({}); }
    void OnInitializationFailed(const std::string& reason) { onFetchFailedSignal.dispatch(reason); }
    void OnPaymentsFinishedEvent(const PaymentResult& result);
    Ref<Payments> _payments; // from the first fetch on
    std::string _playerId, _ppsApiUrl;
};

class HostIAPServiceFactory : public IIAPServiceFactory {
public:
    Ref<IInAppPurchaseService> create(const std::string& ppsApiUrl) override;
};
