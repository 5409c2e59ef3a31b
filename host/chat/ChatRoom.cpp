/*
 * Keeps a room's messages in step with the database and hands them to the game frame by frame.
 * What the listener and the pages bring goes through `DeserializeMessage`, which drops messages
 * without a usable time and moves `_latestMessageKey` forward. Joined readers get their messages
 * from two waiting lists that `Tick` empties, while `_told` remembers what was queued so that
 * nothing is told twice unchanged. A second listener, on the room's own document, serves the
 * unseen flag, which compares the latest key with the latest seen one. A room whose session token
 * is outdated stops reacting.
 */
#include "host/chat/ChatRoom.h"
#include "client/log/MurroError.h"
#include "host/chat/CloudDatabase.h"
#include "host/chat/FirebaseDBService.h"
#include <algorithm>

namespace chat {

// Members are initialised in the order in which the header declares them, so `_messagesDocument`
// must stay declared before `_messagesCollection`, which is built from it.
ChatRoom::ChatRoom(const std::string& id, FirebaseDBService* firebaseDBService, int messagesBulkCount)
    : Id(id), _firebaseDBService(firebaseDBService), _messagesDocument(firebaseDBService->getRoom(id)),
      _messagesCollection(_messagesDocument + "/messages"), _messagesBulkCount(messagesBulkCount),
      _applicationValidatorToken(SessionCounter::ValidatorToken) {}

CloudDatabase* ChatRoom::getDatabase() const { return _firebaseDBService->getDatabase(); }
void ChatRoom::LogWarning(const std::string& text) const { MurroError::warning(text, "ChatRoom [" + Id + "]"); }

// This is also how long a listener lasts before Tick renews it.
static constexpr double CLOCKS = 60; // seconds; they differ by less

// Joining

void ChatRoom::Join(const MessagesCallback& initialMessagesCallback, const PendingCallback& newMessagesCallback) {
    if (IsSessionInvalid()) return;
    _initialMessagesCallback = initialMessagesCallback;
    _newMessagesCallback = newMessagesCallback;
    // Holds Tick back from handing anything over until the first page is here.
    _initialMessagesState = 0;
    // Listening starts before the page is fetched, so a message said in between waits in
    // `_pendingNewMessages` and isn't lost; `joined` removes those that the page contains too.
    listen();
    // The page ends at the newest message, so its key must be known first. An error is passed
    // over: the key known so far is used, and without one the page comes back empty, which still
    // completes the join.
    GetLatestKeyFromDB(bind(this, [this](const std::string&) {
        GetOlderMessages(&_latestMessageKey, true, 0, bind(this, &ChatRoom::joined));
    }));
}

/// To the newest messages. A page of some from the future would leave no room for what is said: it ends soon, and
/// whoever stays longer listens anew.
void ChatRoom::listen() {
    _listensSince = SessionCounter::ServerTime;
    Query newest{.collection = _messagesCollection, .orderBy = "t", .limitToLast = _messagesBulkCount};
    // Started at 1000, the query ends at 1120. Tick renews it once the time has passed 1060, and
    // until then isLater accepts dates up to 1120, so a shorter range would miss messages that are
    // still valid.
    if (_listensSince > 0) newest.endAt = Timestamp{int64_t(_listensSince + 2 * CLOCKS), 0};
    if (_addListener) _addListener->dispose();
    // The new listener tells the newest messages again, but `_told` filters out those that haven't
    // changed.
    _addListener = getDatabase()->listen(newest, bind(this, &ChatRoom::HandleChildAdded));
}

void ChatRoom::joined(const Messages& messages) {
    if (IsSessionInvalid() || !_addListener) return; // left again while the page was on its way
    for (const ChatMessageData& message : messages) {
        AddMessageToInitial(message);
        // Recorded as told, so the listener reports this message again only when one of its stored
        // fields changes.
        _told[message.k] = message.toFields().toJson();
        std::erase_if(_pendingNewMessages, [&](const PendingData& pending) { return pending.Data.k == message.k; });
    }
    // Reached with an empty page too, so the reader of a silent room still gets his first
    // callback.
    _initialMessagesState = 1;
}

void ChatRoom::Leave() {
    // `_told` isn't cleared: after another join the listener still compares with what was queued
    // before.
    if (_addListener) _addListener->dispose();
    _addListener = nullptr;
    _initialMessagesState = 0;
    _initialMessagesCallback = nullptr;
    _newMessagesCallback = nullptr;
}

void ChatRoom::onDispose() {
    Leave();
    StopListenToLatestMessageKey();
    Object::onDispose();
}

void ChatRoom::Tick() {
    if (IsSessionInvalid()) return;
    // While the server's time is unknown, `_listensSince` is 0 and the query has no end. The first
    // known time is far more than 60 seconds later, so the listener is then replaced by one with
    // an end.
    if (_addListener && SessionCounter::ServerTime > _listensSince + CLOCKS) listen();
    // One step is taken per call. If the first page goes out in frame 10, the state becomes 3 in
    // frame 11, and changes follow in frame 12 at the earliest.
    if (_initialMessagesState == 3 && _newMessagesCallback && !_pendingNewMessages.empty()) {
        // Taken out before the callback runs, so whatever is queued meanwhile waits for a later
        // frame.
        std::vector<PendingData> messages = std::move(_pendingNewMessages);
        _pendingNewMessages.clear();
        std::stable_sort(messages.begin(), messages.end(),
                         [](const auto& a, const auto& b) { return a.Data.CompareKey(b.Data) < 0; });
        _newMessagesCallback(messages);
    } else if (_initialMessagesState == 2) {
        _initialMessagesState = 3;
    } else if (_initialMessagesState == 1) {
        // Set before the callback, which may itself call Leave or Join and put the state back to
        // 0.
        _initialMessagesState = 2;
        if (!_initialMessagesCallback) return;
        Messages messages = std::move(_pendingInitialMessages);
        _pendingInitialMessages.clear();
        std::stable_sort(messages.begin(), messages.end(),
                         [](const auto& a, const auto& b) { return a.CompareKey(b) < 0; });
        // The member is cleared before the call, so that a Join made inside the callback keeps the
        // new callback it sets.
        MessagesCallback callback = _initialMessagesCallback;
        _initialMessagesCallback = nullptr;
        callback(messages);
    }
}

// What the database tells

/// The newest messages, all of them after each change.
void ChatRoom::HandleChildAdded(const std::vector<Document>& documents, const std::string& error) {
    if (IsSessionInvalid() || !error.empty()) return;
    // Must be read before the loop fills `_told`. With a bulk count of 20, 12 documents are all
    // there are, so nothing can be missing; 20 documents of which none is known may have others
    // before them that nobody told.
    bool isFirst = _told.empty(), isConnected = int(documents.size()) < _messagesBulkCount;
    for (const Document& document : documents) {
        // It has no time from the server yet. As it isn't entered in `_told`, it still counts as
        // new when it comes back stored.
        if (document.hasPendingWrites) continue;
        std::optional<ChatMessageData> message = DeserializeMessage(document);
        if (!message) continue;
        std::string state = message->toFields().toJson();
        // The empty text stands for a message not told yet. It differs from the JSON of an object,
        // so a new message passes the comparison below, while a known one passes only if a field
        // changed, for example after its deletion.
        auto [known, isNew] = _told.try_emplace(message->k, "");
        isConnected |= !isNew;
        if (std::exchange(known->second, state) != state) AddMessageToPending(*message, isNew);
    }
    if (!isFirst && !isConnected) fillGap();
}

/// While the reader was away, too.
void ChatRoom::fillGap() {
    constexpr int MOST = 70; // nobody reads more
    // The loop in HandleChildAdded has already moved the latest key to the newest message. With a
    // bulk count of 20 and 50 messages missed, the listener queued the last 20; this page of 70
    // adds the 30 before them and skips 20 that were told earlier.
    GetOlderMessages(&_latestMessageKey, true, MOST, bind(this, [this](const Messages& messages) {
        for (const ChatMessageData& message : messages)
            if (_told.try_emplace(message.k, message.toFields().toJson()).second) AddMessageToPending(message, true);
    }));
}

/// Messages are written by the players' programs. One dated in the future would stay the newest for ever.
bool ChatRoom::isLater(const Dynamic& timestamp) {
    // While the server's time is unknown nothing counts as too late. At 1000, a message dated 1060
    // is accepted and one dated 1061 isn't.
    return SessionCounter::ServerTime > 0 &&
           double(Timestamp::of(timestamp).seconds) > SessionCounter::ServerTime + CLOCKS;
}

void ChatRoom::AddMessageToPending(const ChatMessageData& message, bool isNew) {
    auto same = std::find_if(_pendingNewMessages.begin(), _pendingNewMessages.end(),
                             [&](const PendingData& pending) { return pending.Data.k == message.k; });
    // `New` keeps its value: a message that is written and then changed within one frame still
    // arrives as new, with its latest content.
    if (same != _pendingNewMessages.end()) same->Data = message;
    else _pendingNewMessages.push_back({isNew, message});
}

void ChatRoom::AddMessageToInitial(const ChatMessageData& message) {
    // A page that an earlier join left waiting may hold the message already. Then its text, time
    // and deleter are brought up to date and it isn't shown twice.
    auto same = std::find_if(_pendingInitialMessages.begin(), _pendingInitialMessages.end(),
                             [&](const auto& pending) { return pending.k == message.k; });
    if (same == _pendingInitialMessages.end()) return _pendingInitialMessages.push_back(message);
    same->d = message.d;
    same->t = message.t;
    same->m = message.m;
}

std::optional<ChatMessageData> ChatRoom::DeserializeMessage(const Document& document) {
    ChatMessageData message = ChatMessageData::of(document.fields);
    message.k = document.id; // whatever it calls itself: that may be somebody else's
    message.RoomId = Id;
    if (!Timestamp::isIn(message.t)) {
        LogWarning("DeserializeMessage: it has no time, " + document.id); // what others wrote stays here
        return {};
    }
    // Dropped before the next line, so that it can't become the latest key.
    if (isLater(message.t)) return {};
    // Reading any message moves the latest key; GetLatestKeyFromDB relies on this and ignores the
    // message itself.
    UpdateLatestChatKey(message.t, false);
    return message;
}

// Pages

const MessageKey& ChatRoom::chooseCursor(const MessageKey* fromKey) const {
    // Static, because a reference to it is returned. No key means 1970, an empty key means the
    // newest known message, and any other key stands for itself.
    static const MessageKey EPOCH;
    return !fromKey ? EPOCH : fromKey->IsEmpty() ? _latestMessageKey : *fromKey;
}

void ChatRoom::GetOlderMessages(const MessageKey* fromKey, bool includeFromMessage, int count,
                                const MessagesCallback& callback) {
    // A copy, since the reference may point to `_latestMessageKey`, which moves as messages are
    // read.
    MessageKey key = chooseCursor(fromKey);
    // Nothing is known to start from, so the answer is an empty page, given before this method
    // returns.
    if (fromKey && key.IsEmpty()) return callback({});
    Query query{.collection = _messagesCollection, .orderBy = "t", .limitToLast = count ? count : _messagesBulkCount};
    (includeFromMessage ? query.endAt : query.endBefore) = key.Timestamp;
    find(query, callback);
}

void ChatRoom::GetLaterMessages(const MessageKey* fromKey, int count, const MessagesCallback& callback) {
    MessageKey key = chooseCursor(fromKey);
    if (fromKey && key.IsEmpty()) return callback({});
    // Takes the first ones after the cursor, where GetOlderMessages takes the last ones before it,
    // so both pages border on it. With messages 1 to 10, cursor 5 and a count of 2, this gives 6
    // and 7, and the other gives 3 and 4.
    find({.collection = _messagesCollection,
          .orderBy = "t",
          .startAfter = key.Timestamp,
          .limit = count ? count : _messagesBulkCount},
         callback);
}

void ChatRoom::find(const Query& query, const MessagesCallback& callback) {
    if (IsSessionInvalid()) return callback({});
    getDatabase()->find(query,
                        bind(this, [this, callback](const std::vector<Document>& documents, const std::string& error) {
                            // An error, an ended session and an empty room all give an empty page.
                            // Messages that DeserializeMessage drops are missing from it too, so a
                            // short page doesn't prove that there are no more.
                            Messages messages;
                            if (error.empty() && !IsSessionInvalid())
                                for (const Document& document : documents)
                                    if (std::optional<ChatMessageData> message = DeserializeMessage(document))
                                        messages.push_back(*message);
                            callback(messages);
                        }));
}

// The newest message, and the newest one seen

void ChatRoom::StartListenToLatestMessageKey(const Callback<const std::string&>& callback) {
    if (IsSessionInvalid()) return;
    // This clears the callback, so it must come before the new one is stored.
    StopListenToLatestMessageKey();
    _isUnseenMessageChangedCallback = callback;
    _lastMessageChangedListener =
        getDatabase()->listen(_messagesDocument, bind(this, &ChatRoom::HandleLatestMessageChanged));
    // The forced refresh tells the caller the state once at the start, even if it is the same as
    // before.
    GetLatestKeyFromDB(bind(this, [this](const std::string& error) {
        if (!error.empty()) LogWarning("StartListenToLatestMessageKey failed: " + error);
        else if (!IsSessionInvalid()) RefreshIsUnseenMessageState(true);
    }));
}

void ChatRoom::StopListenToLatestMessageKey() {
    _isUnseenMessageChangedCallback = nullptr;
    if (_lastMessageChangedListener) _lastMessageChangedListener->dispose();
    _lastMessageChangedListener = nullptr;
}

/// A room in which nobody has said anything yet has no document.
void ChatRoom::HandleLatestMessageChanged(const Document& document, const std::string& error) {
    // The document serves only as a signal to look for the newest message. While the room is
    // joined, its message listener brings that anyway, so no query is made.
    if (IsSessionInvalid()) LogWarning("HandleLatestMessageChanged: SessionInvalid!");
    else if (error.empty() && document.exists() && !_addListener) GetLatestKeyFromDB({});
}

/// From the newest message itself: what the room's document says of it, any member's program may have made up.
void ChatRoom::GetLatestKeyFromDB(const Callback<const std::string&>& done) {
    // `done` isn't called in this case, so a Join that began in an ended session goes no further.
    if (IsSessionInvalid()) return;
    Query newest{.collection = _messagesCollection, .orderBy = "t", .limitToLast = 1};
    // Without this end, a message dated far ahead would be the single result, and as
    // DeserializeMessage drops it, the real newest one would stay unknown.
    if (double now = SessionCounter::ServerTime) newest.endAt = Timestamp{int64_t(now + CLOCKS), 0};
    getDatabase()->find(newest,
                        bind(this, [this, done](const std::vector<Document>& documents, const std::string& error) {
                            if (IsSessionInvalid()) return;
                            if (!error.empty()) LogWarning("GetLatestKeyFromDB: " + error);
                            // Must come before `done`, because Join continues there with the
                            // latest key that this sets.
                            for (const Document& document : documents) DeserializeMessage(document);
                            done(error);
                        }));
}

void ChatRoom::UpdateLatestChatKey(const Dynamic& timestamp, bool force) {
    MessageKey key(Timestamp::of(timestamp));
    // messageReadBack comes here without passing DeserializeMessage, so the date is checked again.
    // An equal or earlier key changes nothing, even with `force`.
    if (key.IsEmpty() || isLater(timestamp) || ChatMessageData::CompareKeys(key, _latestMessageKey) <= 0) return;
    _latestMessageKey = key;
    RefreshIsUnseenMessageState(force);
}

bool ChatRoom::SetLatestChatSeenMessage(const MessageKey& key) {
    // An equal key is refused too, so the manager doesn't store the same time again.
    if (key.IsEmpty() || ChatMessageData::CompareKeys(key, _latestSeenMessageKey) <= 0) return false;
    _latestSeenMessageKey = key;
    RefreshIsUnseenMessageState(false);
    return true;
}

void ChatRoom::RefreshIsUnseenMessageState(bool force) {
    // With the latest message at 105 and the seen one at 100 there is something unseen; once 105
    // is seen, or when both keys are empty, there isn't.
    bool unseen = ChatMessageData::CompareKeys(_latestMessageKey, _latestSeenMessageKey) > 0;
    if (!force && unseen == HasUnseenMessage) return;
    // Set before the callback, whose receiver learns nothing but the room's id and has to ask for
    // the state.
    HasUnseenMessage = unseen;
    _isUnseenMessageChangedCallback(Id);
}

// Writing

void ChatRoom::SendMessage(ChatMessageData message) {
    if (IsSessionInvalid()) return;
    // The time comes from the server, and the id is made beforehand so that the message can be
    // read back under it. Whatever the caller put into these two fields is overwritten.
    message.t = CloudDatabase::serverTimestamp();
    message.k = getDatabase()->makeId();
    getDatabase()->write(_messagesCollection + "/" + message.k, message.toFields(), false,
                         bind(this, [this, id = message.k, text = message.m](const std::string& error) {
                             messageWritten(id, text, error);
                         }));
}

void ChatRoom::messageWritten(const std::string& id, const std::string& text, const std::string& error) {
    if (!error.empty()) {
        LogWarning("ChatRoom" + Id + ": SendMessage: Add data to the " + id + " document failed! " + error);
        // The text is handed back, and the room's document stays as it was.
        return MessageFailed.dispatch(text);
    }
    getDatabase()->read(_messagesCollection + "/" + id, bind(this, &ChatRoom::messageReadBack));
}

/// Only the server knows the message's time, so the room learns it from what was stored.
void ChatRoom::messageReadBack(const Document& document, const std::string& error) {
    if (!error.empty()) return LogWarning("SendMessage: Update last_message failed!");
    if (!document.exists()) return LogWarning("Update message timestamp failed!");
    // Done after the message is stored, because those who listen to this document answer the
    // change by looking for the newest message.
    getDatabase()->write(_messagesDocument,
                         Dynamic::object({{"last_message", document.id}, {"last_timestamp", document.fields["t"]}}),
                         true, {});
    // Senders aren't compared, so the player's own message also counts as unseen until
    // SetLatestChatSeenMessage is told of it.
    UpdateLatestChatKey(document.fields["t"], false);
}

void ChatRoom::UpdateMessage(const ChatMessageData& message) {
    if (IsSessionInvalid()) return;
    // The other fields of the message are ignored, and a missing deleter is written as an empty
    // text. Joined readers learn of the change through their listener, since the message's JSON
    // now differs from the one in `_told`.
    getDatabase()->write(_messagesCollection + "/" + message.k,
                         Dynamic::object({{"m", message.m}, {"d", message.d.value_or("")}}), true, {});
}

} // namespace chat
