#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include <string>

class ExtendedLoaderLogic;

/// One call of the server's JSON API, sent up to five times. Give it listeners, then `process`; it lives until one of
/// the two lists has been called, or until the session ends that asked. One without listeners tells something: it goes
/// on.
class ServerApiCall : public AbstractGameObject {
public:
    static constexpr int RETRY_MAX_COUNT = 4;
    ServerApiCall(const std::string& url, bool isPost, const std::string& verKey, const Dynamic& data,
                  const std::string& api, bool isTeamCall);
    ServerApiCall* onComplete(const Callback<const Dynamic&>& callback); // the whole reply
    ServerApiCall* onFailed(const Callback<const std::string&, int>& callback); // text and code of the error
    void process();
    void setSilenceLimit(double seconds); // of each of its tries
    static void endQuestions(); // nobody waits for the answers any more

protected:
    void dispose_protected() override;

private:
    void onData(ExtendedLoaderLogic* loader, const std::string& text);
    void onLoaderError(ExtendedLoaderLogic* loader, const std::string& message) { onError(message); }
    void onError(const std::string& text, int code = 0);
    void ended();

    Ref<ExtendedLoaderLogic> _request;
    std::string _key, _api;
    bool _isPost, _isQuestion = false;
    event::Signal1<const Dynamic&> _onComplete;
    Signal2<const std::string&, int> _onFailed;
};
