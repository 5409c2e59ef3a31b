/*
 * Keeps the chat's documents in a map by their whole names, and carries each change to a file, to
 * the listeners and, once share has named one, to a server. A write waits a moment, is checked and
 * goes to store, which changes the map, notes the name as unsaved and unsent, and plans the saving
 * and the telling. What exchange brings from the server takes the same way to the file and the
 * listeners. Listeners are held weakly, so they end when their owner lets go of them.
 */
#include "desk/chat/ChatCloud.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/server/ServerLine.h"
#include "engine/GDebug.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "game/backend/Session.h"
#include "game/backend/http/SessionEnd.h"
#include <algorithm>
#include <fstream>

using chat::Document, chat::Query, chat::Timestamp;

static constexpr double ON_ITS_WAY = 0.15; // seconds until an answer is there
// Seconds between two questions to the server, as long as somebody listens.
static constexpr double BETWEEN_EXCHANGES = 0.5;
static constexpr const char* TOKEN = "desk-"; // how those of the desk's game server begin

/// Somebody who follows a document or a query.
struct ChatCloud::Listener : Object {
    // Either document and read are set, or query and found; an empty document marks a listener to
    // a query.
    std::string document;
    Query query;
    Read read;
    Found found;
    std::string told; // he hears of changes only
};

/// The file's first line is how the chat was at the last start, each further one what has changed since.
ChatCloud::ChatCloud(const std::string& folder) : _file(folder + "/chat.json") {
    Ref<GFileInput> file = make<GFileInput>(_file);
    // Without a readable file the chat begins empty, with nobody signed in.
    if (!GFileSystem::exists(_file) || !file->open()) return;
    std::vector<std::string> lines = split(file->getBytes(), "\n");
    // The lines are applied in order, so a later one wins over an earlier one.
    for (const std::string& line : lines) {
        std::string error;
        Dynamic kept = Dynamic::fromJson(line, &error); // null, where a line was cut off
        if (kept.has("user")) _user = kept["user"].toText();
        if (kept.has("unsent")) _unsent = kept["unsent"];
        // A null stands for a document that was forgotten: {"a":null} in a later line takes away
        // the "a" of an earlier one.
        for (const std::string& name : kept["documents"].keys())
            if (kept["documents"][name].isNull()) _documents.erase(name);
            else _documents[name] = kept["documents"][name];
    }
    // A single line is already the whole state. With more, every document counts as unsaved, so
    // that takeUnsaved gives all of them and the file shrinks to one line again.
    if (lines.size() < 2) return;
    for (const auto& [name, fields] : _documents) _unsaved.insert(name);
    Ref<GFileOutput> whole = make<GFileOutput>(_file);
    whole->writeBytes(takeUnsaved());
    if (!whole->flush()) GDebug::error("The chat can't write " + _file);
}

// Gives one line for the file and empties _unsaved. User and unsent are written whole each time,
// documents only where they changed. A name that is no longer in the map is written as null, which
// the constructor reads as an erasure.
std::string ChatCloud::takeUnsaved() {
    Dynamic documents = Dynamic::object();
    for (const std::string& name : std::exchange(_unsaved, {}))
        documents.set(name, _documents.contains(name) ? _documents[name] : Dynamic());
    return Dynamic::object({{"user", _user}, {"unsent", _unsent}, {"documents", documents}}).toJson();
}

void ChatCloud::save() {
    GFileSystem::createDirectory(GFileSystem::getParent(_file));
    // takeUnsaved empties the set even if the file couldn't be opened, so the names are kept here
    // and put back when the writing fails. The next save then tries them again.
    std::set<std::string> changed = _unsaved;
    std::ofstream file(_file, std::ios::binary | std::ios::app);
    // The line break comes first, so a line that was cut off earlier can't run into this one and
    // spoil it.
    if (file << "\n" << takeUnsaved() << std::flush) return;
    GDebug::error("The chat can't write " + _file);
    _unsaved.merge(changed);
}

