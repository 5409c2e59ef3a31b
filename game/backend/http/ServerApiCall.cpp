#include "game/backend/http/ServerApiCall.h"
#include "client/ReflectUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "game/backend/Session.h"
#include "game/backend/http/SessionEnd.h"
#include <vector>

static std::vector<Ref<ServerApiCall>>& running() {
    static auto* list = new std::vector<Ref<ServerApiCall>>;
    return *list;
}

ServerApiCall::ServerApiCall(const std::string& url, bool isPost, const std::string& verKey, const Dynamic& data,
                             const std::string& api, bool isTeamCall)
    : _request(make<ExtendedLoaderLogic>(url, true)), _key(verKey), _api(api), _isPost(isPost) {
    _request->addHeader("X-VER-KEY", verKey.empty() ? "null" : verKey);
    _request->addHeader("BC-PLATFORM", "mobile");
    if (isTeamCall) _request->addHeader("X-PLAYER-ID", Session::getUid());
    _request->setPostData(data.toJson());
    _request->setRetryCount(RETRY_MAX_COUNT);
    _request->onLoaded().add(bind(this, &ServerApiCall::onData));
    _request->onFailed().add(bind(this, &ServerApiCall::onLoaderError));
}

ServerApiCall* ServerApiCall::onComplete(const Callback<const Dynamic&>& callback) {
    if (callback) _onComplete.add(callback);
    _isQuestion |= bool(callback);
    return this;
}

ServerApiCall* ServerApiCall::onFailed(const Callback<const std::string&, int>& callback) {
    if (callback) _onFailed.add(callback);
    _isQuestion |= bool(callback);
    return this;
}

void ServerApiCall::setSilenceLimit(double seconds) { _request->setSilenceLimit(seconds); }

void ServerApiCall::process() {
    running().push_back(this);
    _request->request(_isPost);
}

void ServerApiCall::onData(ExtendedLoaderLogic*, const std::string& text) {
    std::string error;
    Dynamic reply = Dynamic::fromJson(text, &error);
    if (!error.empty()) return onError("Response is malformed! data:" + text);
    if (!reply.has("status")) return onError("Response has no status field. data:" + text);
    std::string status = reply["status"].toText();
    if (status == "error") {
        int code = reply.has("error_code") ? ReflectUtil::getIntField(reply, "error_code") : 0;
        onError(reply.has("message") ? ReflectUtil::getTextField(reply, "message") : "unknown error", code);
    } else if (status == "success") {
        _onComplete.dispatch(reply);
        ended();
    } else {
        onError("Response has error result. data:" + text);
    }
}

void ServerApiCall::onError(const std::string& text, int code) {
    _onFailed.dispatch(text, code);
    if (code == 0)
        MurroError::warning("ServerApiCall.onFailed " + text, "api: " + _api + " post: " + (_isPost ? "true" : "false"),
                            false);
    ended();
    SessionEnd::check(_key, code, Dynamic(text)); // last: that is what he reads
}

void ServerApiCall::ended() {
    std::erase_if(running(), [this](const Ref<ServerApiCall>& call) { return call.get() == this; });
}

void ServerApiCall::endQuestions() {
    for (const Ref<ServerApiCall>& call : std::vector<Ref<ServerApiCall>>(running()))
        if (call->_isQuestion) call->dispose();
}

void ServerApiCall::dispose_protected() {
    _request->dispose();
    ended();
    AbstractGameObject::dispose_protected();
}
