/*
 * Keeps log records in a local file until they have been delivered, and sends them again one at a
 * time. parseStorage() and storeLog() fill a shared State with escaped lines, and a timer writes
 * them out when something has changed. LogResender takes the oldest line, sends it and removes it
 * only on success, so a record that fails holds up those behind it. LogStorage::start() must come
 * first, since storeLog() and removeLog() do nothing without it.
 */
#include "client/log/LogStorage.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/files/IFileSystem.h"
#include "client/log/Logstash.h"
#include "engine/tween/GTween.h"
#include <cmath>
#include <deque>
#include <map>
#include <memory>

namespace {

struct State {
    int keyOrder = 0;
    std::string keyBase;
    bool started = false, loaded = false, dirty = false, writing = false;
    // Holds the same keys as the map below, in order of arrival. Both must change together, as
    // keep() and removeLog() do.
    std::deque<std::string> keysInOrder;
    std::map<std::string, std::string> lines; // by key, as they stand in the file
    WeakRef<GTweenStep> saveActuator;
};

State& state() {
    static auto* made = new State;
    return *made;
}

// A field may hold the delimiter or a line break: these are written so that a line stays one line.
std::string escape(const std::string& field) {
    // Backslashes are doubled first; done later, this would also double those that the other steps
    // add. A line break becomes a backslash and "n", and "<*" gets a backslash in its middle.
    return replaceAll(replaceAll(replaceAll(replaceAll(field, "\\", "\\\\"), "\n", "\\n"), "\r", "\\r"), "<*", "<\\*");
}

std::string unescape(const std::string& field) {
    std::string text;
    // One pass from left to right, not a chain of replacements: a doubled backslash before an "n"
    // must give a backslash and "n", not a line break. A single backslash at the very end is kept.
    for (size_t i = 0; i < field.size(); ++i) {
        if (field[i] != '\\' || i + 1 == field.size()) {
            text += field[i];
            continue;
        }
        char next = field[++i];
        text += next == 'n' ? '\n' : next == 'r' ? '\r' : next;
    }
    return text;
}

Ref<IFile> storageFile() {
    IFileSystem* files = FileSystem::instance();
    return files ? files->applicationStorageDirectory()->resolvePath("assets")->resolvePath(LogStorage::STORAGE_NAME)
                 : nullptr;
}

void keep(const std::string& key, const std::string& line) {
    // The first line of a key wins; a second one changes neither container.
    if (state().lines.emplace(key, line).second) state().keysInOrder.push_back(key);
}

} // namespace

void LogStorage::reset() { state() = {}; }

std::string LogStorage::generateKey() {
    State& s = state();
    // The base is taken once, at the first key, and only the counter moves on: "1700000000_1",
    // then "1700000000_2".
    if (s.keyBase.empty()) s.keyBase = formatNumber(Clock::utcMilliseconds() / 1000);
    return s.keyBase + "_" + formatNumber(++s.keyOrder);
}

void LogStorage::start() {
    State& s = state();
    if (s.started) return;
    s.started = true;
    s.saveActuator = GTween::delay(SAVE_DELAY, bind(&LogStorage::trySaveStorage));
    Ref<IFile> file = storageFile();
    if (!file || !file->exists()) {
        // Nothing to read counts as loaded, and so does a failed read below; otherwise
        // trySaveStorage() would never write.
        s.loaded = true;
        return;
    }
    // Shared with both callbacks, so the stream stays alive until one of them empties it. Reading
    // begins only after the assignment, because the callback takes the stream from here.
    auto held = std::make_shared<Ref<IFileInputStream>>();
    *held = FileSystem::instance()->openFileForReadAsync(*file, bind([held] {
        Ref<IFileInputStream> stream = std::exchange(*held, nullptr);
        parseStorage(stream->readUTFBytes(stream->bytesAvailable()));
        state().loaded = true;
    }),
                                                         bind([held](const std::string&) {
                                                             *held = nullptr;
                                                             state().loaded = true;
                                                         }));
    (*held)->begin();
}

void LogStorage::stop() {
    State& s = state();
    if (!s.started) return;
    if (s.saveActuator) s.saveActuator->abort();
    trySaveStorage();
    // Needed a second time, as trySaveStorage() has just planned its next run.
    if (s.saveActuator) s.saveActuator->abort();
    s.started = false;
}

void LogStorage::parseStorage(const std::string& text) {
    for (const std::string& raw : split(text, "\n")) {
        if (int(state().lines.size()) >= MAX_LOGS) return;
        // A real carriage return inside a field is stored escaped, so one at the end belongs to
        // the line break.
        std::string line = raw.ends_with("\r") ? raw.substr(0, raw.size() - 1) : raw;
        std::vector<std::string> fields = split(line, DELIMITER);
        // A record that was cut or split can't be sent; those behind it can.
        if (int(fields.size()) < FIELDS || fields[0].empty()) {
            // Marks the file for rewriting, so that the next save drops the broken line.
            if (!line.empty()) state().dirty = true;
            continue;
        }
        // Only the key is unescaped, to match those given to storeLog() and removeLog(). The line
        // stays as it is, ready for the file.
        keep(unescape(fields[0]), line);
    }
}