void ChatCloud::saveSoon() {
    // The first call plans the save, and further ones before it has run add nothing.
    if (std::exchange(_mustSave, true)) return;
    GTween::delay(0, bind(this, [this] {
                      _mustSave = false;
                      save();
                  }));
}

void ChatCloud::onDispose() {
    // A planned save hasn't run yet, so it is done here, before the object ends.
    if (_mustSave) save();
    CloudDatabase::onDispose();
}

// All who play on one server

void ChatCloud::share(const std::string& server) {
    _server = server;
    exchange();
}

/// A silent server is asked again later, and so is one that doesn't know yet who plays here.
void ChatCloud::exchange() {
    if (_server.empty()) return;
    // The server gets the last change heard, the room it was told for, and all that is unsent.
    std::optional<std::string> reply =
        ServerLine::ask(_server, "chat?heard=" + std::to_string(_heard) + "&room=" + _room, _unsent.toJson());
    std::string error;
    Dynamic told = Dynamic::fromJson(reply.value_or(""), &error);
    // An answer without "heard" leaves by this way, before _unsent is emptied. What was said stays
    // there and goes along with the next exchange.
    if (!told.has("heard")) return SessionEnd::check(Session::verification_key, told["error_code"].toInt(), told);
    // The file may still hold the unsent documents; without a new line they would be sent again
    // after a restart.
    if (_unsent.size()) saveSoon();
    _unsent = Dynamic::object();
    _heard = told["heard"].toInt();
    _room = told["room"].toText();
    for (const std::string& name : told["documents"].keys()) {
        // What comes back just as it is known here is neither saved nor told again.
        if (_documents.contains(name) && _documents[name].toJson() == told["documents"][name].toJson()) continue;
        _documents[name] = told["documents"][name];
        _unsaved.insert(name);
        tellSoon(name);
    }
}

void ChatCloud::exchangeAgain() {
    // _isWaiting keeps this to one round at a time, however many listeners call it.
    if (_server.empty() || std::exchange(_isWaiting, true)) return;
    GTween::delay(BETWEEN_EXCHANGES, bind(this, [this] {
                      _isWaiting = false;
                      exchange();
                      // Listeners that have ended are removed first; if none is left the rounds
                      // stop, until listen starts them again.
                      std::erase_if(_listeners, [](const WeakRef<Listener>& listener) { return !listener; });
                      if (!_listeners.empty()) exchangeAgain();
                  }));
}

// Users

void ChatCloud::signInWithCustomToken(const std::string& token, const Written& done) {
    GTween::delay(ON_ITS_WAY, bind(this, [this, token, done] {
                      // The rest of the token becomes the user: "desk-7" signs in "desk_7". Any
                      // other beginning is refused and leaves the present user as he was.
                      if (!token.starts_with(TOKEN)) return done("Nobody has this token");
                      _user = "desk_" + token.substr(std::string(TOKEN).size());
                      save();
                      onUserChanged.dispatch();
                      done("");
                  }));
}

void ChatCloud::signOut() {
    _user.clear();
    save();
    onUserChanged.dispatch();
}

// Documents

std::string ChatCloud::makeId() {
    // now never gives the same moment twice, so one user gets a different text to hash even for
    // two ids within a millisecond.
    Timestamp moment = now();
    return md5Hex(_user + formatNumber(double(moment.seconds)) + "." + formatNumber(moment.nanoseconds)).substr(0, 20);
}

Timestamp ChatCloud::now() {
    int64_t time = Clock::utcMilliseconds();
    // 1768478400050 milliseconds become 1768478400 seconds and 50000000 nanoseconds.
    Timestamp moment{time / 1000, int(time % 1000) * 1000000};
    // If the clock stands still or goes back, the last moment plus 1000 nanoseconds is taken. From
    // 999999500 nanoseconds this carries over: one second more, and 500 nanoseconds.
    if (moment <= _latest)
        moment = {_latest.seconds + (_latest.nanoseconds + 1000) / 1000000000,
                  (_latest.nanoseconds + 1000) % 1000000000};
    return _latest = moment;
}

