#include "billing/BackendManager.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "engine/tween/GTween.h"
#include <cmath>

void BackendManager::post(const std::string& messageType, const std::string& orderId, const std::string& referenceId,
                          const StoreProduct& product, const Reply& reply, int unreadable) {
    Dynamic message =
        Dynamic::object({{"message_type", messageType},
                         {"payment_system", _paymentSystem},
                         {"player_id", _playerId},
                         {"order_id", orderId},
                         {"reference_id", referenceId},
                         {"store_id", product.id},
                         {"receipt", product.hasReceipt() ? Dynamic(base64Encode(product.receipt)) : Dynamic()},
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
    // A hotel's login page answers in the server's place: the next try may reach it.
    auto again = [=, this] { post(messageType, orderId, referenceId, product, reply, unreadable + 1); };
    request->onLoaded().add(bind(this, [=, this](ExtendedLoaderLogic* ended, const std::string& body) {
        std::optional<ServerResponse> response = read(body);
        if (response || unreadable == RETRIES)
            return finish(ended, response.value_or(ServerResponse{.Error = "No answer"}));
        std::erase(_requests, Ref<ExtendedLoaderLogic>(ended));
        GTween::delay(std::pow(2, unreadable), bind(this, again));
    }));
    request->onFailed().add(bind(
        this, [finish](ExtendedLoaderLogic* ended, const std::string& error) { finish(ended, {.Error = error}); }));
    request->request(true);
}

std::optional<ServerResponse> BackendManager::read(const std::string& body) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(body, &error);
    if (!error.empty() || !reply.isObject()) return {};
    if (reply["status"].toBool()) return ServerResponse{.Success = true};
    int code = reply["error"]["code"].toInt();
    return ServerResponse{.Error = reply["error"]["message"].toText() + " (" + formatNumber(code) + ")",
                          .IsPaymentAlreadyClaimed = code == PaymentAlreadyClaimedError};
}

void BackendManager::onDispose() {
    for (const Ref<ExtendedLoaderLogic>& request : std::exchange(_requests, {})) request->dispose();
    Object::onDispose();
}
