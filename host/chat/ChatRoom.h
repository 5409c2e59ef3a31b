#pragma once
#include "engine/GCallback.h"
#include "host/chat/ChatDocuments.h"
#include <map>
#include <vector>

namespace chat {

class CloudDatabase;
class FirebaseDBService;
struct Document;
struct Query;

/// One room of the chat. It writes messages, reads pages of them and listens for more. What the database tells between two
/// frames waits here, and is handed over in `Tick`: the first page always before anything else.
class ChatRoom : public Object {
public:
    struct PendingData {
        bool New; // else it was changed
        ChatMessageData Data;
    };
    using Messages = std::vector<ChatMessageData>;
    using MessagesCallback = Callback<const Messages&>;
    using PendingCallback = Callback<const std::vector<PendingData>&>;

    ChatRoom(const std::string& id, FirebaseDBService* firebaseDBService, int messagesBulkCount);
    const std::string Id;

    void Join(const MessagesCallback& initialMessagesCallback, const PendingCallback& newMessagesCallback);
    GCallback1<const std::string&> MessageFailed; // the text of one that couldn't be written
    void Leave(); // what still waits comes after the next join
    void Tick();

    void SendMessage(ChatMessageData message); // with its text and sender
    void UpdateMessage(const ChatMessageData& message);
    /// Pages, the oldest message first. An empty key means the newest known one; 0 messages mean a whole page.
    void GetOlderMessages(const MessageKey* fromKey, bool includeFromMessage, int count,
                          const MessagesCallback& callback);
    void GetLaterMessages(const MessageKey* fromKey, int count, const MessagesCallback& callback);

    // Is there a message that the player hasn't seen?
    void StartListenToLatestMessageKey(const Callback<const std::string&>& callback);
    void StopListenToLatestMessageKey();
    bool SetLatestChatSeenMessage(const MessageKey& key); // true when it is later than the one before
    bool getHasUnseenMessage() const { return HasUnseenMessage; }
    bool IsSessionInvalid() const {
        return isDisposed() || _applicationValidatorToken != SessionCounter::ValidatorToken;
    }

protected:
    void onDispose() override;

private:
    void listen();
    void joined(const Messages& messages);
    void HandleChildAdded(const std::vector<Document>& documents, const std::string& error);
    void fillGap(); // when more came than the listener tells
    static bool isLater(const Dynamic& timestamp); // than now: somebody has made it up
    void AddMessageToPending(const ChatMessageData& message, bool isNew);
    void AddMessageToInitial(const ChatMessageData& message);
    std::optional<ChatMessageData> DeserializeMessage(const Document& document);
    const MessageKey& chooseCursor(const MessageKey* fromKey) const;
    void find(const Query& query, const MessagesCallback& callback);

    void GetLatestKeyFromDB(const Callback<const std::string&>& done); // with the reason when it failed
    void HandleLatestMessageChanged(const Document& document, const std::string& error);
    void UpdateLatestChatKey(const Dynamic& timestamp, bool force);
    void RefreshIsUnseenMessageState(bool force);

    void messageWritten(const std::string& id, const std::string& text, const std::string& error);
    void messageReadBack(const Document& document, const std::string& error);
    void LogWarning(const std::string& text) const;
    CloudDatabase* getDatabase() const;

    WeakRef<FirebaseDBService> _firebaseDBService;
    std::string _messagesDocument, _messagesCollection; // where they lie
    Ref<Object> _addListener, _lastMessageChangedListener;
    double _listensSince = 0; // by the server's time
    int _messagesBulkCount, _applicationValidatorToken;
    // 0 not joined, 1 the first page waits, 2 it was handed over in the last frame, 3 joined
    int _initialMessagesState = 0;
    MessagesCallback _initialMessagesCallback;
    PendingCallback _newMessagesCallback;
    Callback<const std::string&> _isUnseenMessageChangedCallback;
    Messages _pendingInitialMessages;
    std::vector<PendingData> _pendingNewMessages;
    std::map<std::string, std::string> _told; // how each message was when its reader last heard of it
    MessageKey _latestMessageKey, _latestSeenMessageKey; // they only move forward
    bool HasUnseenMessage = false;
};

} // namespace chat
