#pragma once
#include "client/AbstractGameObject.h"
#include "host/services/IChatExtension.h"

/// The one room of the chat service in which the player's team talks. Without a room's id nothing happens in it, and the
/// log tells.
class TeamChatExtension : public AbstractGameObject {
public:
    using Messages = std::vector<Ref<ChatMessageData>>;

    TeamChatExtension();

    // Who chats
    void login(const std::string& token);
    void logout();
    bool isTokenSet() const { return _tokenSet; } // the sign-in is ours
    bool isAuthenticated() const { return _isAuthenticated; }
    const std::string& getUid() const { return _uid; }
    void getUserInfo(const std::string& uid); // told on onUserInfoReceived

    // The room
    void setRoomId(const std::string& value) { _roomId = value; }
    const std::string& getRoomId() const { return _roomId; }
    void removeRooms();
    void createRoomIfNotExists();
    void join(); // once until he leaves
    void leave();
    void sendMessage(const std::string& message);
    void deleteMessage(const std::string& messageId);
    void getOlderMessages(const ChatMessageKey& messageKey, int count = 0);
    void getLaterMessages(const ChatMessageKey& messageKey, int count = 0);

    // What he hasn't read yet
    void setLastSeenMessage(const ChatMessageKey& messageKey);
    void saveLastSeen();
    bool hasUnseenMessage() const;
    bool hasUnseenMessages() const;
    void startListenForNewMessages();
    void stopListenForNewMessages();

    GCallback1<const Messages&> initialMessagesCallback, newMessagesCallback, updatedMessagesCallback,
        olderMessagesCallback, laterMessagesCallback;
    GCallback1<const ChatUserInfo&> onUserInfoReceived;
    GCallback1<const std::string&> onMessageFailed; // its text
    GCallback1<const std::string&> onAuthorizationStateChanged;
    GCallback1<const std::string&> onUnseenMessageChanged; // room id

protected:
    void dispose_protected() override;

private:
    bool hasRoom(const char* operation) const;
    void onAuthorizationStateChangedCallback(const std::string& state, const std::string& uid);
    IChatExtension::Messages passTo(const GCallback1<const Messages&>& signal);

    WeakRef<IChatExtension> _service;
    bool _tokenSet = false, _joined = false, _isAuthenticated = false;
    std::string _roomId, _uid;
};
