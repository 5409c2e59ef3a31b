#include "billing/BackendManager.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"

void BackendManager::post(const std::string& messageType, const std::string& orderId, const std::string& referenceId,
                          const StoreProduct& product, const Reply& reply) {
    Dynamic message = Dynamic::object({{"message_type", messageType},
                                       {"payment_system", _paymentSystem},
                                       {"player_id", _playerId},
                                       {"order_id", orderId},
                                       {"reference_id", referenceId},
                                       {"store_id", product.id},
                                       {"receipt", base64Encode(product.receipt)},
                                       {"amount", formatFixed(product.price, 2)},
                                       {"currency", product.currency}});
    Ref<ExtendedLoaderLogic> request = make<ExtendedLoaderLogic>(_apiUrl);
    _requests.push_back(request);
    auto finish = [this, reply](ExtendedLoaderLogic* ended, const ServerResponse& response) {
        std::erase(_requests, Ref<ExtendedLoaderLogic>(ended));
        reply(response);
    };
    request->addHeader("Content-Type", "application/json");
    request->setPostData(message.toJson());
    request->setSilenceLimit(DefaultRequestTimeout);
    request->setRetryCount(RETRIES);
    request->onLoaded().add(
        bind(this, [finish](ExtendedLoaderLogic* ended, const std::string& body) { finish(ended, read(body)); }));
    request->onFailed().add(bind(
        this, [finish](ExtendedLoaderLogic* ended, const std::string& error) { finish(ended, {.Error = error}); }));
    request->request(true);
}

ServerResponse BackendManager::read(const std::string& body) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(body, &error);
    if (!error.empty() || !reply.isObject()) return {.Error = error.empty() ? "No answer" : error};
    if (reply["status"].toBool()) return {.Success = true};
    int code = reply["error"]["code"].toInt();
    return {.Error = reply["error"]["message"].toText() + " (" + formatNumber(code) + ")",
            .IsPaymentAlreadyClaimed = code == PaymentAlreadyClaimedError};
}

void BackendManager::onDispose() {
    for (const Ref<ExtendedLoaderLogic>& request : std::exchange(_requests, {})) request->dispose();
    Object::onDispose();
}
