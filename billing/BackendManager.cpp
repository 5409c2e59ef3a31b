#include "billing/BackendManager.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/http/HttpRequest.h"
#include "engine/tween/GTween.h"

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
    Ref<HttpRequest> request = make<HttpRequest>(_apiUrl);
    int number = ++_lastRequest;
    _requests[number] = request;
    auto finish = [this, reply, number](const ServerResponse& response) {
        auto open = _requests.find(number);
        if (open == _requests.end()) return;               // it has ended: this is the time-out of one long past
        open->second->cancel();
        _requests.erase(open);
        reply(response);
    };
    request->addHeader("Content-Type", "application/json");
    request->setPostData(message.toJson());
    request->onData = bind(this, [finish](const std::string& body) { finish(read(body)); });
    request->onError = bind(this, [finish](const std::string& error) { finish({.Error = error}); });
    GTween::delay(DefaultRequestTimeout, bind(this, [finish] { finish({.Error = "Request timeout"}); }));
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
    for (const auto& [number, request] : std::exchange(_requests, {})) request->dispose();
    Object::onDispose();
}
