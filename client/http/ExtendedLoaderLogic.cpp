/*
 * Runs one server call over a single HttpRequest: request() starts a try, onError() plans the next
 * or reports the failure, and onData() ends the call with the text. The _loading flag joins them,
 * as replies and errors that come while it is false are dropped. A success, a final failure and a
 * slow try go to the log, where logging is on. The static helpers at the end open addresses and
 * turn parameter lists into text and back.
 */
#include "client/http/ExtendedLoaderLogic.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/IGameFacts.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/LogStorage.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include <cmath>

namespace {
constexpr double TIMEOUT = 30; // seconds; the request is not given up, only reported
}

Callback<const std::string&> GetUrlUtil::opener;

ExtendedLoaderLogic::ExtendedLoaderLogic(const std::string& url, bool logEnabled)
    : _http(make<HttpRequest>(url)), _logEnabled(logEnabled) {
    _http->onData = bind(this, &ExtendedLoaderLogic::onData);
    _http->onError = bind(this, &ExtendedLoaderLogic::onError);
    _http->onStatus = bind(this, &ExtendedLoaderLogic::onStatus);
}

bool ExtendedLoaderLogic::isLogEnabled() const { return _logEnabled && IGameFacts::get().areRequestsLogged(); }

void ExtendedLoaderLogic::request(bool post) {
    _timeoutTween = GTween::delay(TIMEOUT, bind(this, &ExtendedLoaderLogic::timeoutOccurred));
    _post = post;
    _loading = true;
    // Also reset for a resend, like the start time below, so a record tells the status and
    // duration of the latest try and not of the whole call.
    _statusCode = 0;
    _requestTimeStarted = Clock::sinceStart() * 1000;
    _http->request(post);
}

void ExtendedLoaderLogic::timeoutOccurred() {
    if (_loading) logRequest("request timeouted");
}

void ExtendedLoaderLogic::onData(const std::string& text) {
    if (!_loading) return;
    _timeoutTween.stop();
    logRequest("request successful");
    _loading = false;
    _loaded = true;
    IGameFacts::get().connectionWorks();
    // Told last, so that listeners find isLoaded() true and isLoading() false.
    _onLoaded.dispatch(this, text);
}

void ExtendedLoaderLogic::onError(const std::string& message) {
    if (!_loading) return;
    _loading = false;
    if (_tries < _retryCount) {
        // The wait uses _tries before it is raised. With a retry count of 3 the waits are 1, 2 and
        // 4 seconds, and the fourth failure goes on to onFailed.
        _resendTimer = GTween::delay(std::round(std::pow(2, _tries)), bind(this, &ExtendedLoaderLogic::resend));
        ++_tries;
        return;
    }
    _timeoutTween.stop();
    _loaded = false;
    logRequest(message);
    _onFailed.dispatch(this, message);
}

void ExtendedLoaderLogic::resend() { request(_post); }

void ExtendedLoaderLogic::close() {
    // Stopped before the check of _loading: between two tries that flag is false, and this timer
    // alone would start the next.
    _resendTimer.stop();
    if (!_loading) return;
    _timeoutTween.stop();
    _http->cancel();
    _loading = false;
}

void ExtendedLoaderLogic::onDispose() {
    _onLoaded.removeAll();
    _onFailed.removeAll();
    close();
    _http->dispose();
    Object::onDispose();
}

void ExtendedLoaderLogic::logRequest(const std::string& message) {
    if (!isLogEnabled()) return;
    LogRecord record;
    record.name = message;
    record.duration = Clock::sinceStart() * 1000 - _requestTimeStarted;
    record.retry = _tries;
    record.code = formatNumber(_statusCode);
    record.key = LogStorage::generateKey();
    record.created = TimeUtils::getLocalTimeText();
    record.url = _http->getUrl();
    record.method = _post ? "post" : "get";
    record.status = Capabilities::instance() ? Capabilities::instance()->networkStatus() : "Probably Online";
    record.description = "url: " + record.url + ", method: " + record.method + ", status: " + record.status +
                         ", duration: " + formatNumber(std::floor(record.duration)) +
                         ", retry: " + formatNumber(_tries);
    Logstash::sendRecord(record, true);
}

/// Tables and servers name many addresses. Other kinds than these start programs of the device, or open its files.
void GetUrlUtil::getUrl(const std::string& url, const std::string&) {
    static const Pattern known("^(https?|mailto|market|appmarket|itms-apps|fb):", true);
    if (known.matches(url)) opener(url);
    else MurroError::warning("GetUrlUtil.getUrl", "Nobody opens " + url, false);
}

std::string GetUrlUtil::createUrlParamString(const HttpPairs& map) {
    std::vector<std::string> parts;
    // Both halves are encoded, so a separator inside a value can't split it: q with "1&2" becomes
    // "q=1%262".
    for (const auto& [name, value] : map) parts.push_back(urlEncode(name) + "=" + urlEncode(value));
    return join(parts, "&");
}

// Splits first and decodes afterwards, so an encoded "&" stays in its value: "q=1%262&x" gives one
// pair, q with "1&2". The "x" is dropped, as pieces of one or two characters are. A longer piece
// without "=" gets an empty value.
HttpPairs GetUrlUtil::parseUrlParamString(const std::string& text) {
    HttpPairs map;
    for (const std::string& piece : split(text, "&")) {
        if (piece.size() <= 2) continue;
        std::vector<std::string> parts = split(piece, "=");
        map.emplace_back(urlDecode(parts[0]), parts.size() > 1 ? urlDecode(parts[1]) : "");
    }
    return map;
}
