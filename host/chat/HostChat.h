/*
 * Declares the chat service that the game sees through IChatExtension, with a ChatManager doing
 * the work behind it. Requests return at once and results come later, through the events of the
 * interface or the callbacks given with the request. Signing in, rooms and unseen messages all go
 * through the one manager that is made in the constructor and disposed with this object.
 */
#pragma once
#include "host/chat/ChatManager.h"
#include "host/services/IChatExtension.h"

/// The chat service on a database in the cloud. Only the latest callbacks of a kind are kept, whichever room they are for.
class HostChat : public IChatExtension {
public:
    HostChat();
    static std::string getEnvironment(); // live players and developers don't meet
    // Follows the manager's last report, so it doesn't turn true directly after login().
    bool isSigned() const override { return _signed; }
    std::string getUID() const override { return _uid; }
    // An empty token is ignored without any event.
    void login(const std::string& token) override;
    void logout() override;
    void getUserInfo(const std::string& uid) override;
    // To be called regularly: it passes the server's time on and lets the manager do its work.
    void update(double serverTime) override;
    void removeRooms() override;
    void createRoomIfNotExists(const std::string& roomId, int messagesBulkCount) override;
    void join(const std::string& roomId, const Messages& initialMessagesCallback, const Messages& newMessagesCallback,
              const Messages& updatedMessagesCallback) override;
    void leave(const std::string& roomId) override;
    void saveLastSeen() override;
    void sendMessage(const std::string& roomId, const std::string& message) override;
    void deleteMessage(const std::string& roomId, const std::string& messageId) override;
    void setLastSeenMessage(const std::string& roomId, const ChatMessageKey& messageKey) override;
    void getOlderMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                          const Messages& olderMessagesCallback, int count) override;
    void getLaterMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                          const Messages& laterMessagesCallback, int count) override;
    bool hasUnseenMessage(const std::string& roomId) const override;
    bool hasUnseenMessages() const override;
    void startListenForNewMessages(const std::string& roomId) override;
    void stopListenForNewMessages(const std::string& roomId) override;

protected:
    void onDispose() override;

private:
    void onAuthorizationStateChangedCallback(const std::string& state, const std::string& uid);
    void onUnseenMessageChangedCallback(const std::string& roomId);
    void userInfoReceived(const chat::ChatUserData& user);
    // Both wrappers keep a reference to the given member, not a copy of it. This one empties the
    // member when the answer comes, the other leaves it for the next messages.
    chat::ChatManager::MessagesCallback once(Messages& callback);
    chat::ChatManager::MessagesCallback always(Messages& callback);
    static void deliver(const chat::ChatRoom::Messages& messages, const Messages& callback);

    Ref<chat::ChatManager> _manager;
    bool _signed = false;
    std::string _uid;
    // The first, fourth and fifth are emptied by their answer; the other two stay until the next
    // join.
    Messages _initialMessagesCallback, _newMessagesCallback, _updatedMessagesCallback, _olderMessagesCallback,
        _laterMessagesCallback;
};
