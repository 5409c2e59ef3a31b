#pragma once
#include "engine/GCallback.h"
#include <string>
#include <vector>

// Declarations are enough here, since these types appear only by reference or inside Ref. Code
// that looks into a message, a user or a key must include their definitions.
class ChatMessageData;
class ChatUserInfo;
struct ChatMessageKey;

/// The chat's rooms and messages. Its lists are the owner's own until the service is disposed.
class IChatExtension : public Object {
public:
    using Messages = Callback<const std::vector<Ref<ChatMessageData>>&>;
    GCallback1<const ChatUserInfo&> onUserInfoReceived;
    GCallback1<const std::string&> onUnseenMessageChanged; // room id
    GCallback2<const std::string&, const std::string&> onAuthorizationStateChanged; // state, chat user id

    GCallback1<const std::string&> onMessageFailed; // its text

    virtual bool isSigned() const = 0;
    virtual std::string getUID() const = 0;
    // Returns nothing, so the call itself doesn't tell whether it worked;
    // onAuthorizationStateChanged carries the state.
    virtual void login(const std::string& token) = 0;
    virtual void logout() = 0;
    virtual void getUserInfo(const std::string& uid) = 0; // the answer comes on onUserInfoReceived
    virtual void update(double serverTime) = 0; // once a frame, with the game server's seconds
    virtual void removeRooms() = 0;
    virtual void createRoomIfNotExists(const std::string& roomId, int messagesBulkCount) = 0;
    // Three separate callbacks let the caller tell the first batch from messages that arrive
    // afterwards and from changes to existing ones. All three have the same type, so the compiler
    // won't notice if they are swapped.
    virtual void join(const std::string& roomId, const Messages& initialMessagesCallback,
                      const Messages& newMessagesCallback, const Messages& updatedMessagesCallback) = 0;
    virtual void leave(const std::string& roomId) = 0;
    virtual void saveLastSeen() = 0;
    virtual void sendMessage(const std::string& roomId, const std::string& message) = 0;
    virtual void deleteMessage(const std::string& roomId, const std::string& messageId) = 0;
    virtual void setLastSeenMessage(const std::string& roomId, const ChatMessageKey& messageKey) = 0;
    // The key marks the place in the room's history from which to read. Leaving out `count` passes
    // 0.
    virtual void getOlderMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                                  const Messages& olderMessagesCallback, int count = 0) = 0;
    virtual void getLaterMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                                  const Messages& laterMessagesCallback, int count = 0) = 0;
    virtual bool hasUnseenMessage(const std::string& roomId) const = 0;
    virtual bool hasUnseenMessages() const = 0;
    virtual void startListenForNewMessages(const std::string& roomId) = 0;
    virtual void stopListenForNewMessages(const std::string& roomId) = 0;
};

// Never signed in and never anything unseen. It dispatches no signal and calls no message
// callback, so a screen that waits for the first messages of `join` gets none.
class DummyChatExtension : public IChatExtension {
public:
    bool isSigned() const override { return false; }
    std::string getUID() const override { return ""; }
    void login(const std::string&) override {}
    void logout() override {}
    void getUserInfo(const std::string&) override {}
    void update(double) override {}
    void removeRooms() override {}
    void createRoomIfNotExists(const std::string&, int) override {}
    void join(const std::string&, const Messages&, const Messages&, const Messages&) override {}
    void leave(const std::string&) override {}
    void saveLastSeen() override {}
    void sendMessage(const std::string&, const std::string&) override {}
    void deleteMessage(const std::string&, const std::string&) override {}
    void setLastSeenMessage(const std::string&, const ChatMessageKey&) override {}
    // The default for `count` belongs to the interface's declaration; a call through this class
    // has to pass it.
    void getOlderMessages(const std::string&, const ChatMessageKey&, const Messages&, int) override {}
    void getLaterMessages(const std::string&, const ChatMessageKey&, const Messages&, int) override {}
    bool hasUnseenMessage(const std::string&) const override { return false; }
    bool hasUnseenMessages() const override { return false; }
    void startListenForNewMessages(const std::string&) override {}
    void stopListenForNewMessages(const std::string&) override {}
    void saveUserInfo(const std::string&, int) {}
};
