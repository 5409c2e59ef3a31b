#include "game/money/payments/PaymentPinger.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/http/HttpConnectionService.h"
#include <algorithm>

static constexpr const char* TRACKING = "PaymentTracking";

void PaymentPinger::sendRequest(int maxRetries) {
    if (isDisposed()) return;
    _maxRetryCount = maxRetries;
    _retryCount = 0;
    _secondsToTimeOut = REQUEST_TIMEOUT_SECONDS;
    if (_processing) { // what is under way goes on; a retry that waited comes soon
        _secondsToRetry = std::min(_secondsToRetry, 1.0);
        return;
    }
    _secondsToRetry = 0;
    _processing = true;
    _sendRequest();
}

void PaymentPinger::_sendRequest() {
    Ref<HttpResponder> responder = HttpConnectionService::instance().sendMessage(
        {"payment_ping_tablet", {{"payment_count", formatNumber(getCount())}}});
    responder->onData.addOnce(bind(this, &PaymentPinger::onResponseData));
    responder->onError.addOnce(bind(this, &PaymentPinger::onRequestError));
    _httpResponders.push_back(responder);
}

void PaymentPinger::onResponseData(const std::string& text) {
    if (isDisposed()) return;
    MurroError::info(TRACKING, "PaymentPinger.onResponseData received data " + text);
    std::string error;
    Dynamic reply = Dynamic::fromJson(text, &error);
    if (!error.empty() || !reply.isObject()) {
        MurroError::warning("PaymentPinger.onResponseData json parse error", text.substr(0, 300));
        return _processing ? scheduleRetry() : void();
    }
    Dynamic confirmed = reply["confirmed"];
    if (std::string ids = confirmed.isText() || confirmed.isNumber() ? confirmed.toText() : ""; !ids.empty()) {
        MurroError::warning(TRACKING, "onResponseData OK " + text);
        stopResponders();
        stopRequest();
        return _completed.dispatch(ids);
    }
    if (!_processing) return;
    std::string result = reply["result"].toText();
    if (result == "ERROR" || !reply["error"].toText().empty())
        MurroError::warning(TRACKING, "onResponseData error " + text);
    else if (result != "OK") MurroError::warning(TRACKING, "onResponseData invalid response " + text);
    scheduleRetry();
}

void PaymentPinger::onRequestError(const std::string& text) {
    if (isDisposed() || !_processing) return;
    MurroError::warning(TRACKING, "PaymentPinger.onRequestError: " + text);
    scheduleRetry();
}

void PaymentPinger::scheduleRetry() {
    if (_secondsToRetry == 0) _secondsToRetry = std::max(1, 2 * _retryCount);
}

void PaymentPinger::update(double deltaMs) {
    if (isDisposed() || !_processing) return;
    double seconds = deltaMs / 1000;
    if ((_secondsToTimeOut -= seconds) <= 0) {
        MurroError::warning(TRACKING, "PaymentPinger: request timeouted!");
        return fail();
    }
    if (_secondsToRetry <= 0 || (_secondsToRetry -= seconds) > 0) return;
    _secondsToRetry = 0;
    if (_retryCount >= _maxRetryCount) {
        MurroError::warning(TRACKING, "PaymentPinger: too many requests = " + formatNumber(_retryCount), false);
        return fail();
    }
    _secondsToTimeOut = REQUEST_TIMEOUT_SECONDS;
    MurroError::warning(TRACKING, "PaymentPinger: retry request = " + formatNumber(++_retryCount), false);
    _sendRequest();
}

/// What is under way may still be answered: the server confirms a purchase once, however late that arrives.
void PaymentPinger::fail() {
    _processing = false;
    _retryCount = 0;
    _secondsToRetry = 0;
    _failed.dispatch();
}

void PaymentPinger::stopRequest() {
    _processing = false;
    _retryCount = 0;
    _secondsToRetry = 0;
    stopResponders();
}

void PaymentPinger::stopResponders() {
    for (const Ref<HttpResponder>& responder : std::exchange(_httpResponders, {})) responder->stop();
}

void PaymentPinger::onDispose() {
    stopResponders();
    Object::onDispose();
}
