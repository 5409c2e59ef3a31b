/*
 * Posts logged messages as JSON to an address fixed at construction. `_data` is built once and
 * reused: the setters change its player and device fields for later posts, and `log` overwrites
 * the fields of the message. The outcome of a post isn't looked at, so a failed one is neither
 * stored nor repeated.
 */
#include "client/log/LogstashLogTarget.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/Logstash.h"

LogstashLogTarget::LogstashLogTarget(const std::string& url, const std::string& project,
                                     const std::string& clientVersion)
    : _url(url + "?PROJECT=" + project + "&TYPE=client_error") {
    ICapabilities* device = Capabilities::instance();
    _data = Dynamic::object({{"playerId", "NOT_LOGGED"},
                             {"clientVersion", clientVersion},
                             {"flashVersion", device ? device->version() : ""},
                             {"deviceInfo", device ? device->os() : ""},
                             {"deviceId", nullptr}});
}

void LogstashLogTarget::log(int code, const std::string&, double, LogLevel logLevel, const std::string& message,
                            const std::string& stack, const std::string& uuid, const std::string& logType) {
    if (logLevel == LogLevel::DEBUG) return;
    // The count starts anew when the text differs from the last one: the 21st A in a row is
    // dropped, but after one B an A passes again.
    if (message != _lastDescription) {
        _lastDescription = message;
        _descriptionCount = 0;
    }
    if (_descriptionCount >= MAX_SAME_DESCRIPTION_COUNT) return;
    ++_descriptionCount;
    _data.set("code", code).set("description", Logstash::mask(message)).set("stack", stack).set("loggedFrom", "mobile");
    _data.set("logLevelString", getTag(logLevel))
        .set("uuid", uuid)
        .set("logType", logType.empty() ? Dynamic() : Dynamic(logType));
    Ref<HttpRequest> request = make<HttpRequest>(_url);
    request->setPostData(_data.toJson());
    request->onStatus = bind([request](int) {}); // keeps it until it has ended
    request->request(true);
}
