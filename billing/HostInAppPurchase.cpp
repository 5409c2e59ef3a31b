#include "billing/HostInAppPurchase.h"
#include "billing/Payments.h"
#include "client/Config.h"
#include <cmath>
#include <set>

namespace {

class HostProductInfo : public IProductInfo {
public:
    explicit HostProductInfo(const StoreProduct& product) : _product(product) {}
    std::string getStoreId() const override { return _product.id; }
    std::string getTitle() const override { return _product.title; }
    std::string getDesc() const override { return _product.description; }
    double getPriceAmount() const override { return _product.price; }
    double getPriceAmountMicros() const override { return std::floor(_product.price * 1000000 + 0.5); }
    std::string getFormattedPrice() const override { return _product.formattedPrice; }
    std::string getPriceCurrencyCode() const override { return _product.currency; }

private:
    StoreProduct _product;
};

} // namespace

Ref<IInAppPurchaseService> HostIAPServiceFactory::create(const std::string& ppsApiUrl) {
    if (Config::isPlatform(Config::PLATFORM_EDITOR)) return make<DummyIAPService>();
    return make<HostInAppPurchase>(ppsApiUrl);
}

void HostInAppPurchase::fetch(const std::vector<std::string>& storeIds) {
    auto succeeded = bind(this, &HostInAppPurchase::OnInitializationSucceeded);
    if (_payments) return _payments->FetchAdditionalProducts(storeIds, succeeded);
    _payments = make<Payments>(_playerId, _ppsApiUrl);
    _payments->OnPaymentFinished.add(bind(this, &HostInAppPurchase::OnPaymentsFinishedEvent));
    _payments->initialize(storeIds, succeeded, bind(this, &HostInAppPurchase::OnInitializationFailed));
}

bool HostInAppPurchase::isInitialized() const { return _payments && _payments->IsInitialized(); }

Ref<IProductInfo> HostInAppPurchase::getProductInfo(const std::string& productId) {
    const StoreProduct* product = isInitialized() ? _payments->GetProduct(productId) : nullptr;
    return product ? Ref<IProductInfo>(make<HostProductInfo>(*product)) : nullptr;
}

bool HostInAppPurchase::makePurchase(const std::string& productId, const std::string& referenceId) {
    mayBePaid = false;
    if (!isInitialized()) return false;
    _payments->BuyProduct(productId, referenceId);
    return true;
}

void HostInAppPurchase::OnPaymentsFinishedEvent(const PaymentResult& result) {
    static const std::set<ResultCode> UNPAID = {ResultCode::CreationFailed, ResultCode::PurchasingUnavailable,
                                                ResultCode::ProductUnavailable, ResultCode::PaymentDeclined};
    mayBePaid = !UNPAID.contains(result.Code);
    endedProduct = result.ProductId;
    if (result.Code == ResultCode::AlreadyClaimed) onPurchaseClaimedSignal.dispatch(result.ProductId);
    else if (result.IsSuccess()) onPurchaseSuccessSignal.dispatch(result.ProductId);
    else if (result.IsCanceled()) onPurchaseUserCanceledSignal.dispatch("User canceled.");
    else onPurchaseFailedSignal.dispatch(result.Error);
}

void HostInAppPurchase::restorePurchases() {
    if (isInitialized()) _payments->RestorePurchases();
}

void HostInAppPurchase::confirmPendingProduct(const std::string& storeId) {
    if (!isInitialized()) return;
    if (_payments->ConfirmPendingProduct(storeId)) onConsumeSignal.dispatch(true, storeId, "");
}

void HostInAppPurchase::onDispose() {
    if (_payments) _payments->dispose();
    IInAppPurchaseService::onDispose();
}
