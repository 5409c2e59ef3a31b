#include "game/backend/http/HttpConnectionService.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/Config.h"
#include "client/http/HttpRequest.h"
#include "engine/GDebug.h"
#include "game/backend/Session.h"
#include "game/backend/http/SessionEnd.h"

void HttpResponder::stop() {
    onData.removeAll();
    onStatus.removeAll();
    onError.removeAll();
}

HttpConnectionService& HttpConnectionService::instance() {
    static HttpConnectionService made;
    return made;
}

Ref<HttpResponder> HttpConnectionService::sendMessage(const Message& message) {
    Ref<HttpResponder> responder = make<HttpResponder>();
    Ref<HttpRequest> request =
        make<HttpRequest>(Session::path_server + "AJAXhandler.php?rnd=" + formatNumber(Random::next()));
    responder->_request = request;
    responder->_self = responder;
    HttpResponder* to = responder;
    request->onStatus = bind(to, [to](int status) { to->onStatus.dispatch(status); });
    request->onData = bind(to, [to, key = Session::verification_key](const std::string& text) {
        to->onData.dispatch(text);
        std::string error;
        Dynamic reply = Dynamic::fromJson(text, &error);
        SessionEnd::check(key, reply["error_code"].toInt(), reply);
        to->_self = nullptr;
    });
    request->onError = bind(to, [to](const std::string& error) {
        GDebug::warning(error);
        to->onError.dispatch(error);
        to->_self = nullptr;
    });
    request->addHeader("Accept", "text/html");
    request->addHeader("BC-PLATFORM", "mobile");
    request->setParameter("ver_key", Session::verification_key);
    request->setParameter("player_id", Session::getUid());
    request->setParameter("client_version", Config::VERSION_NUMBER);
    request->setParameter("action", message.action);
    for (const auto& [name, value] : message.params) request->setParameter(name, value);
    request->request(true);
    return responder;
}
