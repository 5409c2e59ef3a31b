/*
 * Links the game's chat interface to the ChatManager. Calls go down to the manager almost
 * unchanged; what comes back is turned into the game's own types and dispatched as events or
 * handed to the stored message callbacks. Those callbacks live in members, one per kind, and are
 * looked up when messages arrive and not when they were asked for, so a later request replaces the
 * receiver of an earlier one.
 */
#include "host/chat/HostChat.h"
#include "client/Config.h"
#include "host/services/ChatMessageData.h"

using chat::ChatManager;

// Becomes the root of the document paths, so the two kinds of builds share no rooms or users.
std::string HostChat::getEnvironment() { return Config::isLive() ? "prod" : "dev"; }

HostChat::HostChat() : _manager(ChatManager::Init(getEnvironment())) {
    _manager->SetUnseenMessageChangedCallback(bind(this, &HostChat::onUnseenMessageChangedCallback));
    _manager->MessageFailed.add(bind(this, [this](const std::string& text) { onMessageFailed.dispatch(text); }));
    _manager->SetAuthorizationStateChangedCallback(bind(this, &HostChat::onAuthorizationStateChangedCallback));
}

// The manager goes first, while the events it may still raise have their listeners; these are
// removed after it.
void HostChat::onDispose() {
    _manager->dispose();
    onUnseenMessageChanged.removeAll();
    onUserInfoReceived.removeAll();
    IChatExtension::onDispose();
}

// Who chats

void HostChat::login(const std::string& token) {
    if (!token.empty()) _manager->SignIn(token);
}
void HostChat::logout() { _manager->SignOut(); }

// Any state other than "authenticated" counts as not signed. Both members are set before the
// dispatch, so a listener that calls isSigned() or getUID() sees the new values.
void HostChat::onAuthorizationStateChangedCallback(const std::string& state, const std::string& uid) {
    _signed = state == "authenticated";
    _uid = uid;
    onAuthorizationStateChanged.dispatch(state, uid);
}

void HostChat::getUserInfo(const std::string& uid) {
    _manager->GetUserInfo(uid, bind(this, &HostChat::userInfoReceived));
}

// The answer comes as an event for all listeners and not to the caller of getUserInfo, so they
// must compare the uid. The name that is passed on is n, not the name field.
void HostChat::userInfoReceived(const chat::ChatUserData& user) {
    ChatUserInfo info;
    info.uid = user.uid;
    info.name = user.n;
    info.avatarId = user.a;
    onUserInfoReceived.dispatch(info);
}

// Rooms

void HostChat::update(double serverTime) {
    // The time is set before Update, so whatever reads it during that call gets this frame's
    // value.
    chat::SessionCounter::ServerTime = serverTime;
    _manager->Update();
}
void HostChat::removeRooms() { _manager->RemoveChatRooms(); }
void HostChat::createRoomIfNotExists(const std::string& roomId, int messagesBulkCount) {
    _manager->CreateChatRoomIfNotExists(roomId, messagesBulkCount);
}

void HostChat::join(const std::string& roomId, const Messages& initialMessagesCallback,
                    const Messages& newMessagesCallback, const Messages& updatedMessagesCallback) {
    // The members must be filled before Join, since the wrappers passed to it only refer to them.
    // Joining room B before the first page of room A has arrived replaces the callback which that
    // page will find.
    _initialMessagesCallback = initialMessagesCallback;
    _newMessagesCallback = newMessagesCallback;
    _updatedMessagesCallback = updatedMessagesCallback;
    _manager->Join(roomId, once(_initialMessagesCallback), always(_newMessagesCallback),
                   always(_updatedMessagesCallback));
}

void HostChat::leave(const std::string& roomId) { _manager->Leave(roomId); }

// Messages

void HostChat::sendMessage(const std::string& roomId, const std::string& message) {
    _manager->SendMessage(roomId, message);
}
void HostChat::deleteMessage(const std::string& roomId, const std::string& messageId) {
    _manager->DeleteMessage(roomId, messageId);
}

void HostChat::getOlderMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                                const Messages& olderMessagesCallback, int count) {
    _olderMessagesCallback = olderMessagesCallback;
    _manager->GetOlderMessages(once(_olderMessagesCallback), roomId, messageKey.seconds, messageKey.nanoseconds, count);
}

void HostChat::getLaterMessages(const std::string& roomId, const ChatMessageKey& messageKey,
                                const Messages& laterMessagesCallback, int count) {
    _laterMessagesCallback = laterMessagesCallback;
    _manager->GetLaterMessages(once(_laterMessagesCallback), roomId, messageKey.seconds, messageKey.nanoseconds, count);
}

// For callbacks that are called again and again. It captures a reference, so pass only members of
// this object: a local variable would be gone when the messages arrive.
ChatManager::MessagesCallback HostChat::always(Messages& callback) {
    return bind(this, [&callback](const chat::ChatRoom::Messages& messages) { deliver(messages, callback); });
}

// For requests with a single answer. The same rule holds for the reference as in always().
ChatManager::MessagesCallback HostChat::once(Messages& callback) {
    return bind(this, [&callback](const chat::ChatRoom::Messages& messages) {
        // The member is emptied before the callback runs, so a callback that asks for the next
        // page can store a new one without it being wiped afterwards. An empty page uses the
        // callback up as well, although deliver() then doesn't call it.
        deliver(messages, std::exchange(callback, nullptr));
    });
}

/// An empty page is no news.
void HostChat::deliver(const chat::ChatRoom::Messages& messages, const Messages& callback) {
    // The receiver gets new objects in the order of the messages, so he may keep them after the
    // manager's list is gone.
    std::vector<Ref<ChatMessageData>> made;
    for (const chat::ChatMessageData& message : messages) made.push_back(make<ChatMessageData>(message.toSource()));
    if (!made.empty()) callback(made);
}

// What the player hasn't read yet

void HostChat::setLastSeenMessage(const std::string& roomId, const ChatMessageKey& messageKey) {
    _manager->SetLastSeenMessage(roomId, messageKey.seconds, messageKey.nanoseconds);
}
void HostChat::saveLastSeen() { _manager->SaveLastSeen(); }
bool HostChat::hasUnseenMessage(const std::string& roomId) const { return _manager->HasUnseenMessage(roomId); }
bool HostChat::hasUnseenMessages() const { return _manager->HasUnseenMessages(); }
void HostChat::startListenForNewMessages(const std::string& roomId) {
    _manager->StartAutoCheckerForNewMessages(roomId);
}
void HostChat::stopListenForNewMessages(const std::string& roomId) { _manager->StopAutoCheckerForNewMessages(roomId); }
void HostChat::onUnseenMessageChangedCallback(const std::string& roomId) { onUnseenMessageChanged.dispatch(roomId); }