// Merged fields are laid over the known document, otherwise they replace it. A field with
// "serverTimestamp" gets the present moment. The user isn't checked here; write does that before
// it calls this.
void ChatCloud::store(const std::string& document, const Dynamic& fields, bool isMerged) {
    Dynamic stored = isMerged && _documents.contains(document) ? _documents[document].copy() : Dynamic::object();
    for (const std::string& key : fields.keys())
        stored.set(key, fields[key].has("serverTimestamp") ? now().toField() : fields[key]);
    _documents[document] = stored;
    _unsaved.insert(document);
    // The whole document is sent, also after a merge, and it must be in _unsent before exchange
    // runs.
    if (!_server.empty()) _unsent.set(document, stored);
    saveSoon();
    exchange();
    tellSoon(document);
    onStored.dispatch(document);
}

// The id is what follows the last slash. An unknown document comes back with its id and null
// fields.
Document ChatCloud::get(const std::string& document) const {
    auto found = _documents.find(document);
    return {.id = document.substr(document.rfind('/') + 1),
            .fields = found == _documents.end() ? Dynamic() : found->second};
}

// endAt includes its own moment; the other three bounds leave theirs out. A bound that isn't set
// lets all times through.
static bool isWithin(const Timestamp& time, const Query& query) {
    return (!query.greaterThan || time > *query.greaterThan) && (!query.startAfter || time > *query.startAfter) &&
           (!query.endAt || time <= *query.endAt) && (!query.endBefore || time < *query.endBefore);
}

std::vector<Document> ChatCloud::get(const Query& query) const {
    std::vector<Document> documents;
    std::string start = query.collection + "/";
    // The map is sorted by name, so a collection lies in one stretch. Another slash means a deeper
    // collection: "rooms/a" belongs to "rooms", "rooms/a/messages/1" doesn't.
    for (auto i = _documents.lower_bound(start); i != _documents.end() && i->first.starts_with(start); ++i)
        if (i->first.find('/', start.size()) == std::string::npos &&
            isWithin(Timestamp::of(i->second[query.orderBy]), query))
            documents.push_back(get(i->first));
    // Documents of the same time keep the order of their names.
    std::stable_sort(documents.begin(), documents.end(), [&](const Document& a, const Document& b) {
        Timestamp first = Timestamp::of(a.fields[query.orderBy]), second = Timestamp::of(b.fields[query.orderBy]);
        return query.descending ? first > second : first < second;
    });
    // limit keeps the beginning and limitToLast the end of the sorted list: of ten documents, a
    // limitToLast of 3 leaves the eighth to the tenth. 0 means no limit.
    if (query.limit && int(documents.size()) > query.limit) documents.resize(query.limit);
    if (query.limitToLast && int(documents.size()) > query.limitToLast)
        documents.erase(documents.begin(), documents.end() - query.limitToLast);
    return documents;
}

bool ChatCloud::isFollowed(const std::string& collection) const {
    return std::any_of(_listeners.begin(), _listeners.end(), [&](const WeakRef<Listener>& listener) {
        return listener && listener->query.collection == collection;
    });
}

void ChatCloud::forgetOld(const std::string& collection, int kept) {
    // Newest first, so those from index kept on are the oldest. Their names go to _unsaved, and
    // the next save writes them as null.
    std::vector<Document> all = get(Query{.collection = collection, .orderBy = "t", .descending = true});
    for (int i = kept; i < int(all.size()); ++i) {
        std::string document = collection + "/" + all[size_t(i)].id;
        _documents.erase(document);
        _unsaved.insert(document);
    }
}

// Over the network

