#pragma once
#include "base/Dynamic.h"
#include <string>
#include <vector>

/// Records that could not be posted, in memory and in the file "LogsStorage", one a line.
class LogStorage {
public:
    static constexpr int MAX_LOGS = 500; // taken from the file
    static constexpr const char* STORAGE_NAME = "LogsStorage";
    static constexpr const char* DELIMITER = "<*#*>";
    static constexpr int SAVE_DELAY = 5; // seconds
    static constexpr int FIELDS = 11;

    static void start(); // once; records before it are dropped
    static void stop(); // writes what is held
    static void storeLog(const Dynamic& record); // once for each key
    static void removeLog(const std::string& key);
    static bool isEmpty();
    /// The oldest record's fields: key, created, name, info, code, url, method, status, duration, retry, session.
    static std::vector<std::string> getLogToSend();
    static std::string generateKey();
    static void parseStorage(const std::string& text);
    static std::string toText();
    static void reset(); // for tests

private:
    static void trySaveStorage();
};

/// Posts the stored records after the login, one after the other.
class LogResender {
public:
    static constexpr int SEND_DELAY = 5;
    static constexpr const char* PREFIX = "--";
    static void start();
    static void stop();

private:
    static void trySendLog();
    static void handleRequestResult(const Dynamic& record, bool success);
};
