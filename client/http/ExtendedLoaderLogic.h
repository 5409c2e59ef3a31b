#pragma once
#include "client/http/HttpRequest.h"
#include "engine/GCallback.h"
#include "engine/tween/GTween.h"
#include "engine/tween/RunningTween.h"

/// One call to a server: sent again after 1, 2, 4, 8 .. seconds while tries are left, with a record for the log
/// collector where requests are logged. A try has failed too when nothing moves for a minute; until then an answer
/// counts, however late.
class ExtendedLoaderLogic : public Object {
public:
    explicit ExtendedLoaderLogic(const std::string& url, bool logEnabled = false);
    void setPostData(const std::string& text) { _http->setPostData(text); }
    void addParameter(const std::string& name, const std::string& value) { _http->addParameter(name, value); }
    void addHeader(const std::string& name, const std::string& value) { _http->addHeader(name, value); }
    void setRetryCount(int count) { _retryCount = count; }
    void setSilenceLimit(double seconds) { _http->setSilenceLimit(seconds); } // 60 unless set
    void request(bool post = false);
    void close(); // stops a running request without telling anybody

    bool isLoaded() const { return _loaded; }
    bool isLoading() const { return _loading; }
    int getStatus() const { return _statusCode; } // of the answer; 0: there is none
    bool isLogEnabled() const;
    GCallback2<ExtendedLoaderLogic*, const std::string&>& onLoaded() { return _onLoaded; } // with the reply's text
    GCallback2<ExtendedLoaderLogic*, const std::string&>& onFailed() { return _onFailed; } // with the error's

protected:
    void onDispose() override;

private:
    void onData(const std::string& text);
    void onError(const std::string& message);
    void onStatus(int status) { _statusCode = status; }
    void timeoutOccurred();
    void resend();
    void logRequest(const std::string& message);

    Ref<HttpRequest> _http;
    bool _loading = false, _loaded = false, _post = false, _logEnabled;
    int _retryCount = 0, _tries = 0, _statusCode = 0;
    double _requestTimeStarted = 0;
    GCallback2<ExtendedLoaderLogic*, const std::string&> _onLoaded, _onFailed;
    RunningTween _resendTimer, _timeoutTween;
};

/// Addresses and their parameters.
class GetUrlUtil {
public:
    static void getUrl(const std::string& url, const std::string& target = ""); // opens the device's browser
    static Callback<const std::string&> opener; // the host's
    static std::string createUrlParamString(const HttpPairs& map);
    static HttpPairs parseUrlParamString(const std::string& text);
};
