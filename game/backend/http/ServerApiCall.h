#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include <string>

class ExtendedLoaderLogic;

/// One call of the server's JSON API, sent up to five times. Give it listeners, then `process`; it lives until one of
/// the two lists has been called.
class ServerApiCall : public AbstractGameObject {
public:
    static constexpr int RETRY_MAX_COUNT = 4;
    ServerApiCall(const std::string& url, bool isPost, const std::string& verKey, const Dynamic& data,
                  const std::string& api, bool isTeamCall);
    ServerApiCall* onComplete(const Callback<const Dynamic&>& callback);               // the whole reply
    ServerApiCall* onFailed(const Callback<const std::string&, int>& callback);        // text and code of the error
    void process();

protected:
    void dispose_protected() override;

private:
    void onData(ExtendedLoaderLogic* loader, const std::string& text);
    void onLoaderError(ExtendedLoaderLogic* loader, const std::string& message) { onError(message); }
    void onError(const std::string& text, int code = 0);

    Ref<ExtendedLoaderLogic> _request;
    Ref<ServerApiCall> _self;
    std::string _api;
    bool _isPost;
    event::Signal1<const Dynamic&> _onComplete;
    Signal2<const std::string&, int> _onFailed;
};
