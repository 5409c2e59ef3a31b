#pragma once
#include "client/http/HttpRequest.h"
#include "client/log/Logger.h"

/// Posts what passes the loggers to the log collector; the same text at most 20 times in a row.
class LogstashLogTarget : public ILogTarget {
public:
    static constexpr int MAX_SAME_DESCRIPTION_COUNT = 20;
    LogstashLogTarget(const std::string& url, const std::string& project, const std::string& clientVersion);
    void setDeviceInfo(const std::string& text) { _data.set("deviceInfo", text); }
    void setDeviceId(const std::string& text) { _data.set("deviceId", text); }
    void setPlayerId(const std::string& value) { _data.set("playerId", "PID_" + value); }
    void log(int code, const std::string& name, double timeStamp, LogLevel logLevel, const std::string& message,
             const std::string& stack, const std::string& uuid, const std::string& logType) override;

private:
    std::string _url, _lastDescription;
    int _descriptionCount = 0;
    Dynamic _data;
};
