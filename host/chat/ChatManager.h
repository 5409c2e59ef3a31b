#pragma once
#include "engine/GCallback.h"
#include "host/chat/ChatRoom.h"
#include "host/chat/ChatUser.h"
#include "host/chat/LastSeenChatKeysData.h"
#include <map>
#include <vector>

namespace chat {

class FirebaseAuthService;

/// The way into the chat: signing in, rooms, messages, and what the player hasn't read yet. A room must be created before
/// anything else is done with it.
class ChatManager : public Object {
public:
    using MessagesCallback = ChatRoom::MessagesCallback;

    static ChatManager* Instance(); // null before `Init` and after its disposal
    static ChatManager* Init(const std::string& environment);
    explicit ChatManager(const std::string& environment);

    void SignIn(const std::string& token);
    void SignOut();
    bool IsSigned() const;
    std::string GetUid() const; // of the last one who signed in
    FirebaseAuthService* getFirebaseAuthService() const { return _firebaseAuthService; }
    /// Told "authenticated" and the user's id, or "authenticate_failed".
    void SetAuthorizationStateChangedCallback(const Callback<const std::string&, const std::string&>& callback) {
        _authorizationStateChangedCallback = callback;
    }
    GCallback0 Authenticated, AuthenticateFailed;
    GCallback1<const std::string&> MessageFailed; // the text of one that couldn't be written

    void CreateChatRoomIfNotExists(const std::string& chatRoomId, int messagesBulkCount);
    void RemoveChatRoom(const std::string& chatRoomId);
    void RemoveChatRooms();
    void Join(const std::string& chatRoomId, const MessagesCallback& initialMessagesCallback,
              const MessagesCallback& newMessagesCallback, const MessagesCallback& updatedMessagesCallback);
    void Leave(const std::string& chatRoomId);
    void Update(); // once a frame

    void SendMessage(const std::string& chatRoomId, const std::string& message);
    void DeleteMessage(const std::string& chatRoomId, const std::string& messageId);
    void GetOlderMessages(const MessagesCallback& callback, const std::string& chatRoomId, int64_t seconds,
                          int nanoseconds, int count);
    void GetLaterMessages(const MessagesCallback& callback, const std::string& chatRoomId, int64_t seconds,
                          int nanoseconds, int count);
    // silent when nobody knows him
    void GetUserInfo(const std::string& uid, const Callback<const ChatUserData&>& callback);

    void SetLastSeenMessage(const std::string& chatRoomId, int64_t seconds, int nanoseconds);
    void SaveLastSeen(); // onto the device
    bool HasUnseenMessage(const std::string& chatRoomId) const;
    bool HasUnseenMessages() const;
    void SetUnseenMessageChangedCallback(const Callback<const std::string&>& callback) {
        _unseenMessageChangedCallback = callback;
    }
    GCallback1<const std::string&> UnseenMessageChanged; // room id
    void StartAutoCheckerForNewMessages(const std::string& chatRoomId);
    void StopAutoCheckerForNewMessages(const std::string& chatRoomId);

protected:
    void onDispose() override;

private:
    ChatRoom* GetChatRoom(const std::string& chatRoomId) const;
    void AuthenticatedEvent();
    void AuthenticateFailedEvent();
    void OnNewMessagesReceived(const std::string& roomId, const std::vector<ChatRoom::PendingData>& messages);

    struct Callbacks {
        MessagesCallback initial, fresh, updated;
    };
    std::vector<Ref<ChatRoom>> _chatRooms;
    Ref<FirebaseAuthService> _firebaseAuthService;
    Ref<FirebaseDBService> _firebaseDBService;
    Ref<ChatUser> _chatUser;
    LastSeenChatKeysData _lastSeenChatKeysData;
    bool _saveTimestamps = false; // they changed since they were saved
    std::map<std::string, Callbacks> _callbacks; // of each room
    Callback<const std::string&> _unseenMessageChangedCallback;
    Callback<const std::string&, const std::string&> _authorizationStateChangedCallback;
};

} // namespace chat
