#pragma once
#include "base/Callback.h"
#include "billing/IStoreModule.h"
#include <optional>
#include <string>
#include <vector>

class ExtendedLoaderLogic;

/// What the payment server answered, or why it didn't.
struct ServerResponse {
    bool Success = false;
    std::string Error;
    // it has been granted: nothing is left to do but to confirm it at the store
    bool IsPaymentAlreadyClaimed = false;
};

/// The payment server: it is told of each purchase before the store is asked (`create`), and checks the store's receipt
/// afterwards (`verify`). Both know an order again, so a call whose answer fails is made again.
class BackendManager : public Object {
public:
    static constexpr int PaymentAlreadyClaimedError = 10020;
    static constexpr double DefaultRequestTimeout = 10; // seconds without a byte
    static constexpr int RETRIES = 2;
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
              const StoreProduct& product, const Reply& reply, int unreadable = 0);
    static std::optional<ServerResponse> read(const std::string& body); // none: no answer of that server
    std::string _playerId, _apiUrl, _paymentSystem;
    std::vector<Ref<ExtendedLoaderLogic>> _requests; // under way
};