void LogStorage::storeLog(const Dynamic& record) {
    State& s = state();
    std::string key = record["log_key"].toText();
    if (!s.started || key.empty() || s.lines.contains(key)) return;
    s.dirty = true;
    bool request = record.has("request_url");
    // The order is the format of the file: trySendLog() reads the fields by position, so a new one
    // belongs at the end.
    std::vector<std::string> fields = {key,
                                       record["request_created"].toText(),
                                       record["name"].toText("null"),
                                       record["info"].toText("null"),
                                       record[request ? "request_status_code" : "code"].toText("null"),
                                       record["request_url"].toText(),
                                       record["request_method"].toText(),
                                       record["request_network_status"].toText(),
                                       formatNumber(std::floor(record["request_duration"].toDouble())),
                                       formatNumber(record["request_retry"].toInt()),
                                       record["request_session_id"].toText()};
    for (std::string& field : fields) field = escape(field);
    keep(key, join(fields, DELIMITER));
}

std::string LogStorage::toText() {
    std::vector<std::string> lines;
    // Follows the order of arrival. The map sorts by text and would put "_10" before "_2".
    for (const std::string& key : state().keysInOrder) lines.push_back(state().lines[key]);
    return join(lines, "\n");
}

void LogStorage::trySaveStorage() {
    State& s = state();
    // Planned before the checks, so the timer goes on whichever of them returns.
    s.saveActuator = GTween::delay(SAVE_DELAY, bind(&LogStorage::trySaveStorage));
    // Saving before the file was read would lose what is in it.
    if (!s.dirty || !s.loaded || s.writing) return;
    Ref<IFile> file = storageFile();
    if (!file) return;
    s.dirty = false; // taken at the start: what comes while it writes waits for the next time
    s.writing = true;
    auto held = std::make_shared<Ref<IFileOutputStream>>();
    *held = FileSystem::instance()->openFileForWriteAsync(*file, bind([held] {
        *held = nullptr;
        state().writing = false;
    }),
                                                          bind([held](const std::string&) {
                                                              *held = nullptr;
                                                              state().writing = false;
                                                              // A failed write is tried again at the next save.
                                                              state().dirty = true;
                                                          }));
    // A second hold on the stream: a callback during these calls may empty the shared one.
    Ref<IFileOutputStream> stream = *held;
    stream->begin();
    stream->writeUTFBytes(toText());
    stream->flush();
}

void LogStorage::removeLog(const std::string& key) {
    State& s = state();
    if (!s.started || !s.lines.erase(key)) return;
    s.dirty = true;
    std::erase(s.keysInOrder, key);
}

bool LogStorage::isEmpty() { return state().keysInOrder.empty(); }

std::vector<std::string> LogStorage::getLogToSend() {
    if (isEmpty()) return {};
    // Split before unescaping, or a delimiter inside a field would cut it. The line stays stored
    // until removeLog().
    std::vector<std::string> fields = split(state().lines[state().keysInOrder.front()], DELIMITER);
    for (std::string& field : fields) field = unescape(field);
    return fields;
}

// Sending them again

namespace {
WeakRef<GTweenStep> sendActuator;
// The first lets only one record be under way; the second keeps start() from running two timers
// side by side.
bool waitingForRequestResult = false, resending = false;
} // namespace

void LogResender::start() {
    if (resending) return;
    resending = true;
    sendActuator = GTween::delay(SEND_DELAY, bind(&LogResender::trySendLog));
}

void LogResender::stop() {
    resending = false;
    if (sendActuator) sendActuator->abort();
}

void LogResender::trySendLog() {
    if (!resending) return;
    if (!waitingForRequestResult && !LogStorage::isEmpty()) {
        std::vector<std::string> fields = LogStorage::getLogToSend();
        LogRecord record;
        record.key = fields[0];
        record.created = fields[1];
        record.name = PREFIX + fields[2];
        record.info = fields[3];
        record.code = fields[4];
        record.url = fields[5];
        record.method = fields[6];
        record.status = fields[7];
        record.duration = parseNumber(fields[8]).value_or(0);
        record.retry = parseInt(fields[9]).value_or(0);
        // Set before sending, so that a result which comes at once isn't overwritten and the queue
        // left waiting.
        waitingForRequestResult = true;
        LogstashRequest::send(Logstash::prepareData(record), {}, bind(&LogResender::handleRequestResult));
    }
    if (LogStorage::isEmpty()) resending = false; // what is stored later waits for the next login
    else sendActuator = GTween::delay(SEND_DELAY, bind(&LogResender::trySendLog));
}

void LogResender::handleRequestResult(const Dynamic& record, bool success) {
    waitingForRequestResult = false;
    // After a failure the line stays in front, and the next run of the timer sends it again.
    if (success) LogStorage::removeLog(record["log_key"].toText());
}