/// What a message says of its writer, its key and its time is true.
bool ChatCloud::isAllowed(const std::string& document, const Dynamic& fields) const {
    // These rules concern messages; other documents may be written by anybody who is signed in.
    if (!contains(document, "/messages/")) return true;
    Document known = get(document);
    Dynamic writer = fields.has("uid") || !known.exists() ? fields["uid"] : known.fields["uid"];
    bool isHis = writer.toText() == _user && (!known.exists() || known.fields["uid"].toText() == _user);
    // A new message must leave its time to the database, and a known one may not touch it. A key,
    // where given, must be the document's id.
    return isHis && (!fields.has("k") || fields["k"].toText() == known.id) &&
           (known.exists() ? !fields.has("t") : fields["t"].has("serverTimestamp"));
}

void ChatCloud::write(const std::string& document, const Dynamic& fields, bool isMerged, const Written& done) {
    // The arguments are copied, as the caller's are gone by then. Whether somebody is signed in is
    // judged when the moment has passed, not at the call.
    GTween::delay(ON_ITS_WAY, bind(this, [=, this] {
                      if (!isLetIn()) return done(getRefusal());
                      if (!isAllowed(document, fields)) return done("Nobody writes for others, or at another time");
                      store(document, fields, isMerged);
                      done("");
                  }));
}

void ChatCloud::read(const std::string& document, const Read& done) {
    GTween::delay(ON_ITS_WAY, bind(this, [=, this] { done(isLetIn() ? get(document) : Document{}, getRefusal()); }));
}

void ChatCloud::find(const Query& query, const Found& done) {
    GTween::delay(ON_ITS_WAY,
                  bind(this, [=, this] { done(isLetIn() ? get(query) : std::vector<Document>(), getRefusal()); }));
}

// The caller must keep what is returned, since the list holds it weakly and the listening ends
// with it.
Ref<Object> ChatCloud::listen(const std::string& document, const Read& changed) {
    Ref<Listener> listener = make<Listener>();
    listener->document = document;
    listener->read = changed;
    listen(listener);
    return listener;
}

Ref<Object> ChatCloud::listen(const Query& query, const Found& changed) {
    Ref<Listener> listener = make<Listener>();
    listener->query = query;
    listener->found = changed;
    exchange(); // what others said before
    // The listener joins after this, so what a handler stores at once is already part of its first
    // answer.
    onListened.dispatch(query.collection);
    listen(listener);
    return listener;
}

void ChatCloud::listen(const Ref<Listener>& listener) {
    _listeners.push_back(listener);
    exchangeAgain();
    // The first answer goes through tellListeners as a change would. For a query the bare
    // "collection/" is enough to match.
    GTween::delay(ON_ITS_WAY, bind(this, [this, listener = WeakRef(listener)] {
                      if (listener)
                          tellListeners(listener->document.empty() ? listener->query.collection + "/"
                                                                   : listener->document);
                  }));
}

/// What changes within a moment is told at once.
void ChatCloud::tellSoon(const std::string& document) {
    _changed.insert(document);
    if (_changed.size() > 1) return;
    GTween::delay(ON_ITS_WAY, bind(this, [this] {
                      // The set is emptied before anybody is told, so a change made by a listener
                      // begins a new batch.
                      for (const std::string& changed : std::exchange(_changed, {})) tellListeners(changed);
                  }));
}

void ChatCloud::tellListeners(const std::string& document) {
    std::erase_if(_listeners, [](const WeakRef<Listener>& listener) { return !listener; });
    if (!isLetIn()) return;
    // A copy, because a callback may add listeners while this runs.
    for (const WeakRef<Listener>& listener : std::vector(_listeners)) {
        if (!listener) continue; // one before it has ended it
        if (!listener->document.empty()) {
            if (listener->document == document) listener->read(get(document), "");
        } else if (document.starts_with(listener->query.collection + "/")) {
            std::vector<Document> found = get(listener->query);
            std::string result;
            for (const Document& one : found) result += one.id + one.fields.toJson();
            // An empty result isn't told. Otherwise told takes the new text, and the listener is
            // called only if it differs from the one before.
            if (!result.empty() && result != std::exchange(listener->told, result)) listener->found(found, "");
        }
    }
}
