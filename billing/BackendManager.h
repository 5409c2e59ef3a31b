#pragma once
#include "base/Callback.h"
#include "billing/IStoreModule.h"
#include <map>
#include <string>

class HttpRequest;

/// What the payment server answered, or why it didn't.
struct ServerResponse {
    bool Success = false;
    std::string Error;
    // it has been granted: nothing is left to do but to confirm it at the store
    bool IsPaymentAlreadyClaimed = false;
};

/// The payment server: it is told of each purchase before the store is asked (`create`), and checks the store's receipt
/// afterwards (`verify`). Each call is one request; nothing is tried again here.
class BackendManager : public Object {
public:
    static constexpr int PaymentAlreadyClaimedError = 10020;
    static constexpr double DefaultRequestTimeout = 10; // seconds
    using Reply = Callback<const ServerResponse&>;

    BackendManager(const std::string& playerId, const std::string& apiUrl, const std::string& paymentSystem)
        : _playerId(playerId), _apiUrl(apiUrl), _paymentSystem(paymentSystem) {}
    void CreatePaymentAsync(const std::string& orderId, const std::string& referenceId, const StoreProduct& product,
                            const Reply& reply) {
        post("create", orderId, referenceId, product, reply);
    }
    void VerifyPaymentAsync(const std::string& orderId, const std::string& referenceId, const StoreProduct& product,
                            const Reply& reply) {
        post("verify", orderId, referenceId, product, reply);
    }

protected:
    void onDispose() override;

private:
    void post(const std::string& messageType, const std::string& orderId, const std::string& referenceId,
              const StoreProduct& product, const Reply& reply);
    static ServerResponse read(const std::string& body);
    std::string _playerId, _apiUrl, _paymentSystem;
    std::map<int, Ref<HttpRequest>> _requests; // under way
    int _lastRequest = 0;
};
